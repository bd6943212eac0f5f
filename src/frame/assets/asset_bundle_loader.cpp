/*
 * Turns a path into an open bundle or an asset from it, and hands the result to the asset
 * manager's cache under the normalized path. Each load runs the same steps: Prepare opens the
 * dependencies and picks the downloaded or the built-in file, the bundle is opened, and Readable
 * checks it and falls back to the built-in copy if need be. Only then is anything cached. Loads of
 * a single asset close the bundle afterwards but keep the asset.
 */
#include "frame/assets/asset_bundle_loader.h"

#include <filesystem>

#include "engine/log.h"
#include "frame/assets/asset_manager.h"
#include "frame/assets/path_utils.h"
#include "frame/game_configs.h"

namespace Pellmora::Asset {

using engine::Bundle;
using engine::LogError;
using engine::LogInfo;

namespace {

// Bundles are expected to hold an asset named like their file: "ui/Shop.ab" is searched for
// "Shop".
std::string FileName(const std::string& path) { return std::filesystem::path(path).stem().string(); }

// Templates are taken out of their bundle, so that its file can be closed.
bool IsTemplateBundle(const std::string& path) {
  // Only the folder directly above the file counts: "ui/prefabs/Shop.ab" is one,
  // "prefabs/ui/Shop.ab" is not.
  return std::filesystem::path(path).parent_path().filename() == "prefabs";
}

}  // namespace

engine::Asset<engine::BundleManifest> AssetBundleLoader::manifest;

AssetBundleLoader::AssetBundleLoader(std::string root_path, std::string manifest_path)
    : root_path_(std::move(root_path)), manifest_path_(std::move(manifest_path)) {}

void AssetBundleLoader::LoadManifest() {
  // The manifest is shared by all loaders and read once. If its bundle can't be opened it stays
  // empty, and the next Prepare tries again.
  if (manifest) return;
  LogInfo("start load Manifest:{}", manifest_path_);
  const auto bundle = Bundle::Open(manifest_path_);
  if (!bundle) return;
  manifest = bundle->Load<engine::BundleManifest>(FileName(manifest_path_));
  bundle->Close(false);
}

std::string AssetBundleLoader::ExistingFile(const std::string& path) const {
  if (std::filesystem::exists(path)) return path;
  // The result isn't checked, so a file that is in neither place is noticed only when it is
  // opened.
  return PathUtils::ReplaceFirst(path, root_path_, GameConfigs::GameResExportPath());
}

bool AssetBundleLoader::Exists(const std::string& path) const {
  return std::filesystem::exists(ExistingFile(PathUtils::NormalizePath(path)));
}

// The next start fetches the file anew: it may have been damaged since it came, or the program is too old for it.
engine::Asset<Bundle> AssetBundleLoader::Readable(const std::string& file, engine::Asset<Bundle> bundle) const {
  const std::string own = PathUtils::ReplaceFirst(file, root_path_, GameConfigs::GameResExportPath());
  // A file that is already the program's own has nothing to fall back on and is returned as it is,
  // even when empty. For a download, loading everything and comparing the counts finds assets that
  // can't be read although the bundle itself opened.
  if (own == file || (bundle && bundle->LoadAll().size() == bundle->AssetNames().size())) return bundle;
  // Closed together with its assets before the file is removed and the other copy is opened.
  if (bundle) bundle->Close(true);
  Drop(file);
  return Bundle::Open(own);
}

bool AssetBundleLoader::Drop(const std::string& path) {
  const std::string file = PathUtils::NormalizePath(path);
  std::error_code ignored;
  // The folder check comes first, so built-in files are never removed. A file that is gone
  // already, or can't be deleted, also gives false and leaves the cache alone.
  if (!file.starts_with(GameConfigs::LocalABRootPath()) || !std::filesystem::remove(file, ignored)) return false;
  engine::LogWarning("{} is dropped: it can't be read", file);
  // Otherwise the cache would go on handing out what came from the dropped file.
  AssetManager::Instance().UnloadBundle(file);
  return true;
}

std::string AssetBundleLoader::Prepare(const std::string& path) {
  LoadManifest();
  if (manifest) {
    const std::string name = PathUtils::GetAssetBundleNameWithPath(path, root_path_);
    // Each dependency passes through the manager's cache, and on a miss comes back to this loader,
    // which opens that one's dependencies in turn. Without a manifest the bundle is opened without
    // them.
    for (const std::string& dependency : manifest->Dependencies(name))
      AssetManager::Instance().LoadBundle(root_path_ + "/" + dependency);
  }
  return ExistingFile(path);
}

void AssetBundleLoader::UnloadAssetbundle(Bundles& bundles) {
  for (const auto& bundle : bundles) bundle->Close(false);
  bundles.clear();
}

LoadedObject AssetBundleLoader::LoadAsset(const std::string& path) {
  const std::string key = PathUtils::NormalizePath(path);
  const std::string file = Prepare(key);
  const auto bundle = Readable(file, Bundle::Open(file));
  if (!bundle) return nullptr;
  Bundles open{bundle};
  const LoadedObject asset = bundle->Load(FileName(key));
  AssetManager::Instance().pushCache(key, asset);
  UnloadAssetbundle(open);
  return asset;
}

LoadedObject AssetBundleLoader::LoadBundle(const std::string& path) {
  const std::string key = PathUtils::NormalizePath(path);
  const std::string file = Prepare(key);
  const auto bundle = Readable(file, Bundle::Open(file));
  if (!bundle) return nullptr;
  if (!IsTemplateBundle(key)) {
    AssetManager::Instance().pushCache(key, bundle);
    return bundle;
  }
  Bundles open{bundle};
  // The cache gets the template instead of the bundle, which is closed right after.
  AssetManager::Instance().pushCache(key, bundle->Load(FileName(key)));
  UnloadAssetbundle(open);
  return bundle;
}

// The path is taken by value, since the coroutine goes on after the caller's string may be gone.
engine::Task AssetBundleLoader::LoadAssetAsync(std::string path, LoadedCallback callback) {
  const std::string key = PathUtils::NormalizePath(path);
  const std::string file = Prepare(key);
  const auto opening = Bundle::OpenAsync(file);
  co_await opening;
  LoadedObject asset;
  Bundles open;
  if (const auto bundle = Readable(file, opening->Result())) {
    open.push_back(bundle);
    const auto loading = bundle->LoadAsync(FileName(key));
    co_await loading;
    asset = loading->Result();
  }
  if (asset) AssetManager::Instance().pushCache(key, asset);
  // Called on failure too, with an empty asset, so that whoever waits isn't left waiting.
  if (callback) callback(asset);
  UnloadAssetbundle(open);
}

engine::Task AssetBundleLoader::LoadBundleAsync(std::string path, LoadedCallback callback) {
  const std::string key = PathUtils::NormalizePath(path);
  const std::string file = Prepare(key);
  const auto opening = Bundle::OpenAsync(file);
  co_await opening;
  const LoadedObject bundle = Readable(file, opening->Result());
  if (bundle) {
    AssetManager::Instance().pushCache(key, bundle);
  } else {
    LogError("load bundle error:{}", key);
  }
  if (callback) callback(bundle);
}

}  // namespace Pellmora::Asset
