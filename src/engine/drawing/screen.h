#pragma once

#include <cstdint>

namespace engine {

// Pixels of the window; 1080 x 1920 when there is none.
struct Screen {
  static int Width();
  static int Height();
  static void SetSize(int width, int height);
  static int64_t Pictures();  // that a player has been shown
  static void CountPicture();
};

}  // namespace engine
