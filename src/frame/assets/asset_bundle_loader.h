#pragma once

#include <string>
#include <vector>

#include "engine/assets/bundle.h"
#include "frame/assets/i_asset_loader.h"

namespace Pellmora::Asset {

// Reads bundle files below a root folder, or their built-in copies where the root lacks them. A bundle's dependencies
// are opened first, through the asset manager, so that each is opened once a run.
class AssetBundleLoader : public IAssetLoader {
 public:
  AssetBundleLoader(std::string root_path, std::string manifest_path);

  engine::Task LoadAssetAsync(std::string path, LoadedCallback callback) override;
  engine::Task LoadBundleAsync(std::string path, LoadedCallback callback) override;
  LoadedObject LoadAsset(const std::string& path) override;
  bool Exists(const std::string& path) const override;
  LoadedObject LoadBundle(const std::string& path) override;

  void LoadManifest();
  // For whoever can make no sense of what came from there: a download goes, and the next load brings the program's own.
  // False when it was that already.
  static bool Drop(const std::string& path);

 private:
  using Bundles = std::vector<engine::Asset<engine::Bundle>>;
  std::string Prepare(const std::string& path);  // opens the dependencies; the file to open
  std::string ExistingFile(const std::string& path) const;
  // What was opened from the file; the program's own in place of a downloaded one that it can't read, which goes.
  engine::Asset<engine::Bundle> Readable(const std::string& file, engine::Asset<engine::Bundle> bundle) const;
  static void UnloadAssetbundle(Bundles& bundles);  // keeps what was loaded from them

  std::string root_path_;
  std::string manifest_path_;
  static engine::Asset<engine::BundleManifest> manifest;
};

}  // namespace Pellmora::Asset
