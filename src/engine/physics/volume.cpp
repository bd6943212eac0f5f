/*
 * Works out how turned boxes, balls and capsules touch: where a point enters one, how far two are
 * apart, and how far one can move before it meets another. Enter and Between look at the kinds and
 * hand over to the helper for that shape or pair. Sweep rests on Between and asks it again after
 * every step. Ways are measured in shares, 0 at the start and 1 at the end, and nothing is kept
 * between calls.
 */
#include "engine/physics/volume.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

constexpr float kTiny = 1e-4f;

// Cuts the way with the three pairs of faces in the box's own axes: the point is inside between
// the last entry and the first exit. With half 1, start -3 and step 4 on one axis, it enters at
// (-1 + 3) / 4 = 0.5 and leaves at 1.
std::optional<Stop> EnterBox(const Volume& box, Vec3 from, Vec3 way) {
  const Vec3 start = box.ToBox(from - box.center), step = box.ToBox(way);
  float in = -1, out = 1;
  int face = -1;
  for (int i = 0; i < 3; ++i) {
    // Along this axis the point hardly moves, so dividing by the step is no use: it is between the
    // two faces all the way or never.
    if (std::abs(step[i]) < 1e-12f) {
      if (std::abs(start[i]) > box.half[i]) return {};
      continue;
    }
    const float side = std::copysign(box.half[i], step[i]);
    const float enter = (-side - start[i]) / step[i];
    if (enter > in) {
      in = enter;
      face = i;
    }
    out = std::min(out, (side - start[i]) / step[i]);
  }
  // An entry at or before 0 means that the point starts in the box or on its face, or has it
  // behind. As `out` begins at 1, an entry past the end of the way fails here too.
  if (face < 0 || in <= 0 || in > out) return {};
  return Stop{in, box.axes[face] * (step[face] > 0 ? -1.f : 1.f)};
}

// Solves for the share at which the distance to the centre equals the radius, and takes the
// smaller root, the near side. Radius 1, start -3 and way 4 give outside 8, closing 12, square 16,
// rest 16, so the share is (12 - 4) / 16 = 0.5.
std::optional<Stop> EnterBall(Vec3 center, float radius, Vec3 from, Vec3 way) {
  const Vec3 start = from - center;
  const float outside = glm::dot(start, start) - radius * radius;
  const float closing = -glm::dot(start, way), square = glm::dot(way, way);
  // A positive `closing` also means that the way has a length, so the division by `square` below
  // holds.
  if (outside <= 0 || closing <= 0) return {};
  const float rest = closing * closing - square * outside;
  if (rest < 0) return {};
  const float share = (closing - std::sqrt(rest)) / square;
  if (share > 1) return {};
  return Stop{share, (start + way * share) / radius};
}

// The round side between the two ends.
std::optional<Stop> EnterSide(const Volume& capsule, Vec3 from, Vec3 way) {
  const float half = glm::length(capsule.line);
  const Vec3 axis = capsule.line / half;
  const Vec3 start = from - capsule.center;
  // Without their part along the axis, start and way see the endless cylinder as a ball. The share
  // found is then tried on the full way, to see whether it meets the axis between the two ends.
  // Needs a line with a length.
  const auto stop =
      EnterBall(Vec3(0), capsule.radius, start - axis * glm::dot(start, axis), way - axis * glm::dot(way, axis));
  if (!stop || std::abs(glm::dot(start + way * stop->share, axis)) > half) return {};
  return stop;
}

std::optional<Stop> EnterRound(const Volume& round, Vec3 from, Vec3 way) {
  if (round.line == Vec3(0)) return EnterBall(round.center, round.radius, from, way);
  // Each part knows only its own inside. A start in the middle of the capsule would otherwise meet
  // an end ball from within.
  if (round.Contains(from)) return {};
  std::optional<Stop> first;
  for (const auto& stop : {EnterSide(round, from, way), EnterBall(round.center + round.line, round.radius, from, way),
                           EnterBall(round.center - round.line, round.radius, from, way)})
    if (stop && (!first || stop->share < first->share)) first = stop;
  return first;
}

