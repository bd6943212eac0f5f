#pragma once

#include <string_view>
#include <typeinfo>

#include "engine/assets/asset.h"
#include "engine/utf8.h"  // IWYU pragma: export

namespace engine {

// Somewhere FindAsset looks for what nobody has loaded yet, as long as it lives: an open bundle.
class AssetSource {
 public:
  AssetSource();
  virtual ~AssetSource();
  AssetSource(const AssetSource&) = delete;
  AssetSource& operator=(const AssetSource&) = delete;

  // `name` in lower case. Empty when it has none of that kind.
  virtual Asset<AnyAsset> Offer(std::string_view name, const std::type_info& kind) = 0;

 protected:
  void Retire();  // is no longer asked
};

void ForgetAsset(const Asset<AnyAsset>& asset);  // undoes ShareAsset

}  // namespace engine
