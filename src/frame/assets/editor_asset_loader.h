#pragma once

#include "frame/assets/i_asset_loader.h"

namespace Pellmora::Asset {

// Stands for loose files on a development machine. This program has none: every load yields nothing.
class EditorAssetLoader : public IAssetLoader {
 public:
  engine::Task LoadAssetAsync(std::string path, LoadedCallback callback) override { return Answer(path, callback); }
  engine::Task LoadBundleAsync(std::string path, LoadedCallback callback) override { return Answer(path, callback); }
  LoadedObject LoadAsset(const std::string& path) override { return load(path); }
  bool Exists(const std::string&) const override { return false; }
  LoadedObject LoadBundle(const std::string& path) override { return load(path); }

 private:
  static LoadedObject load(const std::string&) { return nullptr; }
  static engine::Task Answer(std::string path, LoadedCallback callback) {
    if (callback) callback(load(path));
    co_await engine::NextFrame();
  }
};

}  // namespace Pellmora::Asset
