#pragma once

#include "engine/names.h"

// A manager in the office where they wait to be hired: stands, shakes the head, or walks a round by the three places
// that lie in the object "endTf" beside the figure.
class ManagerControl final : public Component {
 public:
  void SetCurAnimatorPlay();  // cheers, then goes on with what it did

  void OnStart() override;

 private:
  Task Live();
  Task Round();
  Task Stay(float seconds);
  Task WalkTo(Vec3 place);
  void Move(int motion);
  bool Cheering() const { return Time::Now() < cheers_until_; }

  int motion_ = 0;
  double cheers_until_ = 0;
};
