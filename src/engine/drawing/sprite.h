#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/drawing/texture.h"

namespace engine {

class Sprite final : public Texture {
 public:
  using Texture::Texture;
};

// A folder of sprites. An empty one is valid.
class SpriteAtlas final : public AnyAsset {
 public:
  explicit SpriteAtlas(std::string name = "", const std::vector<Asset<Sprite>>& sprites = {});
  Asset<Sprite> Get(std::string_view name) const;  // empty when absent; the case of the name counts
  bool Has(std::string_view name) const { return sprites_.contains(name); }

 private:
  std::map<std::string, Asset<Sprite>, std::less<>> sprites_;
};

}  // namespace engine
