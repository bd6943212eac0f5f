#pragma once

#include <string_view>
#include <unordered_map>

#include "engine/math.h"
#include "engine/motion/animator.h"

namespace display {

// The limbs of a figure that motions turn. A limb of a mesh belongs to the joint of the same name.
enum class Joint { Body, Head, ArmL, ArmR, LegL, LegR, ShinL, ShinR, Count };
inline constexpr std::string_view kJointNames[] = {"body",  "head",  "arm_l",  "arm_r",
                                                   "leg_l", "leg_r", "shin_l", "shin_r"};

struct Motion;

struct Pose {
  engine::Vec3 turn[static_cast<int>(Joint::Count)] = {};  // degrees
  engine::Vec3 lie{0}, at{0};                              // the whole figure, turned and moved
  engine::Vec3& operator[](Joint joint) { return turn[static_cast<int>(joint)]; }
  const engine::Vec3& operator[](Joint joint) const { return turn[static_cast<int>(joint)]; }
};

// Every animated figure as it stands now: its state says what it does, walking, sitting, dealing cards …
class Poses {
 public:
  const Pose& Find(const engine::Animator& figure);
  void EndFrame();  // forgets figures that nobody asked for in this frame

 private:
  struct Figure {
    Pose pose;
    int64_t frame = -1;
    int play = 0;
    const engine::AnimationClip* clip = nullptr;
    const Motion* motion = nullptr;
    double since = 0;  // Time::Now() when it began the motion
  };
  std::unordered_map<const engine::Animator*, Figure> figures_;
};

}  // namespace display
