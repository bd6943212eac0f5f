#pragma once

#include "display/letters.h"
#include "display/particles.h"
#include "display/pictures.h"
#include "display/targets.h"

namespace display {

// What the display has made of the engine's assets and effects.
class Stock {
 public:
  Atlas atlas;
  Pictures pictures{atlas};
  Letters letters{atlas};
  Particles particles;
  Targets targets;

  void EndFrame() {
    particles.EndFrame();
    targets.EndFrame();
    const engine::Vec2 screen(engine::Screen::Width(), engine::Screen::Height());
    const bool other_sizes = std::exchange(screen_, screen) != screen;
    if (other_sizes || atlas.Full()) Clear();
  }

 private:
  // Everything is made anew as soon as it is seen.
  void Clear() {
    atlas.Clear();
    pictures.Clear();
    letters.Clear();
  }

  engine::Vec2 screen_{0};
};

}  // namespace display
