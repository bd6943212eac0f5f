#pragma once

#include "engine/layers.h"
#include "engine/listed.h"
#include "engine/math.h"

namespace engine {

enum class LightKind { Sun, Lamp };  // parallel light along z; light around a point

class Light final : public Listed<Light> {
 public:
  void Fields(engine::Fields& f) override;
  LightKind Kind() const { return kind_; }
  Color GetColor() const { return color_; }
  void SetColor(Color color) { color_ = color; }
  float Intensity() const { return intensity_; }
  float Range() const { return range_; }        // metres that a lamp reaches
  LayerMask Layers() const { return layers_; }  // what it lights
  void SetLayers(LayerMask layers) { layers_ = layers; }

 private:
  LightKind kind_ = LightKind::Sun;
  Color color_;
  float intensity_ = 1, range_ = 10;
  LayerMask layers_ = kAllLayers;
};

}  // namespace engine
