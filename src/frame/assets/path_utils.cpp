/*
 * Rewrites path texts, and creates or walks folders through std::filesystem. Backslashes become
 * slashes before a root is cut off or parts are checked, so both spellings of a path give the same
 * answer. Errors of the file system aren't caught here and reach the caller as exceptions.
 */
#include "frame/assets/path_utils.h"

#include <algorithm>
#include <sstream>

#include "engine/assets/bundle.h"
#include "frame/game_configs.h"

namespace fs = std::filesystem;

std::string PathUtils::NormalizePath(std::string_view path) {
  std::string result(path);
  std::replace(result.begin(), result.end(), '\\', '/');
  return result;
}

// Without a match the text comes back unchanged; later matches stay, so "a/b/a" with "a" replaced
// by "c" gives "c/b/a".
std::string PathUtils::ReplaceFirst(std::string_view text, std::string_view old_part, std::string_view new_part) {
  std::string result(text);
  const size_t at = result.find(old_part);
  if (at != std::string::npos) result.replace(at, old_part.size(), new_part);
  return result;
}

std::string PathUtils::GetAssetBundleNameWithPath(std::string_view path, std::string_view root) {
  return ReplaceFirst(NormalizePath(path), std::string(root) + "/", "");
}

// Compares whole parts and resolves nothing: "a/../b" is refused although it ends up below, while
// "a..b" passes.
bool PathUtils::StaysBelow(std::string_view relative_path) {
  for (const fs::path& part : fs::path(NormalizePath(relative_path)))
    if (part == "..") return false;
  return true;
}

void PathUtils::CreateFolderByFilePath(const std::string& file) { CreateFolder(fs::path(file).parent_path().string()); }

void PathUtils::CreateFolder(const std::string& folder) {
  // A bare file name has an empty parent path, for which there is nothing to create; folders that
  // exist already are no error.
  if (!folder.empty()) fs::create_directories(folder);
}

std::vector<fs::path> PathUtils::GetFiles(const std::string& folder) {
  std::vector<fs::path> below, own;
  for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
    if (entry.is_directory()) {
      const auto files = GetFiles(entry.path().string());
      below.insert(below.end(), files.begin(), files.end());
    } else if (entry.path().extension() != ".meta") {
      own.push_back(entry.path());
    }
  }
  // The folder's own files were held back until here because the directory iterator mixes files
  // and folders in no fixed order.
  below.insert(below.end(), own.begin(), own.end());
  return below;
}

std::vector<std::string> PathUtils::GetCopyFilesPath() {
  std::vector<std::string> paths;
  const auto list = engine::BuiltIn<engine::TextAsset>(GameConfigs::StreamingAssetInfoFile);
  if (!list) return paths;
  std::istringstream lines(list->Text());
  for (std::string line; std::getline(lines, line);) {
    // Removes spaces inside a name too, and the "\r" that getline leaves of a Windows line ending;
    // a line of nothing else is then skipped as empty.
    std::erase_if(line, [](char c) { return c == ' ' || c == '\r'; });
    // Nothing is put between root and line, so a separator has to come from one of them.
    if (!line.empty()) paths.push_back(NormalizePath(GameConfigs::StreamingAssetABRootPath() + line));
  }
  return paths;
}
