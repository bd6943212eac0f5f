/*
 * Changes values of a target over time. The factories put a Tween into the one TweenList, with its
 * end value and either a TweenProperty that reads and writes the target or a function to call;
 * chained setters add easing, delay, loops and a callback. At each step Advance waits out the
 * delay, calls Begin to fix the start, lets At work out the value and Write pass it on. A tween is
 * alive while number_ is not 0. Ending it just clears that number, and Step erases it later, so
 * references stay good while callbacks run.
 */
#include "engine/motion/tween.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <memory>
#include <vector>

#include "engine/clock.h"
#include "engine/drawing/rendering.h"
#include "engine/log.h"
#include "engine/object.h"
#include "engine/ui/fade_group.h"
#include "engine/ui/graphic.h"

namespace engine {

using Numbers = glm::dvec4;

// One thing that can change. `aim` tells the end once the start is known.
struct TweenProperty {
  // Values travel as four doubles whatever their type; a single number uses x alone. Without `aim`
  // the end given to the factory is used as it is.
  Numbers (*read)(Tracked& target) = nullptr;
  void (*write)(Tracked& target, const Numbers& value) = nullptr;
  Numbers (*aim)(Tracked& target, const Numbers& from, const Numbers& to) = nullptr;
};

namespace {

constexpr double kHair = 1e-5;  // sixty frames of 1/60 s make a second

Numbers From(Vec3 v) { return {v, 0}; }
Numbers From(Color c) { return {c.r, c.g, c.b, c.a}; }
Color ToColor(const Numbers& v) { return {float(v.x), float(v.y), float(v.z), float(v.w)}; }

// An unchecked cast: a property may be started only on the type that its functions name. The typed
// factories below see to that.
template <class T>
T& As(Tracked& target) {
  return static_cast<T&>(target);
}

// A vector of the object, or one axis of it.
template <auto Get, auto Set>
constexpr TweenProperty kVector{[](Tracked& t) { return From((As<Object>(t).*Get)()); },
                                [](Tracked& t, const Numbers& v) { (As<Object>(t).*Set)(Vec3(v)); }};
template <auto Get, auto Set, int axis>
constexpr TweenProperty kAxis{[](Tracked& t) { return Numbers((As<Object>(t).*Get)()[axis]); },
                              [](Tracked& t, const Numbers& v) {
                                // Reads the whole vector afresh at each write, so that tweens of
                                // other axes can run at the same time.
                                Vec3 whole = (As<Object>(t).*Get)();
                                whole[axis] = static_cast<float>(v.x);
                                (As<Object>(t).*Set)(whole);
                              }};
constexpr auto& kPlace = kVector<&Object::Position, &Object::SetPosition>;
constexpr auto& kLocalPlace = kVector<&Object::LocalPosition, &Object::SetLocalPosition>;
constexpr auto& kScale = kVector<&Object::LocalScale, &Object::SetLocalScale>;
constexpr auto& kEuler = kVector<&Object::LocalEuler, &Object::SetLocalEuler>;
template <int axis>
constexpr auto& kLocalAxis = kAxis<&Object::LocalPosition, &Object::SetLocalPosition, axis>;
template <int axis>
constexpr auto& kScaleAxis = kAxis<&Object::LocalScale, &Object::SetLocalScale, axis>;

constexpr TweenProperty kRotate{kEuler.read, kEuler.write, [](Tracked&, const Numbers& from, const Numbers& to) {
                                  // The way from 0 up to 360, for each axis. More than 180 is
                                  // shorter the other way round: from 10 to 350 gives 340, which
                                  // becomes -20 and ends at -10, while from 350 to 10 ends at 370.
                                  const Numbers way = glm::mod(to - from, 360.);
                                  return from + way - 360. * Numbers(glm::greaterThan(way, Numbers(180)));
                                }};
// Here the given value is an amount and not an end, so 720 turns twice around.
constexpr TweenProperty kTurn{kEuler.read, kEuler.write,
                              [](Tracked&, const Numbers& from, const Numbers& by) { return from + by; }};
// A punch ends where it began. The amount it swings by is in span_.
constexpr TweenProperty kPunch{kScale.read, kScale.write,
                               [](Tracked&, const Numbers& from, const Numbers&) { return from; }};

Numbers From(Quat q) { return {q.x, q.y, q.z, q.w}; }
// Blends the four numbers of the rotation in a straight line, which shortens them on the way, so
// they are normalised when written.
constexpr TweenProperty kLookAt{
    [](Tracked& t) { return From(As<Object>(t).Rotation()); },
    [](Tracked& t, const Numbers& v) { As<Object>(t).SetRotation(glm::normalize(Quat(v.w, v.x, v.y, v.z))); },
    [](Tracked& t, const Numbers& from, const Numbers& point) {
      const Vec3 way = Vec3(point) - As<Object>(t).Position();
      // The object stands at the point itself. There is no direction to look in, so it keeps its
      // rotation.
      if (glm::length(way) < 1e-6f) return from;
      const Numbers to = From(LookRotation(way));
      // A quaternion and its negative are the same rotation. The one on the same side as the start
      // gives the shorter turn.
      return glm::dot(from, to) < 0 ? -to : to;
    }};

// The object must have a Rect.
constexpr TweenProperty kAnchored{
    [](Tracked& t) { return Numbers(As<Object>(t).Get<Rect>()->AnchoredPosition(), 0, 0); },
    [](Tracked& t, const Numbers& v) { As<Object>(t).Get<Rect>()->SetAnchoredPosition(Vec2(v)); }};

constexpr TweenProperty kAlpha{[](Tracked& t) { return Numbers(As<Graphic>(t).Color().a); },
                               [](Tracked& t, const Numbers& v) { As<Graphic>(t).SetAlpha(static_cast<float>(v.x)); }};
constexpr TweenProperty kGroupAlpha{
    [](Tracked& t) { return Numbers(As<FadeGroup>(t).Alpha()); },
    [](Tracked& t, const Numbers& v) { As<FadeGroup>(t).SetAlpha(static_cast<float>(v.x)); }};

constexpr TweenProperty kZoom{[](Tracked& t) { return Numbers(As<Camera>(t).Size()); },
                              [](Tracked& t, const Numbers& v) { As<Camera>(t).SetSize(static_cast<float>(v.x)); }};

// Maps the part of time to the part of the way. At calls this strictly between 0 and 1, so a curve
// need not meet its end exactly: OutExpo comes to about 0.999 and At then supplies the end itself.
// OutBack at 0.5 is already at about 1.09.
double Eased(Ease ease, double t) {
  const double left = 1 - t;
  constexpr double kOver = 1.70158;  // OutBack goes a tenth beyond its end
  switch (ease) {
    case Ease::Linear:
      return t;
    case Ease::InQuad:
      return t * t;
    case Ease::OutQuad:
      return 1 - left * left;
    case Ease::InOutSine:
      return 0.5 - 0.5 * std::cos(M_PI * t);
    case Ease::OutExpo:
      return 1 - std::exp2(-10 * t);
    case Ease::OutBack:
      return 1 + left * left * (kOver - (kOver + 1) * left);
  }
  return t;
}

}  // namespace

// The living tweens in the order of their making.
class TweenList {
 public:
  static TweenList& Instance() {
    static auto& list = *new TweenList;  // usable until the very end of the process
    return list;
  }

