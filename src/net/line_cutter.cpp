/*
 * Collects bytes until a CR LF completes a line, then passes the line through ValidUtf8. Whatever
 * follows the last line end waits in rest_ for the next Feed.
 */
#include "net/line_cutter.h"

#include "engine/utf8.h"

std::vector<std::string> LineCutter::Feed(std::string_view bytes) {
  rest_.append(bytes);
  std::vector<std::string> lines;
  size_t start = 0;
  for (size_t end; (end = rest_.find("\r\n", searched_)) != rest_.npos; start = searched_ = end + 2)
    if (end > start) lines.push_back(ValidUtf8(std::string_view(rest_).substr(start, end - 1 - start)));
  rest_.erase(0, start);
  // Steps back one byte, since a CR may be waiting for its LF.
  searched_ = rest_.empty() ? 0 : rest_.size() - 1;
  return lines;
}

namespace {

// Rejects overlong forms: "/" written in two bytes fails, as its shortest length is 1.
bool Proper(char32_t character, size_t length) {
  const size_t shortest = character < 0x80 ? 1 : character < 0x800 ? 2 : character < 0x10000 ? 3 : 4;
  const bool surrogate = character >= 0xd800 && character <= 0xdfff;
  return length == shortest && !surrogate && character <= 0x10ffff;
}

}  // namespace

std::string ValidUtf8(std::string_view bytes) {
  std::string text;
  text.reserve(bytes.size());
  for (size_t at = 0; at < bytes.size();) {
    const size_t start = at;
    const char32_t character = engine::NextCharacter(bytes, at);
    text += Proper(character, at - start) ? bytes.substr(start, at - start) : "\ufffd";
  }
  return text;
}
