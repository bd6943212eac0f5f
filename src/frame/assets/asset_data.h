#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// One line of an asset list: "/path#md5#size".
struct AssetData {
  std::string shortPath;  // below the platform folder; begins with "/"
  std::string md5;
  int64_t size = 0;  // bytes

  bool Equal(const AssetData& other) const { return md5 == other.md5; }
  bool Fits(std::string_view bytes) const;  // false when the mark is a digest, but not of these bytes
};

using AssetList = std::vector<AssetData>;

AssetList ParseAssetList(std::string_view text);  // leaves out lines that are none, and paths that lead elsewhere
const AssetData* FindAssetData(const AssetList& list, const std::string& short_path);
