/*
 * Parses colours and does the vector and rotation arithmetic that glm does not offer in this form.
 * The functions keep no state; SmoothDamp hands its velocity back to the caller, who passes it in
 * again next time. FromEuler and ToEuler share one order of turning and have to be changed
 * together. Most of the special cases guard a division or a normalisation against lengths and
 * angles close to zero.
 */
#include "engine/math.h"

#include <charconv>
#include <cmath>
#include <stdexcept>
#include <string>

namespace engine {

Color Color::Parse(std::string_view text) {
  const std::string_view digits = text.starts_with('#') ? text.substr(1) : text;
  uint32_t bits = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), bits, 16);
  // Parsing stops at the first character that is no hex digit, so the end has to be compared as
  // well: "12345g" is refused.
  const bool whole = error == std::errc() && end == digits.data() + digits.size();
  if (!whole || (digits.size() != 3 && digits.size() != 6 && digits.size() != 8)) {
    throw std::invalid_argument("'" + std::string(text) + "' is no colour like #rrggbb");
  }
  if (digits.size() == 3) {
    // One digit is four bits, hence 15 as the divisor: "#ff8" gives 1, 1 and 8/15.
    return {((bits >> 8) & 15) / 15.f, ((bits >> 4) & 15) / 15.f, (bits & 15) / 15.f, 1};
  }
  // Adds an opaque alpha, 336699 becoming 336699ff, so that six and eight digits share the line
  // below.
  if (digits.size() == 6) bits = bits << 8 | 0xff;
  return {(bits >> 24) / 255.f, ((bits >> 16) & 255) / 255.f, ((bits >> 8) & 255) / 255.f, (bits & 255) / 255.f};
}

Quat FromEuler(Vec3 degrees) {
  const Vec3 half = glm::radians(degrees);
  return glm::angleAxis(half.y, kUp) * glm::angleAxis(half.x, kRight) * glm::angleAxis(half.z, kForward);
}

Vec3 ToEuler(Quat q) {
  const float sin_x = 2 * (q.w * q.x - q.y * q.z);
  Vec3 angles;
  if (std::abs(sin_x) > 0.999999f) {  // looking straight up or down: z and y turn about the same axis
    angles = {std::copysign(glm::half_pi<float>(), sin_x), 2 * std::atan2(q.y, q.w), 0};
  } else {
    angles = {std::asin(sin_x), std::atan2(2 * (q.w * q.y + q.x * q.z), 1 - 2 * (q.x * q.x + q.y * q.y)),
              std::atan2(2 * (q.w * q.z + q.x * q.y), 1 - 2 * (q.x * q.x + q.z * q.z))};
  }
  angles = glm::degrees(angles);
  for (int i = 0; i < 3; ++i) {
    // -90 becomes 270, but a rounding error such as -0.00005 becomes 0 rather than almost 360.
    if (angles[i] < -1e-4f) angles[i] += 360;
    if (angles[i] < 0) angles[i] = 0;
  }
  return angles;
}

Quat LookRotation(Vec3 forward, Vec3 up) {
  if (glm::dot(forward, forward) < 1e-12f) return kNoTurn;
  forward = glm::normalize(forward);
  Vec3 right = glm::cross(up, forward);
  // With `up` along `forward` the cross product vanishes and another axis has to stand in. Looking
  // straight up, -z does so and right comes out as +x.
  if (glm::dot(right, right) < 1e-8f) right = glm::cross(std::abs(forward.y) > 0.9f ? -kForward : kUp, forward);
  right = glm::normalize(right);
  return glm::normalize(glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward)));
}

Vec3 Slerp(Vec3 a, Vec3 b, float t) {
  t = glm::clamp(t, 0.f, 1.f);
  const float length_a = glm::length(a), length_b = glm::length(b);
  // A vector of almost no length has no direction to turn from, so the two are blended in a
  // straight line.
  if (length_a < 1e-6f || length_b < 1e-6f) return glm::mix(a, b, t);
  const Vec3 from = a / length_a, to = b / length_b;
  const float angle = std::acos(glm::clamp(glm::dot(from, to), -1.f, 1.f));
  const float length = glm::mix(length_a, length_b, t);
  // For equal or opposite directions the sine below would be a divisor near 0. The tiny offset
  // keeps normalize from a zero vector where opposite directions cancel out halfway.
  if (std::sin(angle) < 1e-4f) return glm::normalize(glm::mix(from, to, t) + Vec3(1e-12f)) * length;
  return (std::sin((1 - t) * angle) * from + std::sin(t * angle) * to) / std::sin(angle) * length;
}

Vec3 MoveTowards(Vec3 from, Vec3 to, float step) {
  const Vec3 way = to - from;
  const float distance = glm::length(way);
  return distance <= step || distance == 0 ? to : from + way / distance * step;
}

// Runs the vector version along x, so that both share one formula.
float SmoothDamp(float from, float to, float& velocity, float seconds, float delta) {
  const Vec3 start(from, 0, 0), end(to, 0, 0);
  Vec3 speed(velocity, 0, 0);
  const float result = SmoothDamp(start, end, speed, seconds, delta).x;
  velocity = speed.x;
  return result;
}

Vec3 SmoothDamp(Vec3 from, Vec3 to, Vec3& velocity, float seconds, float delta) {
  if (delta <= 0) return from;
  const float omega = 2 / std::max(0.0001f, seconds);
  const float x = omega * delta;
  const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);  // close to e^-x
  const Vec3 gap = from - to;
  const Vec3 pull = (velocity + omega * gap) * delta;
  velocity = (velocity - omega * pull) * decay;
  const Vec3 result = to + (gap + pull) * decay;
  // Positive once the result lies past the target: from 0 to 1, a result of 1.1 gives 1 * 0.1. The
  // velocity is cleared so that the next call does not carry on beyond it.
  if (glm::dot(to - from, result - to) > 0) {  // never beyond the target
    velocity = Vec3(0);
    return to;
  }
  return result;
}

// Grows to enclose both boxes. A default Bounds is the point at the origin, which therefore stays
// inside.
void Bounds::Add(const Bounds& other) {
  min = glm::min(min, other.min);
  max = glm::max(max, other.max);
}

}  // namespace engine
