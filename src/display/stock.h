#pragma once

#include "display/letters.h"
#include "display/particles.h"
#include "display/pictures.h"
#include "display/targets.h"

namespace display {

// What the display has made of the engine's assets and effects.
struct Stock {
  Atlas atlas;
  Pictures pictures{atlas};
  Letters letters{atlas};
  Particles particles;
  Targets targets;

  void EndFrame() {
    particles.EndFrame();
    targets.EndFrame();
    if (!atlas.Full()) return;
    atlas.Clear();
    pictures.Clear();
    letters.Clear();
  }
};

}  // namespace display
