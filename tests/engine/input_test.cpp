/*
 * Feeds raw input and checks how it is spread over frames. Feed calls only queue up;
 * BeginInputFrame takes over as much as one frame may show, the reads follow, and EndInputFrame
 * clears what lasts a single frame. Most checks turn a frame into a short text, so that a whole
 * sequence can be compared at once.
 */
#include "engine/input/input.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

// What one frame shows of a button or finger: "d" down, "h" held, "u" up.
std::string Look(bool down, bool held, bool up) {
  return std::string(down ? "d" : "") + (held ? "h" : "") + (up ? "u" : "");
}

// Calls read between begin and end of each frame, the only time when down, up and typed text are
// visible.
template <class Read>
std::vector<std::string> Frames(int count, Read read) {
  std::vector<std::string> seen;
  for (int i = 0; i < count; ++i) {
    BeginInputFrame();
    seen.push_back(read());
    EndInputFrame();
  }
  return seen;
}

TEST(InputTest, AQuickPressIsSeenGoingDownAndThenUpWhereItWas) {
  Input::FeedMove({1, 1});
  Input::FeedPointer(0, true, {10, 20});
  Input::FeedMove({15, 20});
  Input::FeedPointer(0, false, {30, 20});
  Input::FeedKey(Key::A, true);
  Input::FeedKey(Key::A, false);
  const auto mouse = Frames(5, [] {
    return Look(Input::PointerDown(), Input::PointerHeld(), Input::PointerUp()) +
           std::to_string(static_cast<int>(Input::PointerPosition().x)) +
           Look(Input::KeyDown(Key::A), Input::KeyHeld(Key::A), Input::KeyUp(Key::A));
  });
  // A press and its release never share a frame, and what was fed later waits behind them in
  // order. Frame 1 stops after the press at 10; frame 2 shows the release at 30 and the key going
  // down; the key's release is left for frame 3.
  EXPECT_EQ(mouse, (std::vector<std::string>{"dh10", "u30dh", "30u", "30", "30"}));
}

TEST(InputTest, TheFirstFingerIsAlsoTheMouse) {
  const auto look = [] {
    std::string seen = Look(Input::PointerDown(), Input::PointerHeld(), Input::PointerUp());
    for (int i = 0; i < Input::TouchCount(); ++i) {
      const Touch touch = Input::GetTouch(i);
      // The letters follow the order of the phases: began, moved, stationary, ended, canceled.
      seen += " " + std::to_string(touch.finger) + "bmsec"[static_cast<int>(touch.phase)];
    }
    return seen;
  };
  Input::FeedTouch(7, TouchPhase::Began, {100, 100});
  Input::FeedTouch(8, TouchPhase::Began, {300, 300});
  EXPECT_EQ(Frames(2, look), (std::vector<std::string>{"dh 7b 8b", "h 7s 8s"}));

  Input::FeedTouch(8, TouchPhase::Moved, {310, 300});
  BeginInputFrame();
  EXPECT_EQ(look(), "h 7s 8m");
  EXPECT_EQ(Input::GetTouch(1).moved, Vec2(10, 0));
  EXPECT_EQ(Input::PointerPosition(), Vec2(100, 100));
  EndInputFrame();

  // The second finger stays what it was; the next one after both is the mouse again.
  Input::FeedTouch(7, TouchPhase::Ended, {100, 100});
  // Finger 8 does not take over the mouse when finger 7 leaves, so no pointer letter appears in
  // the second frame.
  EXPECT_EQ(Frames(2, look), (std::vector<std::string>{"u 7e 8s", " 8s"}));
  Input::FeedTouch(8, TouchPhase::Canceled, {310, 300});
  Input::FeedTouch(9, TouchPhase::Began, {5, 5});
  // The new finger waits until the frame after the cancel, and only then becomes the mouse.
  EXPECT_EQ(Frames(2, look), (std::vector<std::string>{" 8c", "dh 9b"}));
}

TEST(InputTest, WheelAndTextAddUpWithinAFrameAndEndWithIt) {
  Input::FeedWheel(1);
  Input::FeedWheel(0.5f);
  Input::FeedText("你");
  Input::FeedText("好");
  Input::FeedKey(Key::Backspace, true);
  EXPECT_EQ(Frames(2, [] { return std::to_string(Input::Wheel()).substr(0, 3) + Input::Typed(); }),
            (std::vector<std::string>{"1.5你好", "0.0"}));
  // The key was never released, so this is a repeat: it counts as typed but not as going down
  // again.
  Input::FeedKey(Key::Backspace, true);  // the keyboard repeats it
  BeginInputFrame();
  EXPECT_TRUE(Input::KeyTyped(Key::Backspace) && !Input::KeyDown(Key::Backspace));
  EndInputFrame();
}

}  // namespace
}  // namespace engine
