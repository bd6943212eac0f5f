#pragma once

#include <SDL2/SDL_ttf.h>

#include <memory>
#include <unordered_map>

#include "display/atlas.h"

namespace display {

struct Letter {
  Spot spot;
  engine::Vec2 low{0}, high{0};  // of its picture, in pixels from the pen on the baseline, y up
  float advance = 0;
};

// Chinese and Latin letters as pixels, each made when it is first needed.
class Letters {
 public:
  explicit Letters(Atlas& atlas) : atlas_(atlas) {}
  // `size`: pixels of a Chinese character; `rim`: pixels that the letter is thicker on every side.
  const Letter& Find(char32_t character, int size, bool bold, int rim = 0);
  void Clear() { known_.clear(); }

 private:
  using Font = std::unique_ptr<TTF_Font, decltype(&TTF_CloseFont)>;
  Letter Make(char32_t character, int size, bool bold, int rim);
  TTF_Font* FontFor(bool bold);

  Atlas& atlas_;
  std::unordered_map<uint64_t, Letter> known_;
  Font fonts_[2] = {{nullptr, TTF_CloseFont}, {nullptr, TTF_CloseFont}};
  bool looked_[2] = {};
};

}  // namespace display