  Tween& Add() {
    // Each tween has its own allocation, so the reference handed out stays valid when the vector
    // grows.
    Tween& tween = *tweens_.emplace_back(std::make_unique<Tween>());
    // Counts up from 1 and gives no number twice, so an old id cannot hit a later tween.
    tween.number_ = ++numbers_;
    tween.made_ = Time::Frame();
    return tween;
  }

  // Callbacks may add and end tweens meanwhile.
  void Step(float delta, float unscaled_delta) {
    // The count is taken beforehand, so tweens added by callbacks wait for the next step. An index
    // is used because adding may move the vector's storage.
    for (size_t i = 0, count = tweens_.size(); i < count; ++i) {
      Tween& tween = *tweens_[i];
      const float step = tween.unscaled_ ? unscaled_delta : delta;
      // Skips what has ended, what has no time to pass, and what was made in this frame, so that a
      // tween starts with the frame after its making.
      if (!tween.number_ || step <= 0 || tween.made_ >= Time::Frame()) continue;
      // A tween whose target is gone ends without a word; one that throws is logged by Guard and
      // then ends too, rather than failing again at each step.
      const bool whole = tween.target_ && Guard([&] { return Where(tween); }, [&] { tween.Advance(step); });
      if (!whole) tween.number_ = 0;
    }
    // The one place where tweens are destroyed, after the callbacks of this step have run.
    std::erase_if(tweens_, [](const auto& tween) { return !tween->number_; });
  }

  // Marks the living tweens that pass the test as ended and tells how many. OnDone is not called
  // for them.
  template <class Test>
  int End(Test test) {
    int ended = 0;
    for (const auto& tween : tweens_) {
      if (!tween->number_ || !test(*tween)) continue;
      tween->number_ = 0;
      ++ended;
    }
    return ended;
  }

  // Of an object that is punched anew, the scale at which the running punch will rest.
  const Numbers* Rest(const Tween& punch) const {
    // The scale in the middle of a punch is no place to rest. If a second punch read it as its
    // start, the object would stay too large or too small, so the start of the running one is
    // taken.
    for (const auto& other : tweens_)
      if (other.get() != &punch && other->number_ && other->swings_ && other->begun_ && other->target_ == punch.target_)
        return &other->from_;
    return nullptr;
  }

