#pragma once

#include "engine/drawing/sprite.h"
#include "engine/named_enum.h"
#include "engine/ui/graphic.h"

namespace engine {

enum class FillFrom { Left, Right, Bottom, Top, Clock };  // Clock: clockwise from 12
inline std::span<const std::string_view> NamesOf(FillFrom) {
  static constexpr std::string_view kNames[] = {"left", "right", "bottom", "top", "clock"};
  return kNames;
}

// A picture, or an even area when it has none.
class Image final : public Graphic {
 public:
  Image() : Graphic(true) {}
  void Fields(engine::Fields& f) override;  // sprite, fill, fillFrom, sliced

  const Asset<engine::Sprite>& Sprite() const { return sprite_; }
  void SetSprite(Asset<engine::Sprite> sprite);
  void SetNativeSize();                       // as large as the picture; nothing without one
  float FillAmount() const { return fill_; }  // the part that is shown, 0 to 1
  void SetFillAmount(float amount);
  engine::FillFrom FillFrom() const { return fill_from_; }
  bool Sliced() const { return sliced_; }  // stretches only the middle of the picture
  float OwnLength(int axis) const override;

 private:
  Asset<engine::Sprite> sprite_;
  float fill_ = 1;
  engine::FillFrom fill_from_ = engine::FillFrom::Left;
  bool sliced_ = false;
};

// Any texture, such as what a camera of its own sees.
class RawImage final : public Graphic {
 public:
  RawImage() : Graphic(true) {}
  void Fields(engine::Fields& f) override;  // texture
  const Asset<engine::Texture>& Texture() const { return texture_; }
  void SetTexture(Asset<engine::Texture> texture);
  float OwnLength(int axis) const override;

 private:
  Asset<engine::Texture> texture_;
};

}  // namespace engine
