#include "devtools/editor/button_manager.h"

#include <fmt/format.h>

#include <stdexcept>

#include "frame/tables/cs_extensions.h"

void ButtonManager::Fail(const char* message, BtnType type, const std::string& held, const std::string& given) {
  throw std::logic_error(fmt::format(fmt::runtime(message), CSExtensions::EnumToString(type), held, given));
}
