/*
 * Hands out assets by path, from a cache if it can and otherwise through the loader that fits the
 * mode. The loaders themselves put what they load into the cache with pushCache, so Load and
 * LoadAsync only look there and refresh the time of what they find. OnFrame clears out entries
 * that nobody has asked for in a while. InitMode has to run before the first load, since it
 * creates the loaders.
 */
#include "frame/assets/asset_manager.h"

#include "engine/clock.h"
#include "engine/log.h"
#include "engine/world.h"
#include "frame/assets/asset_bundle_loader.h"
#include "frame/assets/editor_asset_loader.h"
#include "frame/game_configs.h"
#include "frame/tables/cs_extensions.h"

ENGINE_COMPONENT(Pellmora::Asset::AssetManager);

namespace Pellmora::Asset {

using engine::LogInfo;
using engine::Time;

void CacheDataInfo::UpdateTick() { StartTick = static_cast<float>(Time::Real()); }

void AssetManager::InitMode(AssetLoadMode mode, float clear_interval, float stay_time) {
  LogInfo("[AssetManager]初始化 当前加载模式:{} 定时清理缓冲间隔:{}s 缓存驻留时间:{}s",
          CSExtensions::EnumToString(mode), clear_interval, stay_time);
  LoadMode = mode;
  ClearCacheDuration = clear_interval;
  CacheDataStayTime = stay_time;
  editor_loader_ = std::make_unique<EditorAssetLoader>();
  // The mode only decides the root folder; the manifest comes from the program's own files either
  // way.
  bundles_ = std::make_unique<AssetBundleLoader>(
      mode == AssetLoadMode::LocalAssetBundler ? GameConfigs::GameResExportPath() : GameConfigs::LocalABRootPath(),
      GameConfigs::GameResExportPathManifestPath());
}

IAssetLoader* AssetManager::Loader() const {
  switch (LoadMode) {
    case AssetLoadMode::Editor:
      return editor_loader_.get();
    case AssetLoadMode::AssetBundler:
    case AssetLoadMode::LocalAssetBundler:
      return bundles_.get();
  }
  return nullptr;
}

// The member pointer says which kind of load to run on a miss, so that all kinds share the same
// cache lookup.
LoadedObject AssetManager::Load(const std::string& path, LoadedObject (IAssetLoader::*load)(const std::string&)) {
  if (CacheDataInfo* cached = queryCache(path)) {
    cached->UpdateTick();
    return cached->CacheObj;
  }
  IAssetLoader* loader = Loader();
  return loader ? (loader->*load)(path) : nullptr;
}

void AssetManager::LoadAsync(const std::string& path, engine::Task (IAssetLoader::*load)(std::string, LoadedCallback),
                             LoadedCallback callback) {
  if (CacheDataInfo* cached = queryCache(path)) {
    cached->UpdateTick();
    // On a hit the callback runs before LoadAsync returns, so callers must have their state ready
    // before they call.
    if (callback) callback(cached->CacheObj);
    return;
  }
  if (IAssetLoader* loader = Loader()) StartTask((loader->*load)(path, std::move(callback)));
}

engine::Ref<engine::Object> AssetManager::CreateObj(const std::string& path, engine::Ref<engine::Object> parent) {
  // Gives null when the template can't be loaded, and nothing is created.
  const auto original = LoadAsset<engine::Template>(path);
  return original ? engine::Instantiate(original->Root(), parent) : nullptr;
}

bool AssetManager::Exists(const std::string& path) { return queryCache(path) || (Loader() && Loader()->Exists(path)); }

CacheDataInfo* AssetManager::queryCache(const std::string& path) {
  const auto found = cache_data_dic_.find(path);
  return found == cache_data_dic_.end() ? nullptr : &found->second;
}

void AssetManager::pushCache(const std::string& path, LoadedObject object) {
  std::lock_guard hold(lock_);
  // An entry that exists keeps its object and only gets a new time. When two loads of one path
  // overlap, the object of the first to finish stays.
  cache_data_dic_.try_emplace(path, path, std::move(object)).first->second.UpdateTick();
}

void AssetManager::UnloadBundle(const std::string& path) {
  std::lock_guard hold(lock_);
  const auto found = cache_data_dic_.find(path);
  if (found == cache_data_dic_.end()) return;
  LogInfo("[AssetManager]删除缓存成功:{}", path);
  // A bundle is closed along with all that was loaded from it; other objects are just dropped from
  // the cache.
  if (const auto bundle = found->second.CacheObj.As<engine::Bundle>()) bundle->Close(true);
  cache_data_dic_.erase(found);
}

void AssetManager::OnFrame() {
  // A negative interval turns the clearing off.
  if (ClearCacheDuration < 0) return;
  cache_time_temp_ += Time::Delta();
  if (cache_time_temp_ < ClearCacheDuration) return;
  updateCache();
  // Subtracting keeps the remainder: with an interval of 10 and 10.4 seconds gathered, 0.4 count
  // towards the next round.
  cache_time_temp_ -= ClearCacheDuration;
}

void AssetManager::updateCache() {
  std::erase_if(cache_data_dic_, [this](const auto& entry) {
    const CacheDataInfo& info = entry.second;
    // Age counts from the last use, not from loading: last used at 100 with a stay of 60, an entry
    // goes in the first round after 160.
    const bool old = info.StartTick + CacheDataStayTime < static_cast<float>(Time::Real());
    if (old) LogInfo("过期清理:{}", info.CacheName);
    return old;
  });
}

}  // namespace Pellmora::Asset
