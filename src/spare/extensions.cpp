/*
 * Converts texts, tables and paths. The vector and quaternion readers share ThreeNumbers and fall
 * back to a neutral value when it finds no three numbers, so callers get no sign of bad input
 * except the log. The path helpers swap the project root for "Assets" and back.
 */
#include "spare/extensions.h"

#include <optional>

#include "engine/log.h"
#include "frame/assets/path_utils.h"
#include "frame/tables/extension_string.h"

namespace fs = std::filesystem;

std::string CSExtensions::ToJsonData(const std::vector<std::pair<std::string, std::string>>& table) {
  std::string json = "{";
  for (const auto& [key, value] : table) {
    json += '"' + key + "\":\"";
    if (value.empty()) {
      json += ' ';
    } else {
      json += value;
      std::ranges::replace(json, '\\', '/');
    }
    json += "\",";
  }
  // Each entry leaves a comma behind, and the last one has to go. With an empty table this would
  // remove the opening brace instead.
  if (!table.empty()) json.pop_back();
  return json + "}";
}

namespace ExtensionString {
namespace {

// Exactly three numbers; anything else is logged.
std::optional<engine::Vec3> ThreeNumbers(std::string_view text, char separator) {
  const std::vector<std::string> parts = ToStrArray2(text, separator);
  engine::Vec3 vector{0};
  // Turns false at the first bad part and ends the loop, so a half-filled vector is never
  // returned.
  bool sound = parts.size() == 3;
  for (int i = 0; sound && i < 3; ++i) {
    const std::optional<float> number = Number<float>(parts[i]);
    sound = number.has_value();
    if (sound) vector[i] = *number;
  }
  if (sound) return vector;
  engine::LogError("the vector3 is not meaning -- qo");
  return std::nullopt;
}

}  // namespace

bool ToBoolTrueOrFalse(std::string_view text) { return text.size() == 4; }
bool ToBoolNotZero(std::string_view text) { return text != "0"; }

engine::Vec3 ToVector3Array(std::string_view text, char separator) {
  return ThreeNumbers(text, separator).value_or(engine::Vec3(0));
}

engine::Quat ToQuaternion(std::string_view text, char separator) {
  const std::optional<engine::Vec3> xyz = ThreeNumbers(text, separator);
  // The constructor takes w first. The four values are not normalized here.
  return xyz ? engine::Quat(1, xyz->x, xyz->y, xyz->z) : engine::kNoTurn;
}

}  // namespace ExtensionString

std::string GetRelativePath(std::string_view full_path, std::string_view root) {
  // With the root "/game/Assets", "/game/Assets/a.png" becomes "Assets/a.png".
  return PathUtils::ReplaceFirst(PathUtils::NormalizePath(full_path), root, "Assets");
}

std::string GetAbsolutelyPath(std::string_view relative_path, std::string_view root) {
  // The root loses its "Assets" because the relative path brings its own: "/game/" +
  // "Assets/a.png".
  return PathUtils::ReplaceFirst(root, "Assets", "") + PathUtils::NormalizePath(relative_path);
}

std::vector<std::string> GetFilesPath(const std::string& folder) {
  std::vector<std::string> paths;
  if (!fs::is_directory(folder)) return paths;
  for (const fs::path& file : PathUtils::GetFiles(folder))
    paths.push_back(PathUtils::NormalizePath(fs::absolute(file).string()));
  return paths;
}
