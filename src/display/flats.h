/*
 * Keeps the flat things seen in one view, sorted by depth, together with the quads made from them;
 * Gather renews the list and Draw sends the quads.
 */
#pragma once

#include "display/quads.h"
#include "display/stock.h"
#include "display/view.h"

namespace display {

// Pictures, texts and particles that stand in the scene.
class Flats {
 public:
  explicit Flats(Stock& stock) : stock_(stock) {}
  void Gather(const View& view);
  int Draw(const View& view) { return quads_.Draw(view.matrix); }

 private:
  // One of the three pointers is set, the others are null. They point to live engine components
  // and are valid only for the Gather that stored them.
  struct Item {
    float depth;
    const engine::SpriteRenderer* sprite;
    const engine::TextMesh* text;
    const engine::ParticleSystem* effect;
  };
  template <class T>
  void Collect(const View& view, const T* Item::*kind);
  void Add(const engine::SpriteRenderer& sprite, const View& view);
  void Add(const engine::TextMesh& text, const View& view);
  void Add(const engine::ParticleSystem& effect, const View& view);

  Stock& stock_;
  Quads quads_;
  std::vector<Item> items_;
};

}  // namespace display
