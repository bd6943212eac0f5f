/*
 * The contract through which AssetManager fetches things by path. It hands one of the load
 * methods, as a member pointer, to its own Load or LoadAsync, so both synchronous loads must share
 * one signature and both asynchronous ones another.
 */
#pragma once

#include <functional>
#include <string>

#include "engine/assets/asset.h"
#include "engine/task.h"

namespace Pellmora::Asset {

// Any loaded thing: an asset, or an opened bundle.
using LoadedObject = engine::Asset<engine::AnyAsset>;
using LoadedCallback = std::function<void(LoadedObject)>;

class IAssetLoader {
 public:
  virtual ~IAssetLoader() = default;
  // Path and callback come by value: a coroutine keeps its own copies while suspended, where a
  // reference could outlive the caller's string.
  virtual engine::Task LoadAssetAsync(std::string path, LoadedCallback callback) = 0;
  virtual engine::Task LoadBundleAsync(std::string path, LoadedCallback callback) = 0;
  virtual LoadedObject LoadAsset(const std::string& path) = 0;
  virtual LoadedObject LoadBundle(const std::string& path) = 0;
  virtual bool Exists(const std::string& path) const = 0;
};

}  // namespace Pellmora::Asset