// The point of a line that is nearest to the box around the origin, as a share of the line. The distance falls, then
// rises; its slope is made of straight pieces, so a few steps find where it is zero.
float NearestShare(Vec3 start, Vec3 line, Vec3 half) {
  // Half the slope of the squared distance; `change` is how fast that slope itself rises on the
  // present straight piece.
  const auto slope = [&](float share, float& change) {
    const Vec3 point = start + line * share;
    float sum = 0;
    change = 0;
    for (int i = 0; i < 3; ++i) {
      const float beyond = point[i] - std::clamp(point[i], -half[i], half[i]);
      if (beyond == 0) continue;
      sum += line[i] * beyond;
      change += line[i] * line[i];
    }
    return sum;
  };
  float change, low = 0, high = 1;
  if (slope(0, change) >= 0) return 0;
  if (slope(1, change) <= 0) return 1;
  float share = 0.5f;
  for (int i = 0; i < 12; ++i) {
    const float now = slope(share, change);
    if (std::abs(now) < 1e-7f) break;
    (now < 0 ? low : high) = share;
    // The zero lies between `low` and `high`. A step along the present piece is exact if the zero
    // is on that piece; one that leaves the bracket is replaced by the middle.
    const float next = change > 0 ? share - now / change : low;
    share = next > low && next < high ? next : (low + high) / 2;
  }
  return share;
}

Gap RoundToBox(const Volume& round, const Volume& box) {
  const Vec3 start = box.ToBox(round.center - round.line - box.center), line = box.ToBox(round.line * 2.f);
  const Vec3 point = start + line * (round.line == Vec3(0) ? 0 : NearestShare(start, line, box.half));
  const Vec3 apart = point - glm::clamp(point, -box.half, box.half);
  const float distance = glm::length(apart);
  if (distance > kTiny) return {distance - round.radius, box.FromBox(apart / distance)};

  const Vec3 end = start + line;
  Gap out{-1e30f, kUp};
  for (int i = 0; i < 3; ++i) {  // the line itself is in the box: out through the nearest face
    // Both are below 0 by how far the whole line must move to clear that face, so the largest is
    // the shortest way out. A ball at 0.8 in a box of half 1 has up -0.2 and down -1.8; radius 0.5
    // then makes it -0.7.
    const float up = std::min(start[i], end[i]) - box.half[i], down = -std::max(start[i], end[i]) - box.half[i];
    if (up > out.distance) out = {up, box.axes[i]};
    if (down > out.distance) out = {down, -box.axes[i]};
  }
  out.distance -= round.radius;
  return out;
}

Gap RoundToRound(const Volume& a, const Volume& b) {
  const Vec3 apart = a.center - b.center;
  const float aa = glm::dot(a.line, a.line), bb = glm::dot(b.line, b.line), ab = glm::dot(a.line, b.line);
  const float a_apart = glm::dot(a.line, apart), b_apart = glm::dot(b.line, apart);
  const float parallel = aa * bb - ab * ab;
  // Places on both lines run from -1 to 1 because `line` leads from the centre to one end.
  // Parallel lines have no single nearest pair, so the search starts from the middle of `a`.
  float on_a = parallel > 1e-9f ? std::clamp((ab * b_apart - bb * a_apart) / parallel, -1.f, 1.f) : 0;
  const float on_b = bb > 0 ? std::clamp((ab * on_a + b_apart) / bb, -1.f, 1.f) : 0;
  // `on_b` may have been cut off at an end, so the place on `a` is fitted to it once more.
  if (aa > 0) on_a = std::clamp((ab * on_b - a_apart) / aa, -1.f, 1.f);
  const Vec3 nearest = apart + a.line * on_a - b.line * on_b;
  const float distance = glm::length(nearest);
  return {distance - a.radius - b.radius, distance > kTiny ? nearest / distance : kUp};
}

// Two boxes are apart when they are so along one of these fifteen directions.
Gap BoxToBox(const Volume& a, const Volume& b) {
  const Vec3 apart = a.center - b.center;
  Gap widest{-1e30f, kUp};
  const auto along = [&](Vec3 direction, float advantage) {
    float reach = 0;
    for (int i = 0; i < 3; ++i)
      reach +=
          a.half[i] * std::abs(glm::dot(a.axes[i], direction)) + b.half[i] * std::abs(glm::dot(b.axes[i], direction));
    const float way = glm::dot(apart, direction), distance = std::abs(way) - reach;
    // The widest gap wins, or the shallowest overlap when all are below 0. Later directions must
    // win by a margin, so that rounding does not make the normal jump between equally good ones.
    if (distance > widest.distance + advantage) widest = {distance, way < 0 ? -direction : direction};
  };
  for (const Vec3& axis : a.axes) along(axis, 0);
  for (const Vec3& axis : b.axes) along(axis, kTiny);
  for (const Vec3& one : a.axes)
    for (const Vec3& other : b.axes) {
      const Vec3 cross = glm::cross(one, other);
      const float length = glm::length(cross);
      // Nearly parallel edges add no new direction, and scaling their tiny cross product up would
      // only magnify rounding.
      if (length > 1e-3f) along(cross / length, kTiny);
    }
  return widest;
}

}  // namespace

