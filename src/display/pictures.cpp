/*
 * Turns SVG drawings into premultiplied pixels and keeps them in the atlas, one for each pair of
 * picture and width in pixels. Find rasterises when a pair is new; StepFor gives scales that keep
 * such pairs few.
 */
#include "display/pictures.h"

#include <SDL2/SDL_image.h>

#include <algorithm>
#include <cmath>

#include "engine/log.h"

namespace display {

namespace {

constexpr int kLargest = 4096;

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// Adding 127 rounds to the nearest: a part of 200 at alpha 128 gives 25727 / 255 = 100.
uint32_t Premultiplied(uint32_t pixel) {
  const uint32_t alpha = pixel >> 24;
  const auto part = [&](int shift) { return ((pixel >> shift & 255) * alpha + 127) / 255 << shift; };
  return alpha << 24 | part(16) | part(8) | part(0);
}

Pixels Rasterise(const engine::Texture& picture, int width) {
  const std::string& svg = picture.Svg();
  SDL_RWops* text = SDL_RWFromConstMem(svg.data(), static_cast<int>(svg.size()));
  // Height 0 lets SDL_image keep the drawing's proportions.
  const Surface drawn(IMG_LoadSizedSVG_RW(text, width, 0), SDL_FreeSurface);
  SDL_RWclose(text);
  const Surface surface(drawn ? SDL_ConvertSurfaceFormat(drawn.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr,
                        SDL_FreeSurface);
  if (!surface) {
    // Find stores the empty result too, so a failing drawing isn't tried again at this width until
    // Clear.
    engine::LogMissing(fmt::format("picture {}: {}", picture.Name(), SDL_GetError()));
    return {};
  }
  Pixels pixels{surface->w, surface->h, {}};
  pixels.rows.reserve(static_cast<size_t>(surface->w) * surface->h);
  for (int y = 0; y < surface->h; ++y) {
    // Rows may be padded, so the pitch in bytes leads to the next one.
    const auto* row = reinterpret_cast<const uint32_t*>(static_cast<const char*>(surface->pixels) + y * surface->pitch);
    std::transform(row, row + surface->w, std::back_inserter(pixels.rows), Premultiplied);
  }
  return pixels;
}

}  // namespace

const Spot& Pictures::Find(const engine::Asset<engine::Texture>& picture, float scale) {
  const int width = std::clamp(static_cast<int>(std::lround(picture->Width() * scale)), 1, kLargest);
  Known& known = known_[{picture.Get(), width}];
  if (!known.picture) known = {picture, atlas_.Add(Rasterise(*picture, width))};
  return known.spot;
}

// With a rest of 2, a scale of 5 gives log2(2.5) = 1.32, rounded to 1, and so 4; a scale of 6
// gives 1.58 and so 8.
float StepFor(float scale, float rest) {
  return scale > 0 && rest > 0 ? rest * std::exp2(std::round(std::log2(scale / rest))) : rest;
}

}  // namespace display
