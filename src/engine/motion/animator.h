#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/listed.h"
#include "engine/motion/animation.h"

namespace engine {

// Plays one state of a controller at a time. Without a controller every name and every number of "play" is a state of
// one second that repeats. Switched off it stands still; once its object was hidden it begins anew.
class Animator final : public Listed<Animator> {
 public:
  void Fields(engine::Fields& f) override;
  void OnEnable() override;
  void OnDisable() override;

  const Asset<AnimationController>& Controller() const { return controller_; }
  void SetController(Asset<AnimationController> controller);

  // A new value starts the state that asks for it, if there is one.
  void SetInteger(std::string_view parameter, int value);
  int Integer(std::string_view parameter) const;  // 0 while unset
  bool Bool(std::string_view parameter) const { return Integer(parameter) != 0; }

  void Play(std::string_view state, float normalized = 0);
  const std::string& StateName() const { return Now().name; }
  bool StateIs(std::string_view name) const { return StateName() == name; }
  float NormalizedTime() const;  // rounds played: goes on past 1 when the clip repeats, ends at 1 otherwise

  // For the display.
  const AnimationClip& Clip() const { return *Now().clip; }
  float Seconds() const { return static_cast<float>(time_); }  // since the state began

  void SetUnscaled(bool unscaled) { unscaled_ = unscaled; }

 private:
  friend void StepAnimators(float delta);
  using State = AnimationController::State;
  struct Parameter {
    std::string name;
    int value;
  };

  const State& Now() const { return state_ ? *state_ : Start(); }
  const State& Start() const;
  const State* Find(std::string_view name) const;
  const State* CausedBy(std::string_view parameter, int value) const;
  void Changed(std::string_view parameter, int value);
  void Begin(const State& state, double seconds);
  bool Over() const;  // nothing will change by itself
  void Advance(double delta);
  void Show();

  Asset<AnimationController> controller_;
  bool unscaled_ = false;
  std::vector<Parameter> parameters_;
  const State* state_ = nullptr;  // null until it is first active
  double time_ = 0;
  std::vector<Ref<Object>> parts_;  // those that the state's tracks move
  const AnimationClip::Picture* picture_ = nullptr;
};

// Once a frame, with scaled seconds: time, the places that clips set, then clip events.
void StepAnimators(float delta);

}  // namespace engine
