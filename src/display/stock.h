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

  // After a frame in which something found no place: without it the picture isn't whole.
  bool MadeRoom() {
    const bool full = atlas.Full();
    if (full) Clear();
    return full;
  }

  void EndFrame() {
    particles.EndFrame();
    targets.EndFrame();
    const engine::Vec2 screen(engine::Screen::Width(), engine::Screen::Height());
    if (std::exchange(screen_, screen) != screen) Clear();  // everything has other sizes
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
