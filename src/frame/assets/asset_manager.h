#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>

#include "engine/component.h"
#include "frame/assets/asset_load_mode.h"
#include "frame/assets/i_asset_loader.h"
#include "frame/mono_singleton.h"

namespace Pellmora::Asset {

// One cache entry.
struct CacheDataInfo {
  CacheDataInfo() = default;
  CacheDataInfo(std::string name, LoadedObject object) : CacheObj(std::move(object)), CacheName(std::move(name)) {}
  void UpdateTick();

  float StartTick = 0;  // real seconds since the start, of the last store or hit
  LoadedObject CacheObj;
  std::string CacheName;
};

// The one door through which templates, textures, sounds, tables and scenes come. What was loaded once stays cached
// under its path. Paths come from GameConfigs; a result of another kind than T reads as empty.
class AssetManager : public MonoSingleton<AssetManager> {
 public:
  bool Exists(const std::string& path);  // without loading it

  // A negative interval switches the periodic cache clean-up off.
  void InitMode(AssetLoadMode mode, float clear_interval, float stay_time);

  template <class T = engine::AnyAsset>
  engine::Asset<T> LoadAsset(const std::string& path) {
    return Load(path, &IAssetLoader::LoadAsset).template As<T>();
  }
  template <class T = engine::AnyAsset>
  engine::Asset<T> LoadBundle(const std::string& path) {
    return Load(path, &IAssetLoader::LoadBundle).template As<T>();
  }
  // The callback runs at once for a cached path, in a later frame otherwise.
  template <class T = engine::AnyAsset>
  void LoadAssetAsync(const std::string& path, std::function<void(engine::Asset<T>)> callback) {
    LoadAsync(path, &IAssetLoader::LoadAssetAsync, As(std::move(callback)));
  }
  template <class T = engine::AnyAsset>
  void LoadBundleAsync(const std::string& path, std::function<void(engine::Asset<T>)> callback) {
    LoadAsync(path, &IAssetLoader::LoadBundleAsync, As(std::move(callback)));
  }

  // A copy of the template at `path` in the scene; empty when there is none.
  engine::Ref<engine::Object> CreateObj(const std::string& path, engine::Ref<engine::Object> parent = {});
  void UnloadBundle(const std::string& path);  // drops the entry and closes a bundle with all that came out of it
  CacheDataInfo* queryCache(const std::string& path);
  void pushCache(const std::string& path, LoadedObject object);  // the first object of a path stays
  void updateCache();

  void OnFrame() override;

  AssetLoadMode LoadMode = AssetLoadMode::LocalAssetBundler;
  float ClearCacheDuration = 0;  // seconds
  float CacheDataStayTime = 0;   // seconds

 private:
  template <class T>
  static LoadedCallback As(std::function<void(engine::Asset<T>)> callback) {
    if (!callback) return nullptr;
    return [callback = std::move(callback)](LoadedObject object) { callback(object.As<T>()); };
  }
  LoadedObject Load(const std::string& path, LoadedObject (IAssetLoader::*load)(const std::string&));
  void LoadAsync(const std::string& path, engine::Task (IAssetLoader::*load)(std::string, LoadedCallback),
                 LoadedCallback callback);
  IAssetLoader* Loader() const;

  std::unique_ptr<IAssetLoader> editor_loader_;
  std::unique_ptr<IAssetLoader> bundles_;
  float cache_time_temp_ = 0;
  std::map<std::string, CacheDataInfo> cache_data_dic_;
  std::mutex lock_;
};

}  // namespace Pellmora::Asset
