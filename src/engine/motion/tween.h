#pragma once

#include <cstdint>
#include <functional>
#include <glm/vec4.hpp>

#include "engine/math.h"
#include "engine/ref.h"

namespace engine {

class Camera;
class FadeGroup;
class Graphic;
class Object;
struct TweenProperty;

enum class Ease { Linear, InQuad, OutQuad, InOutSine, OutExpo, OutBack };
enum class Loop { Restart, YoYo };  // from the start again, or back the same way

// Names one tween; harmless once that has ended.
struct TweenId {
  uint64_t number = 0;
  explicit operator bool() const { return number != 0; }
};

// A change over time. It starts from the value found when its delay is over, first moves in the frame after the one
// that made it, and ends exactly on its value. It goes on while its target is hidden and ends without a sound, and
// without OnDone, when the target is destroyed.
//   Tween::MoveLocalY(panel, 0, 0.5f).Ease(Ease::OutBack).Delay(0.3f).OnDone([this] { Show(); });
// The returned reference is for these calls only; keep the TweenId.
class Tween {
 public:
  Tween() = default;
  Tween(const Tween&) = delete;

  static Tween& Move(Ref<Object> object, Vec3 to, float seconds);  // in the world
  static Tween& MoveLocal(Ref<Object> object, Vec3 to, float seconds);
  static Tween& MoveLocalX(Ref<Object> object, float to, float seconds);
  static Tween& MoveLocalY(Ref<Object> object, float to, float seconds);
  static Tween& MoveAnchored(Ref<Object> object, Vec2 to, float seconds);
  static Tween& Scale(Ref<Object> object, Vec3 to, float seconds);
  static Tween& Scale(Ref<Object> object, float to, float seconds) { return Scale(object, Vec3(to), seconds); }
  static Tween& ScaleX(Ref<Object> object, float to, float seconds);
  static Tween& Rotate(Ref<Object> object, Vec3 degrees, float seconds);   // local, each axis the shortest way
  static Tween& Turn(Ref<Object> object, Vec3 by_degrees, float seconds);  // by so much, also whole turns
  static Tween& LookAt(Ref<Object> object, Vec3 point, float seconds);
  // Swings about its scale and comes to rest there; `vibrato` swings a second, `elasticity` 0 to 1 of each beyond rest.
  static Tween& PunchScale(Ref<Object> object, Vec3 by, float seconds, int vibrato = 10, float elasticity = 1);
  static Tween& Fade(Ref<Graphic> graphic, float alpha, float seconds);
  static Tween& Fade(Ref<FadeGroup> group, float alpha, float seconds);
  static Tween& Zoom(Ref<Camera> camera, float size, float seconds);
  // Anything else: `set` gets each value. Belongs to `owner`, an object or a component.
  static Tween& Value(Ref<Tracked> owner, double from, double to, float seconds, std::function<void(double)> set);
  static Tween& Value(Ref<Tracked> owner, engine::Color from, engine::Color to, float seconds,
                      std::function<void(engine::Color)> set);

  Tween& Ease(engine::Ease ease);  // OutQuad unless set
  Tween& Delay(float seconds);
  Tween& Loops(int times, Loop loop = Loop::Restart);  // -1: without end
  Tween& Unscaled();                                   // real time instead of scaled time
  Tween& OnDone(std::function<void()> call);
  operator TweenId() const { return {number_}; }

 private:
  friend class Sequence;
  friend class TweenList;
  using Numbers = glm::dvec4;

  static Tween& Start(Ref<Tracked> target, float seconds);
  static Tween& Start(Ref<Tracked> target, const TweenProperty& property, const Numbers& to, float seconds);
  void Begin();
  void Advance(double delta);
  Numbers At(double part) const;
  void Write(const Numbers& value);

  uint64_t number_ = 0;  // 0: ended
  Ref<Tracked> target_;
  const TweenProperty* property_ = nullptr;
  std::function<void(const Numbers&)> set_;  // instead of a property
  std::function<void()> on_done_;
  Numbers from_{0}, to_{0}, span_{0};
  double time_ = 0, seconds_ = 0;  // time is below 0 during the delay
  int64_t made_ = 0;               // the frame
  int loops_ = 1;
  int swings_ = 0;  // of a punch
  float elasticity_ = 0;
  engine::Ease ease_ = engine::Ease::OutQuad;
  Loop loop_ = Loop::Restart;
  bool unscaled_ = false, begun_ = false;
};

// Tweens one after the other, all made in the same frame:
//   Sequence().Append(Tween::Scale(card, 1, 0.25f)).Append(Tween::Fade(card->Get<Image>(), 0, 0.1f));
class Sequence {
 public:
  Sequence& Append(Tween& step);  // after everything before it
  Sequence& Join(Tween& step);    // together with the one appended last

 private:
  double start_ = 0, end_ = 0;
};

void KillTween(TweenId id);  // leaves the value where it is; no OnDone
// All of this very target: an object's moves, scales and turns are not the fades of its components. Returns how many.
int KillTweens(Ref<Tracked> target);

void StepTweens(float delta, float unscaled_delta);  // for the frame loop

}  // namespace engine
