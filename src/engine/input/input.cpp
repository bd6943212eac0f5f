/*
 * Turns a queue of device events into a steady picture of input for each frame. Feeding only
 * queues; BeginInputFrame takes events in order until one has to wait, and that one stays at the
 * front with all behind it. The game then reads the state, and EndInputFrame clears what holds for
 * one frame only. The first finger also drives the pointer and button 0, so code written for the
 * mouse works with touch.
 */
#include "engine/input/input.h"

#include <algorithm>
#include <array>
#include <deque>
#include <variant>

#include "engine/input/input_state.h"

namespace engine {

namespace {

struct Switch {
  bool held = false, down = false, up = false;
  bool repeated = false;
  bool Changed() const { return down || up; }
  void Set(bool to) {
    // Set even when the switch is already held: that is how a repeated key press shows up without
    // a second `down`.
    repeated = to;
    if (held == to) return;
    held = to;
    (to ? down : up) = true;
  }
};

struct ButtonEvent {
  int button;
  bool down;
  Vec2 position;
};
struct MoveEvent {
  Vec2 position;
};
struct WheelEvent {
  float notches;
};
struct KeyEvent {
  Key key;
  bool down;
};
struct TextEvent {
  std::string text;
};
using Event = std::variant<ButtonEvent, MoveEvent, WheelEvent, Touch, KeyEvent, TextEvent>;

struct State {
  std::deque<Event> fed;
  std::array<Switch, 3> buttons;
  std::array<Switch, static_cast<size_t>(Key::Count)> keys;
  std::vector<Touch> touches;
  std::optional<int> primary;  // the finger that stands in for the mouse
  Vec2 position{0};
  bool seen = false;  // there is a mouse or was a finger
  float wheel = 0;
  std::string typed;

  bool ButtonsChanged() const { return std::ranges::any_of(buttons, &Switch::Changed); }

  // Each takes an event into this frame. False when it must wait for the next one, so that nobody misses a press or
  // sees it at another place.
  bool Take(const ButtonEvent& event) {
    // A press and a release fed together take two frames: the press is taken, the release waits.
    // Moves wait as well, so the position stays where the button changed.
    if (ButtonsChanged()) return false;
    MoveTo(event.position);
    buttons[event.button].Set(event.down);
    return true;
  }
  bool Take(const MoveEvent& event) {
    if (ButtonsChanged()) return false;
    MoveTo(event.position);
    return true;
  }
  bool Take(const WheelEvent& event) {
    wheel += event.notches;
    return true;
  }
  bool Take(const KeyEvent& event) {
    Switch& key = keys[static_cast<size_t>(event.key)];
    // Only this key's own change makes it wait, so several keys can go down in one frame.
    if (key.Changed()) return false;
    key.Set(event.down);
    return true;
  }
  bool Take(const TextEvent& event) {
    typed += event.text;
    return true;
  }
  bool Take(const Touch& event) {
    auto touch = std::ranges::find(touches, event.finger, &Touch::finger);
    const bool known = touch != touches.end();
    // A finger that began or ended in this frame is finished for now; its next event waits, or the
    // game would miss that phase.
    if (known && touch->phase != TouchPhase::Still && touch->phase != TouchPhase::Moved) return false;
    if (event.phase == TouchPhase::Began && !known) {
      // All fingers have lifted in this frame, but `primary` is only reset at its end. Waiting
      // lets the new finger become the primary one.
      if (!touches.empty() && std::ranges::all_of(touches, Over, &Touch::phase)) return false;
      if (touches.empty()) primary = event.finger;
      touches.push_back(event);
    } else if (known) {
      // Adds up over the frame: moves from 10 to 14 and then to 20 give 10.
      touch->moved += event.position - touch->position;
      touch->position = event.position;
      // A finger that is unknown and doesn't begin never gets here: its event is used up without
      // being listed.
      if (event.phase != TouchPhase::Still && event.phase != TouchPhase::Began) touch->phase = event.phase;
    }
    if (primary == event.finger) {
      MoveTo(event.position);
      if (event.phase == TouchPhase::Began) buttons[0].Set(true);
      if (Over(event.phase)) buttons[0].Set(false);
    }
    return true;
  }

