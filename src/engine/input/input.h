#pragma once

#include <string>
#include <string_view>

#include "engine/math.h"

namespace engine {

// clang-format off
enum class Key {
  None,
  A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
  Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
  Space, Enter, Escape, Backspace, Delete, Tab, Home, End, PageUp, PageDown, Left, Right, Up, Down,
  LeftShift, RightShift, LeftCtrl, RightCtrl, LeftAlt, RightAlt,
  F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
  Count
};
// clang-format on

enum class TouchPhase { Began, Moved, Still, Ended, Canceled };

struct Touch {
  int finger = 0;
  Vec2 position{0};
  TouchPhase phase = TouchPhase::Still;
  Vec2 moved{0};  // since the last frame
};

// Pointer, touches and keys as they stand in this frame. Positions are pixels of the window, y up. Down and Up are true
// for one frame each and never in the same one: a quick tap takes two frames.
struct Input {
  // Button 0 is the left one or the first finger, 1 the right one, 2 the middle one.
  static bool PointerDown(int button = 0);
  static bool PointerHeld(int button = 0);
  static bool PointerUp(int button = 0);
  static Vec2 PointerPosition();
  static float Wheel();  // notches in this frame, up is positive

  static int TouchCount();
  static Touch GetTouch(int index);  // in the order of touching; throws std::out_of_range

  static bool KeyDown(Key key);
  static bool KeyHeld(Key key);
  static bool KeyUp(Key key);
  static bool KeyTyped(Key key);  // went down, or repeats while it is held
  static bool Ctrl() { return KeyHeld(Key::LeftCtrl) || KeyHeld(Key::RightCtrl); }
  static const std::string& Typed();  // text entered in this frame, UTF-8

  // For the display and for tests. Seen from the next frame on.
  static void FeedPointer(int button, bool down, Vec2 position);
  static void FeedMove(Vec2 position);
  static void FeedWheel(float notches);
  static void FeedTouch(int finger, TouchPhase phase, Vec2 position);
  static void FeedKey(Key key, bool down);
  static void FeedText(std::string_view utf8);
};

// For the frame loop.
void RestartInput();     // nothing is pressed any more
void BeginInputFrame();  // what was fed becomes this frame's input
void DispatchPointer();  // widgets get their taps, drags and typed text
void EndInputFrame();

}  // namespace engine
