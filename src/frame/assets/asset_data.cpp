/*
 * Reads the text of an asset list into entries and checks file contents against them.
 * ParseAssetList drops lines that aren't entries, then paths that lead out of the folder, and last
 * the files that clash with folders, which can only be known once the whole list is read.
 */
#include "frame/assets/asset_data.h"

#include <set>

#include "engine/assets/asset_source.h"
#include "engine/assets/md5.h"
#include "engine/log.h"
#include "frame/assets/path_utils.h"
#include "frame/tables/extension_string.h"

bool AssetData::Fits(std::string_view bytes) const {
  const std::string digest = engine::LowerCase(md5);
  // A mark that isn't 32 hex digits can't be compared, so any bytes pass for it.
  const bool is_digest = digest.size() == 32 && digest.find_first_not_of("0123456789abcdef") == std::string::npos;
  return !is_digest || digest == engine::Md5(bytes);
}

namespace {

// Looks at all three fields: an error page sent in place of the list may have lines with two "#", too.
bool IsEntry(const std::vector<std::string>& fields) {
  if (fields.size() != 3 || !fields[0].starts_with('/') || fields[1].empty()) return false;
  const std::string file = fields[0].substr(fields[0].rfind('/') + 1);
  // Blanks and a "\r" are let through, as lines may end in "\r\n": "512\r" is a valid size.
  const size_t digits = fields[2].find_first_not_of(" \t\r0123456789");
  return !file.empty() && file != "." && !fields[2].empty() && digits == std::string::npos;
}

// Drops each file named like a folder that others lie in: only one of the two can be written.
void DropFolders(AssetList& list) {
  std::set<std::string> folders;
  // "/a/b/c.ab" adds "/a/b", then "/a". The walk stops at a folder already known, because its
  // parents were added along with it.
  for (const AssetData& asset : list)
    for (size_t end = asset.shortPath.rfind('/'); end != std::string::npos && end > 0;
         end = asset.shortPath.rfind('/', end - 1))
      if (!folders.insert(asset.shortPath.substr(0, end)).second) break;
  std::erase_if(list, [&](const AssetData& asset) { return folders.contains(asset.shortPath); });
}

}  // namespace

AssetList ParseAssetList(std::string_view text) {
  constexpr std::string_view kByteOrderMark = "\xef\xbb\xbf";
  // Left in place, the mark would stand before the first "/", and the first entry would be thrown
  // out.
  if (text.starts_with(kByteOrderMark)) text.remove_prefix(kByteOrderMark.size());
  AssetList list;
  for (const std::string& line : ToStrArray2(text, '\n')) {
    const std::vector<std::string> fields = ToStrArray2(line, '#');
    if (!IsEntry(fields)) continue;
    if (!PathUtils::StaysBelow(fields[0])) {
      engine::LogWarning("asset list: '{}' lies outside the folder", fields[0]);
      continue;
    }
    list.push_back({fields[0], fields[1], ToLong(fields[2])});
  }
  DropFolders(list);
  return list;
}

// The pointer leads into the list and holds only as long as the list isn't changed.
const AssetData* FindAssetData(const AssetList& list, const std::string& short_path) {
  for (const AssetData& asset : list)
    if (asset.shortPath == short_path) return &asset;
  return nullptr;
}
