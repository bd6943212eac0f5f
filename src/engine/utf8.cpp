/*
 * Walks UTF-8 text one character at a time. NextCharacter decodes and moves the index; counting
 * and cutting are loops over it, so they treat malformed bytes alike.
 */
#include "engine/utf8.h"

namespace engine {

char32_t NextCharacter(std::string_view utf8, size_t& at) {
  const auto byte = [&](size_t i) { return i < utf8.size() ? static_cast<unsigned char>(utf8[i]) : 0u; };
  const unsigned first = byte(at);
  const int more = first < 0x80 ? 0 : first >= 0xf0 && first < 0xf8 ? 3 : first >= 0xe0 ? 2 : first >= 0xc0 ? 1 : -1;
  if (more < 0 || first >= 0xf8) {
    ++at;
    return 0xfffd;
  }
  // Keeps the payload bits of the first byte: with two more bytes the mask is 0x3f >> 2 = 0x0f, so
  // 0xe4 gives 4.
  char32_t character = more == 0 ? first : first & (0x3fu >> more);
  for (int i = 1; i <= more; ++i) {
    if ((byte(at + i) & 0xc0) != 0x80) {
      // Skips one byte only, so the byte that broke the sequence is read again as a possible
      // beginning. A sequence cut off by the end lands here too.
      ++at;
      return 0xfffd;
    }
    character = character << 6 | (byte(at + i) & 0x3f);
  }
  at += more + 1;
  return character;
}

void AppendCharacter(std::string& utf8, char32_t character) {
  if (character < 0x80) {
    utf8 += static_cast<char>(character);
    return;
  }
  const int more = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
  static constexpr uint8_t kLead[] = {0, 0xc0, 0xe0, 0xf0};
  // U+00E9 takes one more byte: 0xc0 | 3 gives 0xc3, then 0x80 | 0x29 gives 0xa9.
  utf8 += static_cast<char>(kLead[more] | character >> (6 * more));
  for (int left = more; left-- > 0;) utf8 += static_cast<char>(0x80 | (character >> (6 * left) & 0x3f));
}

size_t CountCharacters(std::string_view utf8) {
  size_t count = 0;
  for (size_t at = 0; at < utf8.size(); ++count) NextCharacter(utf8, at);
  return count;
}

std::string_view FirstCharacters(std::string_view utf8, size_t count) {
  size_t at = 0;
  while (count-- > 0 && at < utf8.size()) NextCharacter(utf8, at);
  return utf8.substr(0, at);
}

std::string LowerCase(std::string_view text) {
  std::string lower(text);
  for (char& letter : lower)
    if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
  return lower;
}

}  // namespace engine