  static int KillOf(Ref<Tracked> target) {
    return Instance().End([&](const Tween& tween) { return tween.target_ == target; });
  }

 private:
  // Asked after a failure, when the callback may have destroyed the target. Both casts then give
  // null and the plain name remains.
  static std::string Where(const Tween& tween) {
    Tracked* target = tween.target_.Get();
    if (auto* object = dynamic_cast<Object*>(target)) return object->Path() + " tween";
    if (auto* component = dynamic_cast<Component*>(target)) return component->Where("tween");
    return "tween";
  }

  std::vector<std::unique_ptr<Tween>> tweens_;
  uint64_t numbers_ = 0;
};

Tween& Tween::Start(Ref<Tracked> target, float seconds) {
  Tween& tween = TweenList::Instance().Add();
  tween.target_ = target;
  tween.seconds_ = seconds;
  return tween;
}

Tween& Tween::Start(Ref<Tracked> target, const TweenProperty& property, const Numbers& to, float seconds) {
  Tween& tween = Start(target, seconds);
  // Just the address is kept, so a property must live as long as the process, as the constants
  // above do.
  tween.property_ = &property;
  tween.to_ = to;
  return tween;
}

// Runs when the delay is over, so the start is what the target shows then and not what it showed
// when the tween was made.
void Tween::Begin() {
  begun_ = true;
  // The Value tweens have no property; their start, end and span were set when they were made.
  if (!property_) return;
  const Numbers* rest = swings_ ? TweenList::Instance().Rest(*this) : nullptr;
  from_ = rest ? *rest : property_->read(*target_);
  // Has to come after from_ is known and before span_ is taken from both.
  if (property_->aim) to_ = property_->aim(*target_, from_, to_);
  // For a punch span_ already holds the strength of the swing.
  if (!swings_) span_ = to_ - from_;
}

void Tween::Advance(double delta) {
  time_ += delta;
  // time_ runs from minus the delay up to 0 before anything is written.
  if (time_ < -kHair) return;
  if (!begun_) Begin();
  // A negative loops_ repeats without end, unless a pass takes no time. With seconds_ at 0 a tween
  // is done at once, so the division below is reached only with a length above 0.
  const bool done = loops_ < 0 ? seconds_ <= 0 : time_ + kHair >= seconds_ * loops_;
  // `passes` counts the passes played, with the part of the current one behind the point. With 0.5
  // seconds, YoYo and time 0.6 it is 1.2: pass 1 runs backwards, and the part is 1 - 0.2 = 0.8.
  // When done it is a whole number and `pass` the last one, so the end is written exactly; two
  // YoYo passes end at the start value.
  const double passes = done ? std::max(loops_, 1) : std::max(time_, 0.) / seconds_;
  const double pass = done ? passes - 1 : std::floor(passes);
  const bool back = loop_ == Loop::YoYo && std::fmod(pass, 2) == 1;
  Write(At(back ? 1 - (passes - pass) : passes - pass));
  // The function called by Write may have ended this very tween; its OnDone is then left out.
  if (!done || !number_) return;
  // Cleared before the callback, so that the tween already counts as ended there and KillTweens
  // does not include it.
  number_ = 0;
  if (on_done_ && target_) on_done_();
}

// The two ends are returned as they are, free of rounding and of what the easing curve gives
// there.
Numbers Tween::At(double part) const {
  if (part <= 0) return from_;
  if (part >= 1) return to_;
  if (!swings_) return from_ + span_ * Eased(ease_, part);
  // A sine of swings_ half waves that fades out evenly. With 4 of them, part 0.125 gives 1 * 0.875
  // of the span and part 0.375 gives -0.625, which elasticity_ then scales; at 0 the value does
  // not swing to the other side.
  const double swing = std::sin(M_PI * swings_ * part) * (1 - part);
  return from_ + span_ * (swing < 0 ? swing * elasticity_ : swing);
}

void Tween::Write(const Numbers& value) {
  if (property_) property_->write(*target_, value);
  if (set_) set_(value);
}

Tween& Tween::Move(Ref<Object> object, Vec3 to, float seconds) { return Start(object, kPlace, From(to), seconds); }
Tween& Tween::MoveLocal(Ref<Object> object, Vec3 to, float seconds) {
  return Start(object, kLocalPlace, From(to), seconds);
}
Tween& Tween::MoveLocalX(Ref<Object> object, float to, float seconds) {
  return Start(object, kLocalAxis<0>, Numbers(to), seconds);
}
Tween& Tween::MoveLocalY(Ref<Object> object, float to, float seconds) {
  return Start(object, kLocalAxis<1>, Numbers(to), seconds);
}
Tween& Tween::MoveAnchored(Ref<Object> object, Vec2 to, float seconds) {
  return Start(object, kAnchored, Numbers(to, 0, 0), seconds);
}
Tween& Tween::Scale(Ref<Object> object, Vec3 to, float seconds) { return Start(object, kScale, From(to), seconds); }
Tween& Tween::ScaleX(Ref<Object> object, float to, float seconds) {
  return Start(object, kScaleAxis<0>, Numbers(to), seconds);
}
Tween& Tween::Rotate(Ref<Object> object, Vec3 degrees, float seconds) {
  return Start(object, kRotate, From(degrees), seconds);
}
Tween& Tween::Turn(Ref<Object> object, Vec3 by_degrees, float seconds) {
  return Start(object, kTurn, From(by_degrees), seconds);
}
Tween& Tween::LookAt(Ref<Object> object, Vec3 point, float seconds) {
  return Start(object, kLookAt, From(point), seconds);
}

Tween& Tween::PunchScale(Ref<Object> object, Vec3 by, float seconds, int vibrato, float elasticity) {
  // The 0 is a placeholder, since kPunch makes the start the end as well.
  Tween& tween = Start(object, kPunch, Numbers(0), seconds);
  tween.span_ = From(by);
  // Vibrato is half waves per second: 10 over 0.3 seconds gives 3. At least 1 is needed, because 0
  // marks a tween that is no punch.
  tween.swings_ = std::max(1, static_cast<int>(std::round(static_cast<float>(vibrato) * seconds)));
  tween.elasticity_ = elasticity;
  return tween;
}

Tween& Tween::Fade(Ref<Graphic> graphic, float alpha, float seconds) {
  return Start(graphic, kAlpha, Numbers(alpha), seconds);
}
Tween& Tween::Fade(Ref<FadeGroup> group, float alpha, float seconds) {
  return Start(group, kGroupAlpha, Numbers(alpha), seconds);
}
Tween& Tween::Zoom(Ref<Camera> camera, float size, float seconds) {
  return Start(camera, kZoom, Numbers(size), seconds);
}

// Has no property to read, so the start is given here as well. The owner is not changed by the
// tween itself, but the tween ends when the owner is gone.
Tween& Tween::Value(Ref<Tracked> owner, double from, double to, float seconds, std::function<void(double)> set) {
  Tween& tween = Start(owner, seconds);
  tween.from_ = Numbers(from);
  tween.to_ = Numbers(to);
  tween.span_ = tween.to_ - tween.from_;
  tween.set_ = [set = std::move(set)](const Numbers& value) { set(value.x); };
  return tween;
}

Tween& Tween::Value(Ref<Tracked> owner, engine::Color from, engine::Color to, float seconds,
                    std::function<void(engine::Color)> set) {
  Tween& tween = Start(owner, seconds);
  tween.from_ = From(from);
  tween.to_ = From(to);
  tween.span_ = tween.to_ - tween.from_;
  tween.set_ = [set = std::move(set)](const Numbers& value) { set(ToColor(value)); };
  return tween;
}

Tween& Tween::Ease(engine::Ease ease) {
  ease_ = ease;
  return *this;
}

// Sets the time anew, so it has to be called before the tween joins a Sequence, which moves the
// same time further back. The delay passes once, ahead of the first loop.
Tween& Tween::Delay(float seconds) {
  time_ = -seconds;
  return *this;
}

Tween& Tween::Loops(int times, Loop loop) {
  loops_ = times;
  loop_ = loop;
  return *this;
}

Tween& Tween::Unscaled() {
  unscaled_ = true;
  return *this;
}

Tween& Tween::OnDone(std::function<void()> call) {
  on_done_ = std::move(call);
  return *this;
}

// Starts the step where the longest one so far ends; a Join after it starts at that same moment.
// The steps are not tied together: each just waits longer, and ending one leaves the others
// running.
Sequence& Sequence::Append(Tween& step) {
  start_ = end_;
  return Join(step);
}

Sequence& Sequence::Join(Tween& step) {
  // Reads delay, length and loops as they are now, so these must be set before. With start_ at 1,
  // a delay of 0.2 and a length of 0.5, the end is 1.7 and the step waits 1.2 seconds in all.
  end_ = std::max(end_, start_ - step.time_ + step.seconds_ * step.loops_);
  step.time_ -= start_;
  return *this;
}

void KillTween(TweenId id) {
  // Compares numbers, so the id of a tween that has ended finds nothing.
  if (id) TweenList::Instance().End([&](const Tween& tween) { return TweenId(tween).number == id.number; });
}

// Tells how many were still running. The target keeps the values it has at this moment.
int KillTweens(Ref<Tracked> target) { return TweenList::KillOf(target); }

void StepTweens(float delta, float unscaled_delta) { TweenList::Instance().Step(delta, unscaled_delta); }

}  // namespace engine
