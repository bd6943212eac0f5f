#pragma once

#include <string>
#include <vector>

#include "engine/names.h"
#include "engine/ui/area.h"

namespace engine {
class Canvas;
}

// Leaves the player one thing to tap: the finger leads there, and everything else on the screen is covered. A page that
// lies over it has to be closed first.
//   Spotlight::On({"employButton", "employeeButton"});  // the first that is in sight, named as for FindWidget()
//   co_await hired;
//   Spotlight::Off();
class Spotlight final : public Component {
 public:
  static void On(std::vector<std::string> widgets, float darkness = 0);
  static void Cover() { On({}); }  // everything
  // Any tap is right. The finger points at the sign, or at the middle when there is none.
  static void Anywhere(Ref<Object> sign);
  static void OnGuest(Ref<Object> guest);  // only he and the number of all guests stand out from the dark
  static bool Tapped();                    // beside the hole, since it was switched on
  static void Off();
  // There has been nothing to tap for some seconds, as none of the widgets is in sight or what is stays grey; or taps
  // on it lead nowhere; or the player keeps tapping beside it. While the connection is away nothing of that counts.
  static bool Useless();

  void OnCreate() override;
  void OnLateFrame() override;

 private:
  Ref<Object> Target() const;
  void Follow(const Ref<Object>& target);
  void Flash() const;
  void Cut(const engine::Area& hole);  // in units of the canvas

  std::vector<std::string> widgets_;
  Ref<Object> target_;
  Ref<Object> guest_;
  Ref<engine::Canvas> raised_;  // of the number of guests
  double useful_ = 0;           // Time::Real() when there was last something to tap
  double tried_ = 0;            // Time::Real() of the first tap on one of them; 0: none yet
  int taps_ = 0;                // beside it
  float darkness_ = 0;
};
