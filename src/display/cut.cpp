/*
 * Clips a convex polygon against a line, and against a rectangle as four such lines; position and
 * picture spot are interpolated alike, so the picture does not shift at a cut edge.
 */
#include "display/cut.h"

namespace display {

using engine::Vec2;

namespace {

Quads::Corner Between(const Quads::Corner& a, const Quads::Corner& b, float share) {
  Quads::Corner corner = a;
  corner.at = glm::mix(a.at, b.at, share);
  corner.spot = glm::mix(a.spot, b.spot, share);
  return corner;
}

}  // namespace

void Cut(Piece& piece, Vec2 point, Vec2 normal) {
  const auto inside = [&](const Quads::Corner& corner) { return glm::dot(Vec2(corner.at) - point, normal); };
  bool whole = true;
  for (const Quads::Corner& corner : piece) whole &= inside(corner) >= 0;
  if (whole) return;
  const size_t count = piece.size();
  for (size_t i = 0; i < count; ++i) {
    // These are copies, since push_back may move the storage.
    const Quads::Corner here = piece[i], next = piece[i + 1 < count ? i + 1 : 0];
    const float from = inside(here), to = inside(next);
    if (from >= 0) piece.push_back(here);
    // An edge that crosses the line gets a corner where the distance is 0: from 3 to -1 gives a
    // share of 3/4.
    if ((from < 0) != (to < 0)) piece.push_back(Between(here, next, from / (from - to)));
  }
  // The old corners go last, as they were read until now; a piece wholly outside ends empty.
  piece.erase(piece.begin(), piece.begin() + static_cast<long>(count));
}

void CutOutside(Piece& piece, const engine::Area& area) {
  Cut(piece, area.min, {1, 0});
  Cut(piece, area.min, {0, 1});
  Cut(piece, area.max, {-1, 0});
  Cut(piece, area.max, {0, -1});
}

}  // namespace display
