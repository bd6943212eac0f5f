#pragma once

#include "engine/drawing/material.h"
#include "engine/ui/rect.h"

namespace engine {

// Something to see on a rectangle.
class Graphic : public RectPart<&Rect::Parts::graphic> {
 public:
  void Fields(engine::Fields& f) override;  // color, takesTaps, material
  void OnCreate() override;

  engine::Color Color() const { return color_; }
  void SetColor(engine::Color color) { color_ = color; }
  void SetAlpha(float alpha) { SetColor({color_.r, color_.g, color_.b, alpha}); }
  bool TakesTaps() const { return takes_taps_; }
  void SetTakesTaps(bool takes_taps) { takes_taps_ = takes_taps; }  // off: taps reach what is behind
  const Asset<engine::Material>& Material() const { return material_; }
  void SetMaterial(Asset<engine::Material> material) { material_ = std::move(material); }  // empty: none

  virtual float OwnLength(int /*axis*/) const { return 0; }  // what an automatic size becomes

 protected:
  explicit Graphic(bool takes_taps) : takes_taps_(takes_taps) {}
  void LookChanged();  // its own length may have changed

 private:
  engine::Color color_;
  bool takes_taps_;
  Asset<engine::Material> material_;
};

// A rim around the text or picture on the same object.
class Outline final : public RectPart<&Rect::Parts::outline> {
 public:
  void Fields(engine::Fields& f) override;  // color, width
  engine::Color Color() const { return color_; }
  float Width() const { return width_; }

 private:
  engine::Color color_{0, 0, 0, 1};
  float width_ = 2;
};

}  // namespace engine
