#pragma once

namespace engine {

// Pixels of the window; 1080 x 1920 when there is none.
struct Screen {
  static int Width();
  static int Height();
  static void SetSize(int width, int height);
};

}  // namespace engine
