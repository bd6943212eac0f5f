/*
 * Gives the two picture widgets their fields, setters and natural size. A new sprite or texture
 * ends in LookChanged, so that sizes taken from OwnLength can be worked out again.
 */
#include "engine/ui/image.h"

#include <algorithm>

namespace engine {

ENGINE_COMPONENT(Image);
ENGINE_COMPONENT(RawImage);

void Image::Fields(engine::Fields& f) {
  Graphic::Fields(f);
  f("sprite", sprite_);
  f("fill", fill_);
  f("fillFrom", fill_from_);
  f("sliced", sliced_);
}

void Image::SetSprite(Asset<engine::Sprite> sprite) {
  // The same sprite again has the same size, so the layout is left alone.
  if (sprite_ == sprite) return;
  sprite_ = std::move(sprite);
  LookChanged();
}

void Image::SetNativeSize() {
  if (sprite_) object()->GetOrAdd<Rect>()->SetSize({sprite_->Width(), sprite_->Height()});
}

// Keeps the part within 0 to 1: 1.4 becomes 1.
void Image::SetFillAmount(float amount) { fill_ = std::clamp(amount, 0.0f, 1.0f); }

float Image::OwnLength(int axis) const {
  if (!sprite_) return 0;
  return static_cast<float>(axis == 0 ? sprite_->Width() : sprite_->Height());
}

void RawImage::Fields(engine::Fields& f) {
  Graphic::Fields(f);
  f("texture", texture_);
}

void RawImage::SetTexture(Asset<engine::Texture> texture) {
  texture_ = std::move(texture);
  LookChanged();
}

float RawImage::OwnLength(int axis) const {
  if (!texture_) return 0;
  return static_cast<float>(axis == 0 ? texture_->Width() : texture_->Height());
}

}  // namespace engine
