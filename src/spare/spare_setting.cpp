/*
 * Looks one named value up in a built-in JSON text, parsed anew at each call; a name that is not
 * in it gives an empty string.
 */
#include "spare/spare_setting.h"

#include "engine/assets/bundle.h"
#include "net/json_text.h"

std::string SpareSetting(const std::string& name) {
  const auto text = engine::BuiltIn<engine::TextAsset>("SpareClients");
  const engine::Json settings = JsonText::Object(text ? text->Text() : "");
  return settings.contains(name) ? JsonText::Text(settings[name]) : "";
}
