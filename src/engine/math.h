#pragma once

#define GLM_FORCE_LEFT_HANDED
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <string_view>

namespace engine {

// Metres, y up, z forward, x right (left-handed).
using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Color&) const = default;

  static Color Parse(std::string_view text);  // "#rgb", "#rrggbb" or "#rrggbbaa"; throws std::invalid_argument
};

inline constexpr Vec3 kRight{1, 0, 0}, kUp{0, 1, 0}, kForward{0, 0, 1};
inline constexpr Quat kNoTurn{1, 0, 0, 0};

// Degrees, turned about z first, then x, then y.
Quat FromEuler(Vec3 degrees);
Vec3 ToEuler(Quat rotation);  // each angle in [0, 360)
// Turns z towards `forward`; a zero vector gives no turn.
Quat LookRotation(Vec3 forward, Vec3 up = kUp);
Vec3 Slerp(Vec3 a, Vec3 b, float t);  // angle and length of two positions
Vec3 MoveTowards(Vec3 from, Vec3 to, float step);
// Critically damped approach; `velocity` is kept by the caller between calls.
float SmoothDamp(float from, float to, float& velocity, float seconds, float delta);
Vec3 SmoothDamp(Vec3 from, Vec3 to, Vec3& velocity, float seconds, float delta);

struct Bounds {
  Vec3 min{0}, max{0};
  Vec3 Center() const { return (min + max) * 0.5f; }
  Vec3 Size() const { return max - min; }
  void Add(const Bounds& other);
};

}  // namespace engine
