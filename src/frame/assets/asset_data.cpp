#include "frame/assets/asset_data.h"

#include "engine/assets/asset_source.h"
#include "engine/assets/md5.h"
#include "engine/log.h"
#include "frame/assets/path_utils.h"
#include "frame/tables/extension_string.h"

bool AssetData::Fits(std::string_view bytes) const {
  const std::string digest = engine::LowerCase(md5);
  const bool is_digest = digest.size() == 32 && digest.find_first_not_of("0123456789abcdef") == std::string::npos;
  return !is_digest || digest == engine::Md5(bytes);
}

AssetList ParseAssetList(std::string_view text) {
  AssetList list;
  for (const std::string& line : ToStrArray2(text, '\n')) {
    const std::vector<std::string> fields = ToStrArray2(line, '#');
    if (fields.size() != 3) continue;
    if (!PathUtils::StaysBelow(fields[0])) {
      engine::LogWarning("asset list: '{}' lies outside the folder", fields[0]);
      continue;
    }
    list.push_back({fields[0], fields[1], ToLong(fields[2])});
  }
  return list;
}

const AssetData* FindAssetData(const AssetList& list, const std::string& short_path) {
  for (const AssetData& asset : list)
    if (asset.shortPath == short_path) return &asset;
  return nullptr;
}
