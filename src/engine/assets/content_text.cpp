#include "engine/assets/content_text.h"

#include <fmt/format.h>

#include <algorithm>

namespace engine {

namespace {
constexpr int kMost = 100;  // more tell an author nothing, and finding their lines takes time
}

void Mistakes::Add(std::string_view file, int line, std::string_view reason) {
  Add(fmt::format("{}:{}: {}", file, line, reason));
  if (std::ranges::count(lines_, '\n') >= kMost) Throw();
}

void Mistakes::Throw() const {
  if (Any()) throw ContentError(lines_);
}

int LineAt(std::string_view text, size_t offset) {
  return 1 + static_cast<int>(std::count(text.begin(), text.begin() + std::min(offset, text.size()), '\n'));
}

}  // namespace engine
