#pragma once

#include <unordered_map>

#include "display/atlas.h"
#include "engine/drawing/texture.h"

namespace display {

// Drawings as pixels, made at the size at which they are seen.
class Pictures {
 public:
  explicit Pictures(Atlas& atlas) : atlas_(atlas) {}
  // `scale`: pixels for one of the drawing's own units.
  const Spot& Find(const engine::Asset<engine::Texture>& picture, float scale);
  void Clear() { known_.clear(); }

 private:
  struct Known {
    engine::Asset<engine::Texture> picture;  // kept, so that its address stays its own
    Spot spot;
  };
  struct Key {
    const engine::Texture* picture;
    int width;
    bool operator==(const Key&) const = default;
  };
  struct Hash {
    size_t operator()(const Key& key) const { return std::hash<const void*>()(key.picture) * 31 + key.width; }
  };

  Atlas& atlas_;
  std::unordered_map<Key, Known, Hash> known_;
};

// For things that grow and shrink, or are nearer and farther: of `scale` the next power of two times `rest`, so that
// few sizes are made, and the one at rest is exact.
float StepFor(float scale, float rest);

}  // namespace display