Volume Volume::Box(Vec3 center, Quat rotation, Vec3 size) {
  Volume box{Kind::Box, center};
  if (rotation != kNoTurn) {
    const glm::mat3 axes = glm::mat3_cast(rotation);
    for (int i = 0; i < 3; ++i) box.axes[i] = axes[i];
  }
  box.half = glm::abs(size) * 0.5f;
  return box;
}

Volume Volume::Ball(Vec3 center, float radius) {
  Volume ball{Kind::Round, center};
  ball.radius = std::abs(radius);
  return ball;
}

Volume Volume::Capsule(Vec3 center, float radius, float height) {
  Volume capsule = Ball(center, radius);
  // The height includes both round ends: height 2 and radius 0.5 leave a line of 0.5 to each side.
  // A height below twice the radius gives a ball.
  capsule.line.y = std::max(0.f, std::abs(height) * 0.5f - capsule.radius);
  return capsule;
}

Bounds Volume::Around() const {
  Vec3 reach = glm::abs(line) + radius;
  if (kind == Kind::Box) reach = glm::abs(axes[0]) * half.x + glm::abs(axes[1]) * half.y + glm::abs(axes[2]) * half.z;
  return {center - reach, center + reach};
}

bool Volume::Contains(Vec3 point) const {
  switch (kind) {
    case Kind::None:
      return false;
    case Kind::Box:
      return glm::all(glm::lessThanEqual(glm::abs(ToBox(point - center)), half));
    case Kind::Round: {
      const float length = glm::dot(line, line);
      const float along = length > 0 ? std::clamp(glm::dot(point - center, line) / length, -1.f, 1.f) : 0;
      const Vec3 apart = point - center - line * along;
      return glm::dot(apart, apart) <= radius * radius;
    }
  }
  return false;
}

std::optional<Stop> Enter(const Volume& volume, Vec3 from, Vec3 way) {
  switch (volume.kind) {
    case Volume::Kind::None:
      return {};
    case Volume::Kind::Box:
      return EnterBox(volume, from, way);
    case Volume::Kind::Round:
      return EnterRound(volume, from, way);
  }
  return {};
}

Gap Between(const Volume& a, const Volume& b) {
  if (a.kind == Volume::Kind::None || b.kind == Volume::Kind::None) return {1e30f, kUp};
  const bool a_round = a.kind == Volume::Kind::Round, b_round = b.kind == Volume::Kind::Round;
  if (a_round) return b_round ? RoundToRound(a, b) : RoundToBox(a, b);
  if (!b_round) return BoxToBox(a, b);
  const Gap gap = RoundToBox(b, a);
  // RoundToBox leads from the box to the round volume, here from `a` to `b`, so the normal is
  // turned round.
  return {gap.distance, -gap.normal};
}

// The room between two volumes without hollows never falls faster than at present, so each step may go as far as the
// present speed allows and never too far.
std::optional<Stop> Sweep(Volume moving, Vec3 way, const Volume& still, float distance) {
  const Vec3 start = moving.center;
  const float slowest = 1e-5f * glm::length(way);
  float share = 0;
  Gap gap{};
  for (int i = 0; i < 16; ++i) {
    gap = Between(moving, still);
    const float closing = -glm::dot(gap.normal, way);
    // Tested before the distance, so that a volume that already touches or overlaps may still
    // slide along or move out.
    if (closing <= slowest) return {};
    if (gap.distance <= distance + kTiny) return Stop{share, gap.normal};
    // With 2 of room, no distance to keep and a closing of 4 over the whole way, the first step
    // goes to share 0.5.
    share += (gap.distance - distance) / closing;
    if (share > 1) return {};
    moving.center = start + way * share;
  }
  return Stop{share, gap.normal};
}

}  // namespace engine
