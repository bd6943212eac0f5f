#pragma once

#include "engine/drawing/sprite.h"
#include "engine/listed.h"

namespace engine {

// A picture standing in the scene, facing along its z axis.
class SpriteRenderer final : public Listed<SpriteRenderer> {
 public:
  void Fields(engine::Fields& f) override;
  Asset<Sprite> GetSprite() const { return sprite_; }
  void SetSprite(Asset<Sprite> sprite) { sprite_ = std::move(sprite); }
  Color GetColor() const { return color_; }
  void SetColor(Color color) { color_ = color; }

 private:
  Asset<Sprite> sprite_;
  Color color_;
};

}  // namespace engine
