#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Puts `bytes` in place of the file, with its folder when that is missing. The old file stays whole until the new one
// is safely on the disk. Throws std::system_error, or std::filesystem::filesystem_error, and leaves nothing behind.
void ReplaceFile(const std::string& path, std::string_view bytes, unsigned permissions = 0644);

std::string ReadWhole(const std::string& path);                // throws std::system_error
std::optional<std::string> ReadFile(const std::string& path);  // nothing when it can't be read

std::string Stem(std::string_view path);  // "login" of "prefabs/login.xml"

}  // namespace engine
