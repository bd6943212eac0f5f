/*
 * Keeps the window's size and the count of shown pictures as plain shared state.
 */
#include "engine/drawing/screen.h"

#include <algorithm>

namespace engine {

namespace {
int screen_width = 1080, screen_height = 1920;
int64_t pictures = 0;
}  // namespace

int Screen::Width() { return screen_width; }
int Screen::Height() { return screen_height; }
int64_t Screen::Pictures() { return pictures; }
void Screen::CountPicture() { ++pictures; }
void Screen::SetSize(int width, int height) {
  // At least one pixel each way, since Camera divides by both sides.
  screen_width = std::max(width, 1);
  screen_height = std::max(height, 1);
}

}  // namespace engine