  static bool Over(TouchPhase phase) { return phase == TouchPhase::Ended || phase == TouchPhase::Canceled; }
  void MoveTo(Vec2 to) {
    position = to;
    seen = true;
  }
};

State& Devices() {
  static State state;
  return state;
}

// A negative number becomes a huge one in the cast, so at() throws std::out_of_range for it too.
const Switch& Button(int button) { return Devices().buttons.at(static_cast<size_t>(button)); }
const Switch& KeyOf(Key key) { return Devices().keys.at(static_cast<size_t>(key)); }

}  // namespace

bool Input::PointerDown(int button) { return Button(button).down; }
bool Input::PointerHeld(int button) { return Button(button).held; }
bool Input::PointerUp(int button) { return Button(button).up; }
Vec2 Input::PointerPosition() { return Devices().position; }
float Input::Wheel() { return Devices().wheel; }
int Input::TouchCount() { return static_cast<int>(Devices().touches.size()); }
Touch Input::GetTouch(int index) { return Devices().touches.at(static_cast<size_t>(index)); }
bool Input::KeyDown(Key key) { return KeyOf(key).down; }
bool Input::KeyHeld(Key key) { return KeyOf(key).held; }
bool Input::KeyUp(Key key) { return KeyOf(key).up; }
bool Input::KeyTyped(Key key) { return KeyOf(key).repeated; }
const std::string& Input::Typed() { return Devices().typed; }

void Input::FeedPointer(int button, bool down, Vec2 position) {
  // Other buttons are dropped here because Take uses the number as an index without a check.
  if (button >= 0 && button < 3) Devices().fed.push_back(ButtonEvent{button, down, position});
}
void Input::FeedMove(Vec2 position) { Devices().fed.push_back(MoveEvent{position}); }
void Input::FeedWheel(float notches) { Devices().fed.push_back(WheelEvent{notches}); }
void Input::FeedTouch(int finger, TouchPhase phase, Vec2 position) {
  Devices().fed.push_back(Touch{finger, position, phase});
}
void Input::FeedKey(Key key, bool down) {
  if (key > Key::None && key < Key::Count) Devices().fed.push_back(KeyEvent{key, down});
}
void Input::FeedText(std::string_view utf8) { Devices().fed.push_back(TextEvent{std::string(utf8)}); }

// Drops events still waiting in the queue, too.
void RestartInput() { Devices() = {}; }

void BeginInputFrame() {
  State& state = Devices();
  // An event is removed only once it has been taken.
  while (!state.fed.empty() && std::visit([&](const auto& event) { return state.Take(event); }, state.fed.front()))
    state.fed.pop_front();
}

void EndInputFrame() {
  State& state = Devices();
  const auto next = [](Switch& one) { one.down = one.up = one.repeated = false; };
  std::ranges::for_each(state.buttons, next);
  std::ranges::for_each(state.keys, next);
  std::erase_if(state.touches, [](const Touch& touch) { return State::Over(touch.phase); });
  // Built anew from finger and position, so the phase falls back to Still and the movement to
  // zero.
  for (Touch& touch : state.touches) touch = {touch.finger, touch.position};
  // While other fingers remain, none of them takes over from a first finger that has lifted.
  if (state.touches.empty()) state.primary.reset();
  state.wheel = 0;
  state.typed.clear();
}

std::vector<PointerNow> PointersNow() {
  const State& state = Devices();
  std::vector<PointerNow> pointers;
  for (const Touch& touch : state.touches) {
    const bool over = State::Over(touch.phase);
    pointers.push_back({touch.finger, touch.position, touch.phase == TouchPhase::Began, !over, over,
                        touch.phase == TouchPhase::Canceled});
  }
  // `seen` stays set after a touch, so once all fingers are gone the mouse is listed at the last
  // position.
  if (state.seen && !state.primary) {
    const Switch& left = state.buttons[0];
    pointers.push_back({PointerNow::kMouse, state.position, left.down, left.held, left.up});
  }
  return pointers;
}

std::optional<PointerNow> PrimaryPointer() {
  // If the first finger has lifted while others still touch, neither it nor the mouse is listed,
  // and the result is empty.
  const int finger = Devices().primary.value_or(PointerNow::kMouse);
  for (const PointerNow& pointer : PointersNow())
    if (pointer.finger == finger) return pointer;
  return std::nullopt;
}

}  // namespace engine
