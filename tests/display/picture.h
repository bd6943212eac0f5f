/*
 * Lets a test build a scene from XML, draw it and look at its pixels. PictureTest keeps the engine
 * running for the length of one test; Draw advances it by a frame, has the display write a PNG and
 * loads that as a Picture.
 */
#pragma once

#include <SDL2/SDL_image.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <string>
#include <vector>

#include "display/display.h"
#include "engine/assets/template_reader.h"
#include "engine/drawing/rendering.h"
#include "engine/engine.h"
#include "engine/world.h"
#include "tests/support/fresh_folder.h"

// What the display shows, read back from the PNG that it writes. Rows from the top.
struct Picture {
  struct Pixel {
    int r, g, b;
  };
  int width = 0, height = 0;
  std::vector<Pixel> pixels;

  static Picture Load(const std::string& file) {
    SDL_Surface* loaded = IMG_Load(file.c_str());
    // An unreadable file gives an empty picture, on which At throws.
    if (!loaded) return {};
    // Brings the PNG into four bytes per pixel, red first, which the reading below relies on.
    SDL_Surface* surface = SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_RGBA32, 0);
    Picture picture{surface->w, surface->h, {}};
    for (int y = 0; y < surface->h; ++y) {
      // Rows may be padded, so they are found by the pitch and not by the width.
      const auto* row = static_cast<const uint8_t*>(surface->pixels) + y * surface->pitch;
      for (int x = 0; x < surface->w; ++x) picture.pixels.push_back({row[4 * x], row[4 * x + 1], row[4 * x + 2]});
    }
    SDL_FreeSurface(surface);
    SDL_FreeSurface(loaded);
    return picture;
  }

  // x has to be less than width: a larger one would read from a later row.
  Pixel At(int x, int y) const { return pixels.at(static_cast<size_t>(y) * width + x); }

  // The mean of each square of so many pixels: small differences between drivers vanish.
  Picture Coarse(int square) const {
    // What doesn't fill a square at the right and lower edge is dropped: 270 by 480 in squares of
    // 16 gives 16 by 30, without the last 14 columns.
    Picture coarse{width / square, height / square, {}};
    for (int y = 0; y < coarse.height; ++y) {
      for (int x = 0; x < coarse.width; ++x) {
        Pixel sum{0, 0, 0};
        for (int i = 0; i < square * square; ++i) {
          // i walks through the square row by row: in squares of 4, i = 6 is column 2 of row 1.
          const Pixel pixel = At(x * square + i % square, y * square + i / square);
          sum = {sum.r + pixel.r, sum.g + pixel.g, sum.b + pixel.b};
        }
        const int count = square * square;
        coarse.pixels.push_back({sum.r / count, sum.g / count, sum.b / count});
      }
    }
    return coarse;
  }
};

// The largest difference in one channel, not the sum: greys of 128 and 77 are 51 apart.
inline int Apart(Picture::Pixel a, Picture::Pixel b) {
  return std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)});
}
inline std::ostream& operator<<(std::ostream& out, Picture::Pixel p) {
  return out << "rgb " << p.r << " " << p.g << " " << p.b;
}

// A scene of the test's own, drawn without any screen.
class PictureTest : public ::testing::Test {
 protected:
  static constexpr int kWidth = 270, kHeight = 480;

  // The members below are built before this body runs, so folder and display exist when the engine
  // starts, and it stops before they go.
  PictureTest() { engine::Engine::Start({folder_, folder_, folder_, folder_}); }
  ~PictureTest() override { engine::Engine::Stop(); }

  static engine::Ref<engine::Object> Add(const std::string& xml) {
    return engine::Instantiate(engine::ReadTemplate(xml, "test.xml")->Root());
  }

  Picture Draw() {
    engine::Engine::Frame(1 / 30.f);
    display_.SavePicture(folder_ + "/picture.png");
    return Picture::Load(folder_ + "/picture.png");
  }

  std::string folder_ = FreshFolder();
  display::Display display_{{"test", kWidth, kHeight, true}};
};
