#pragma once

#include "display/cut.h"
#include "display/stock.h"
#include "engine/ui.h"
#include "engine/ui/draw_list.h"

namespace display {

// Draws the widgets.
class Interface {
 public:
  explicit Interface(Stock& stock) : stock_(stock) {}
  void Gather();  // from the engine's list
  int Draw();     // over the whole window; returns the number of draw calls

 private:
  void Begin(const engine::DrawItem& item);
  void Add(const engine::Image& image, engine::Color color);
  void AddRim(const engine::Image& image, const engine::Outline& outline);
  void Add(const engine::RawImage& image);
  void Add(const engine::TextLayout& text);
  void Add(const engine::ParticleSystem& effect);
  void Add(const engine::TextRun& run, engine::Color color, int rim);
  void AddSliced(const engine::Sprite& sprite, const Spot& spot, const engine::Area& area, engine::Color color);
  void AddPart(const Spot& spot, const engine::Area& area, engine::Color color);
  void AddPiece(GLuint texture);

  engine::Color Tinted(engine::Color color) const;

  Stock& stock_;
  Quads quads_;

  // Of the widget that is being added.
  const engine::DrawItem* item_ = nullptr;
  float unit_ = 1;         // pixels of one of its own units
  float rest_ = 1;         // the same while nothing is scaled
  engine::Vec2 shift_{0};  // pixels
  uint32_t look_ = kPlain;
  const engine::Image* fill_ = nullptr;  // shows a part of itself only
  Piece piece_, part_;
};

}  // namespace display
