#pragma once

#include "display/flats.h"
#include "display/lights.h"
#include "display/solid_batch.h"

namespace display {

// Draws what the cameras see: on the window, and into the render targets that somebody shows.
class Scene {
 public:
  // `fine`: smooth edges even where the processor has to draw them.
  Scene(Stock& stock, bool fine);
  int Draw();  // returns the number of draw calls

 private:
  // Several samples a pixel, for smooth edges.
  struct Smooth {
    Renderbuffer color, depth;
    Framebuffer frame;
    engine::Vec2 size{0};
  };

  int Draw(const engine::Camera& camera);
  int DrawView(const View& view, engine::Color background);
  int DrawShadows();
  void Use(const Program& program, const View& view) const;
  void UseWindow();
  void ShowWindow();

  Stock& stock_;
  Lights lights_;
  SolidBatch solids_;
  Flats flats_;
  Program program_, floor_program_, rich_program_, shadow_program_;
  Smooth smooth_;
  const int samples_;
};

}  // namespace display
