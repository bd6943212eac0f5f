#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// The character at `at`, which moves on behind it. A byte that begins none counts as one character, U+FFFD.
char32_t NextCharacter(std::string_view utf8, size_t& at);
void AppendCharacter(std::string& utf8, char32_t character);
size_t CountCharacters(std::string_view utf8);
std::string_view FirstCharacters(std::string_view utf8, size_t count);
std::string LowerCase(std::string_view text);  // ASCII letters only

}  // namespace engine
