/*
 * Renders single letters with SDL_ttf and remembers each by character, size, weight and rim. Find
 * looks among the known ones and calls Make on a miss. Make cuts the glyph down to its ink, stores
 * it in the atlas and works out where the picture lies relative to the pen. Clearing forgets the
 * letters but keeps the fonts open.
 */
#include "display/letters.h"

#include <algorithm>
#include <filesystem>

#include "engine/log.h"

namespace display {

namespace {

constexpr int kSimplified = 2;  // the face for mainland China in the collection

// Where distributions put it.
constexpr const char* kFolders[] = {"/usr/share/fonts/opentype/noto/", "/usr/share/fonts/noto-cjk/",
                                    "/usr/share/fonts/google-noto-cjk/", "/usr/share/fonts/google-noto-sans-cjk-fonts/",
                                    "/usr/share/fonts/truetype/noto/"};

// The part of the surface that is not empty.
SDL_Rect Ink(const SDL_Surface& surface) {
  // The box starts inside out, so the first inked pixel sets all its edges. Without any ink the
  // differences below are not positive and the size becomes 0.
  SDL_Rect ink{surface.w, surface.h, 0, 0};
  int right = 0, bottom = 0;
  for (int y = 0; y < surface.h; ++y) {
    const auto* row = reinterpret_cast<const uint32_t*>(static_cast<const char*>(surface.pixels) + y * surface.pitch);
    for (int x = 0; x < surface.w; ++x) {
      if (row[x] >> 24 == 0) continue;
      ink.x = std::min(ink.x, x);
      ink.y = std::min(ink.y, y);
      right = std::max(right, x + 1);
      bottom = std::max(bottom, y + 1);
    }
  }
  ink.w = std::max(right - ink.x, 0);
  ink.h = std::max(bottom - ink.y, 0);
  return ink;
}

}  // namespace

TTF_Font* Letters::FontFor(bool bold) {
  // The weight is marked before the search, so a missing font is looked for and logged once, and
  // later calls return null at once.
  if (std::exchange(looked_[bold], true)) return fonts_[bold].get();
  const std::string name = bold ? "NotoSansCJK-Bold.ttc" : "NotoSansCJK-Regular.ttc";
  for (const char* folder : kFolders) {
    if (!std::filesystem::exists(folder + name)) continue;
    fonts_[bold].reset(TTF_OpenFontIndex((folder + name).c_str(), 32, kSimplified));
    if (fonts_[bold]) TTF_SetFontHinting(fonts_[bold].get(), TTF_HINTING_LIGHT);
    if (fonts_[bold]) return fonts_[bold].get();
  }
  engine::LogError("no texts: the font {} is not installed (Debian package fonts-noto-cjk)", name);
  return nullptr;
}

const Letter& Letters::Find(char32_t character, int size, bool bold, int rim) {
  // The fields must not overlap: the character has bits 0 to 20, the size 21 to 39, the rim 40 to
  // 59, the weight bit 60.
  const uint64_t key = character | static_cast<uint64_t>(size) << 21 | static_cast<uint64_t>(rim) << 40 |
                       static_cast<uint64_t>(bold) << 60;
  const auto known = known_.find(key);
  // References into an unordered_map survive later insertions, so a letter stays valid until
  // Clear.
  return known != known_.end() ? known->second : known_.emplace(key, Make(character, size, bold, rim)).first->second;
}

Letter Letters::Make(char32_t character, int size, bool bold, int rim) {
  TTF_Font* font = FontFor(bold);
  // The empty letter is remembered as well; its advance of 0 takes no room in a line.
  if (!font) return {};
  TTF_SetFontSize(font, size);
  TTF_SetFontOutline(font, rim);
  Letter letter;
  int left = 0, advance = 0;
  TTF_GlyphMetrics32(font, character, &left, nullptr, nullptr, nullptr, &advance);
  letter.advance = static_cast<float>(advance);
  SDL_Surface* surface = TTF_RenderGlyph32_Blended(font, character, {255, 255, 255, 255});
  if (!surface) return letter;
  const SDL_Rect ink = Ink(*surface);
  Pixels pixels{ink.w, ink.h, {}};
  for (int y = ink.y; y < ink.y + ink.h; ++y) {
    const auto* row = reinterpret_cast<const uint32_t*>(static_cast<const char*>(surface->pixels) + y * surface->pitch);
    // Only the alpha is kept, repeated in all four bytes: 0x80 becomes 0x80808080, which is white
    // multiplied by its alpha.
    for (int x = ink.x; x < ink.x + ink.w; ++x) pixels.rows.push_back((row[x] >> 24) * 0x01010101u);
  }
  SDL_FreeSurface(surface);
  letter.spot = atlas_.Add(pixels);
  // The surface begins at the pen, or at the letter's left edge when that lies before it.
  const int x = ink.x + std::min(left, 0) - rim, top = TTF_FontAscent(font) - rim - ink.y;  // the ascent holds two rims
  // With an ascent of 40, no rim and 25 rows of ink from row 10 on, the picture reaches from 5 to
  // 30 above the baseline.
  letter.low = {x, top - ink.h};
  letter.high = {x + ink.w, top};
  return letter;
}

}  // namespace display
