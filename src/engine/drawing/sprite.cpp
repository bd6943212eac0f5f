/*
 * Stores sprites under their own names, so that one can be fetched from its folder by name.
 */
#include "engine/drawing/sprite.h"

namespace engine {

SpriteAtlas::SpriteAtlas(std::string name, const std::vector<Asset<Sprite>>& sprites) : AnyAsset(std::move(name)) {
  // Of two sprites with one name, the first stays.
  for (const auto& sprite : sprites) sprites_.emplace(sprite->Name(), sprite);
}

Asset<Sprite> SpriteAtlas::Get(std::string_view name) const {
  const auto found = sprites_.find(name);
  return found == sprites_.end() ? nullptr : found->second;
}

}  // namespace engine
