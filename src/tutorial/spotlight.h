#pragma once

#include <string>
#include <vector>

#include "engine/names.h"
#include "engine/ui/area.h"

// Leaves the player one thing to tap: the finger leads there, and everything else on the screen is covered.
//   Spotlight::On({"employButton", "employeeButton"});  // the first that is in sight, named as for FindWidget()
//   co_await hired;
//   Spotlight::Off();
class Spotlight final : public Component {
 public:
  static void On(std::vector<std::string> widgets, float darkness = 0);
  static void Cover() { On({}); }  // everything
  static void Off();
  // For some seconds there has been nothing to tap: none of the widgets is in sight, or the one that is stays grey.
  static bool Useless();

  void OnLateFrame() override;

 private:
  Ref<Object> Target() const;
  void Cut(const engine::Area& hole);  // in units of the canvas

  std::vector<std::string> widgets_;
  double useful_ = 0;  // Time::Real() when there was last something to tap
};
