/*
 * Loads a fixed set of templates, materials and map texts and keeps each under its bare name in
 * ConfigurationPrefabs. A table of groups pairs a list of names with the function that makes their
 * paths and the one that loads them, so a single loop serves the three kinds. An asset that does
 * not load gets no entry and leaves NowLoadCount behind AllLoadCount.
 */
#include "world/data_manager.h"

#include "engine/log.h"
#include "engine/material.h"
#include "frame/asset_manager.h"
#include "frame/game_configs.h"

using engine::AnyAsset;
using engine::Material;
using engine::Template;
using engine::TextAsset;
using Pellmora::Asset::AssetManager;

namespace {

template <class T>
engine::Asset<AnyAsset> Load(const std::string& path) {
  return AssetManager::Instance().LoadAsset<T>(path);
}
template <class T>
engine::Asset<AnyAsset> LoadBundled(const std::string& path) {
  return AssetManager::Instance().LoadBundle<T>(path);
}

struct Group {
  std::string (*path)(const std::string& name);
  engine::Asset<AnyAsset> (*load)(const std::string& path);
  std::vector<const char*> names;
};

}  // namespace

// The level scene needs them all from its first frame on, so nothing is left to load later.
void DataManager::InitConfiguration() {
  static const Group groups[] = {
      {GameConfigs::GetUIPath, Load<Template>, {"itemperfabs0", "tips", "yanwu", "tandong"}},
      {GameConfigs::GetMaterialPath,
       Load<Material>,
       {"ui_jiushui", "ui_peiwang", "ui_pinqing", "ui_shijian", "ui_weixian", "ui_youxi"}},
      {GameConfigs::GetJsonPath, LoadBundled<TextAsset>, {"Map1", "Map2", "Map3", "Map4", "Map5", "Map101"}},
  };
  // Summed in a pass of its own, so the message below has the full total while loading is still
  // under way: 4 + 6 + 6 adds 16.
  for (const Group& group : groups) AllLoadCount += static_cast<int>(group.names.size());
  for (const Group& group : groups) {
    for (const std::string name : group.names) {
      const engine::Asset<AnyAsset> loaded = group.load(group.path(name));
      if (!loaded) continue;
      // The key has no path or kind in it, so a name used in two groups would replace the earlier
      // asset.
      ConfigurationPrefabs[name] = loaded;
      ++NowLoadCount;
      if (name == "itemperfabs0")
        engine::LogInfo("Load itemperfabs0 Success >>>>>>>>> Count {}/{}", NowLoadCount, AllLoadCount);
    }
  }
}
