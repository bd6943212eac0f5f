#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

// Text operations on paths, and walks over folders. Separators are "/".
class PathUtils {
 public:
  static std::string NormalizePath(std::string_view path);  // "\" becomes "/"
  static std::string ReplaceFirst(std::string_view text, std::string_view old_part, std::string_view new_part);
  static std::string GetAssetBundleNameWithPath(std::string_view path, std::string_view root);
  static bool StaysBelow(std::string_view relative_path);  // no part of it is ".."
  static void CreateFolderByFilePath(const std::string& file);
  static void CreateFolder(const std::string& folder);
  // Every file below: first those of each sub-folder, then the folder's own; without ".meta" files.
  static std::vector<std::filesystem::path> GetFiles(const std::string& folder);  // throws when it is missing
  // The built-in files that are copied to the download folder: full paths, with "#md5#size" where the list has it.
  static std::vector<std::string> GetCopyFilesPath();
};
