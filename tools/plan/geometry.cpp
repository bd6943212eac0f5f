/*
 * Vector maths, and boxes and spheres that lines can be tested against. A box takes points into
 * its own frame, where containment and entry become comparisons with half its size on each axis;
 * TopAt reuses Enter with a vertical line. Positions on a line run from 0 at a to 1 at b, and a
 * miss is 2, so callers need only compare with 1.
 */
#include "tools/plan/geometry.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace plan {
namespace {

constexpr double kMiss = 2, kNowhere = -1e6;

double Radians(double degrees) { return degrees * std::numbers::pi / 180; }

Vec Tilt(Vec v, double pitch) {
  const double s = std::sin(Radians(pitch)), c = std::cos(Radians(pitch));
  return {v.x, v.y * c - v.z * s, v.y * s + v.z * c};
}

}  // namespace

double Dot(Vec a, Vec b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
double Length(Vec v) { return std::sqrt(Dot(v, v)); }

Vec Turn(Vec v, double yaw) {
  // Returning early keeps unturned vectors free of rounding.
  if (yaw == 0) return v;
  const double s = std::sin(Radians(yaw)), c = std::cos(Radians(yaw));
  return {v.x * c + v.z * s, v.y, v.z * c - v.x * s};
}

// Undoes the yaw first and the pitch second, the reverse of ToWorld.
Vec Box::ToLocal(Vec world) const { return Tilt(Turn(world - center, -yaw), -pitch); }
Vec Box::ToWorld(Vec local) const { return Turn(Tilt(local, pitch), yaw) + center; }

bool Box::Contains(Vec world) const {
  const Vec p = ToLocal(world);
  return std::abs(p.x) * 2 <= size.x && std::abs(p.y) * 2 <= size.y && std::abs(p.z) * 2 <= size.z;
}

// Narrows the stretch from in to out by the two faces on each axis. With a box of size 2 at the
// origin and a line from x = -4 to 4, the faces are crossed at 0.375 and 0.625, so the result is
// 0.375.
double Box::Enter(Vec a, Vec b) const {
  const Vec from = ToLocal(a), way = ToLocal(b) - from;
  double in = 0, out = 1;
  for (auto [start, step, half] : {std::array{from.x, way.x, size.x / 2}, std::array{from.y, way.y, size.y / 2},
                                   std::array{from.z, way.z, size.z / 2}}) {
    // A line parallel to these faces can't cross them: it misses when it runs outside and is not
    // limited by this axis otherwise.
    if (std::abs(step) < 1e-12) {
      if (std::abs(start) > half) return kMiss;
      continue;
    }
    const double first = (-half - start) / step, second = (half - start) / step;
    in = std::max(in, std::min(first, second));
    out = std::min(out, std::max(first, second));
  }
  // If in is still 0, the line started inside or on the box.
  return in > out || in == 0 ? kMiss : in;
}

double Box::TopAt(double x, double z) const {
  const Vec high{x, 1000, z}, low{x, -1000, z};
  const double t = Enter(high, low);
  // A top at height 4 is entered at t = 0.498, and 1000 - 2000 * 0.498 = 4. Tops must lie below
  // 1000 to be found.
  return t > 1 ? kNowhere : 1000 - 2000 * t;
}

double EnterSphere(Vec center, double radius, Vec a, Vec b) {
  const Vec way = b - a, from = a - center;
  const double outside = Dot(from, from) - radius * radius;
  if (outside <= 0) return kMiss;
  const double length = Dot(way, way), half = Dot(from, way), root = half * half - length * outside;
  // With half at 0 or above the line leads away from the center or has no length, so the division
  // below never meets a zero length.
  if (root < 0 || half >= 0) return kMiss;
  const double t = (-half - std::sqrt(root)) / length;
  return t > 1 ? kMiss : t;
}

}  // namespace plan
