#pragma once

#include <vector>

#include "display/quads.h"

namespace display {

// A flat convex piece of a picture.
using Piece = std::vector<Quads::Corner>;

// Leaves of the piece what lies on the side to which `normal` points, from the line through `point`.
void Cut(Piece& piece, engine::Vec2 point, engine::Vec2 normal);
void CutOutside(Piece& piece, const engine::Area& area);  // leaves what lies within

}  // namespace display
