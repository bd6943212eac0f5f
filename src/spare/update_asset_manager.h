#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/assets/bundle.h"
#include "frame/mono_singleton.h"

// The simple launcher's updater: compares the manifests of the download folder and of the server by content, and
// fetches the bundles that differ one by one.
class UpdateAssetManager : public MonoSingleton<UpdateAssetManager> {
 public:
  void CheckAsset(std::function<void()> onComplete);  // calls back once, whether it succeeded or not
  std::vector<std::string> getDownloadFileName() const;
  engine::Task download(std::vector<std::string> names);

 private:
  engine::Task progress(std::function<void()> onComplete);
  engine::Task streamingAssetfolderCopyToDownloadFolder();
  engine::Task download();
  void ReadLocalManifest();

  engine::Asset<engine::BundleManifest> cur_manifest_, online_manifest_;
  bool whole_ = false;  // every bundle of the last run was written
};
