/*
 * Plays the states of animation controllers on objects. A changed parameter or a call of Play
 * picks a state, Begin makes it current and looks up the parts it moves, Advance moves the time on
 * and Show writes the pose and the picture to the object. StepAnimators does this for the live
 * animators and calls the clip events afterwards, from a queue shared by them, so that handlers do
 * not run while the list of animators is being walked. State pointers lead into the controller or
 * into StateNamed's table, so both have to outlive their use.
 */
#include "engine/motion/animator.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/clock.h"
#include "engine/drawing/rendering.h"
#include "engine/fields.h"
#include "engine/log.h"

namespace engine {

ENGINE_COMPONENT(Animator);

namespace {

struct Call {
  Ref<Object> object;
  std::string method;
};

std::vector<Call> calls;  // clip events of this frame

// For animators without a controller.
const AnimationController::State& StateNamed(std::string_view name) {
  // Made on first use and kept for the rest of the process. A map does not move its entries, so
  // pointers to these states stay valid while others are added.
  static auto& states = *new std::map<std::string, AnimationController::State, std::less<>>;
  const auto found = states.find(name);
  if (found != states.end()) return found->second;
  auto clip = std::make_shared<AnimationClip>();
  clip->name = name;
  // The state's only cause is its own name, which lets Changed return to the start when that
  // switch goes to 0.
  return states.emplace(name, AnimationController::State{clip->name, clip, "", {{clip->name}}}).first->second;
}

// Whether a clip that played from one time to another came past an event.
bool Passed(const AnimationClip& clip, float event, double from, double to) {
  // Counts how often the event's time has come by `from` and by `to`. With length 1 and an event
  // at 0.5, going from 1.25 to 1.75 gives 2 against 1. An event exactly at `to` is left to the
  // next step, and a step over several rounds counts once.
  if (clip.loops) return std::ceil((to - event) / clip.length) > std::ceil((from - event) / clip.length);
  // An event exactly at the end of the clip belongs to the step that reaches the end, since the
  // clip plays no further. One beyond the length is not called.
  return from <= event && event <= clip.length && (event < to || to >= clip.length);
}

}  // namespace

void Animator::Fields(engine::Fields& f) {
  f("controller", controller_);
  f("unscaled", unscaled_);
}

void Animator::OnEnable() {
  Listed::OnEnable();
  // A state that is still there was kept by OnDisable and goes on where it stood.
  if (!state_) Begin(Start(), 0);
}

void Animator::OnDisable() {
  Listed::OnDisable();
  // The object is still active, so just this component was switched off and keeps its state, time
  // and parameters.
  if (object()->ActiveInScene()) return;
  state_ = nullptr;
  time_ = 0;
  parameters_.clear();
}

void Animator::SetController(Asset<AnimationController> controller) {
  controller_ = std::move(controller);
  parameters_.clear();
  // state_ and picture_ may still point into the old controller. Begin replaces both before
  // anything reads them.
  Begin(Start(), 0);
}

void Animator::SetInteger(std::string_view parameter, int value) {
  const auto known =
      std::find_if(parameters_.begin(), parameters_.end(), [&](const Parameter& one) { return one.name == parameter; });
  // An unset parameter counts as 0, so setting it to 0 for the first time is remembered but is no
  // change.
  if (known == parameters_.end()) {
    parameters_.push_back({std::string(parameter), value});
    if (value == 0) return;
  } else if (std::exchange(known->value, value) == value) {
    return;
  }
  Changed(parameter, value);
}

int Animator::Integer(std::string_view parameter) const {
  for (const Parameter& one : parameters_)
    if (one.name == parameter) return one.value;
  return 0;
}

// Looks for a state that this value causes. If there is none and the value is 0, a switch went
// off: the animator returns to the start, but only if the current state lists that parameter among
// its causes. With cheer at 1 the state "cheer" begins, and cheer at 0 ends it unless another
// state has taken over.
void Animator::Changed(std::string_view parameter, int value) {
  if (const State* next = CausedBy(parameter, value)) {
    // The state that is already playing is not started over.
    if (next != state_) Begin(*next, 0);
  } else if (value == 0) {
    const auto& causes = Now().causes;
    const auto same = [&](const auto& cause) { return cause.parameter == parameter; };
    if (std::any_of(causes.begin(), causes.end(), same)) Begin(Start(), 0);
  } else {
    // Without a controller CausedBy finds a state for whatever is not 0, so there is a controller
    // here.
    LogMissing(fmt::format("animation {}: no state for {}={}", controller_->Name(), parameter, value));
  }
}

const Animator::State& Animator::Start() const {
  return controller_ && !controller_->States().empty() ? controller_->States().front() : StateNamed("0");
}

const Animator::State* Animator::Find(std::string_view name) const {
  if (!controller_) return &StateNamed(name);
  for (const State& state : controller_->States())
    if (state.name == name) return &state;
  LogMissing(fmt::format("animation {}: no state '{}'", controller_->Name(), name));
  return nullptr;
}

// The first state in the controller's order wins when several share a cause. Without a controller,
// "play" names a state by its number, 0 included, and another parameter names one by itself.
const Animator::State* Animator::CausedBy(std::string_view parameter, int value) const {
  if (!controller_) {
    if (parameter == "play") return &StateNamed(std::to_string(value));
    return value != 0 ? &StateNamed(parameter) : nullptr;
  }
  for (const State& state : controller_->States())
    for (const auto& cause : state.causes)
      if (cause.parameter == parameter && cause.value == value) return &state;
  return nullptr;
}

void Animator::Play(std::string_view name, float normalized) {
  if (const State* state = Find(name)) Begin(*state, static_cast<double>(normalized) * state->clip->length);
}

float Animator::NormalizedTime() const { return static_cast<float>(time_ / Clip().length); }

// Restarts even the current state. Entry i of parts_ belongs to track i of the clip, which Show
// relies on, so an empty entry is kept for a part that is not found. Show runs at once, so the new
// pose does not wait for the next step.
void Animator::Begin(const State& state, double seconds) {
  state_ = &state;
  time_ = seconds;
  picture_ = nullptr;
  parts_.clear();
  for (const auto& track : state.clip->tracks)
    parts_.push_back(track.part.empty() ? object() : object()->Find(track.part));
  Show();
}

bool Animator::Over() const { return !state_->clip->loops && time_ >= state_->clip->length && state_->next.empty(); }

void Animator::Advance(double delta) {
  const AnimationClip& clip = *state_->clip;
  const double from = time_;
  time_ += delta;
  // Queued only. Calling handlers from here would let them change the state in the middle of the
  // step.
  for (const auto& event : clip.events)
    if (Passed(clip, event.seconds, from, time_)) calls.push_back({object(), event.method});
  if (clip.loops || time_ < clip.length) return;
  // Time beyond the end goes to the next state: with length 0.6, a step of 0.25 from 0.5 leaves
  // 0.15. The next state may end within it too, hence the call of Advance by itself.
  const double left = time_ - clip.length;
  time_ = clip.length;
  const State* next = state_->next.empty() ? nullptr : Find(state_->next);
  if (!next) return;
  Begin(*next, 0);
  Advance(left);
}

void Animator::Show() {
  const AnimationClip& clip = *state_->clip;
  if (parts_.empty() && clip.pictures.empty()) return;
  // A repeating clip lets time_ grow, so it is brought back into one round here: 2.5 with length 1
  // gives 0.5.
  const float at = static_cast<float>(clip.loops ? std::fmod(time_, clip.length) : time_);
  for (size_t i = 0; i < parts_.size(); ++i) {
    Object* part = parts_[i].Get();
    if (!part) continue;
    const Vec3 value = clip.tracks[i].At(at);
    switch (clip.tracks[i].property) {
      case AnimationClip::Property::Position:
        part->SetLocalPosition(value);
        break;
      case AnimationClip::Property::Rotation:
        part->SetLocalEuler(value);
        break;
      case AnimationClip::Property::Scale:
        part->SetLocalScale(value);
        break;
    }
  }
  // The last picture in the list whose time has come wins, so the list has to be in order of time.
  // The sprite is set when the picture changes, not at each step.
  const AnimationClip::Picture* picture = nullptr;
  for (const auto& one : clip.pictures)
    if (one.seconds <= at) picture = &one;
  if (!picture || picture == std::exchange(picture_, picture)) return;
  if (const Ref<SpriteRenderer> renderer = Get<SpriteRenderer>())
    renderer->SetSprite(FindAsset<Sprite>(picture->sprite));
}

void StepAnimators(float delta) {
  for (Animator* animator : Animator::Live()) {
    const float step = animator->unscaled_ ? Time::UnscaledDelta() : delta;
    // A step of 0, as when time stands still, changes nothing, and neither does a clip that has
    // ended with nothing to follow.
    if (step <= 0 || animator->Over()) continue;
    animator->Advance(step);
    animator->Show();
  }
  // The queue is emptied before the handlers run. An object may be gone by its turn because of an
  // earlier handler, and Guard keeps one that throws from stopping the rest.
  for (const Call& call : std::exchange(calls, {})) {
    if (!call.object) continue;
    for (const Ref<Component> component : call.object->Components())
      if (component && component->ActiveInScene())
        Guard([&] { return component->Where(call.method); }, [&] { component->OnClipEvent(call.method); });
  }
}

}  // namespace engine
