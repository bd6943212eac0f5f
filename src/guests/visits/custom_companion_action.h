#pragma once

#include <deque>
#include <vector>

#include "guests/visits/custom_base.h"

// Three friends: the first one leads, the others trail it, and they play together in a private room. The director lets
// them in one after the other at the same place:
//   leader->AddFollower(friend);   // walks on its left, the next one on its right
class CustomCompanionAction : public CustomBase {
 public:
  void AddFollower(Ref<CustomCompanionAction> guest);

  void OnDisable() override;
  void ProtectToReset() override;

 protected:
  Task Play() override;
  std::string NextArea() override;
  Task NothingLeft() override;
  bool PlayedEnough() const override;
  Task BetweenRounds() override;
  void OnExchange() override;
  void OnTable() override;
  void OnGone() override;

 private:
  Task Trail();
  Task FindLeader();
  void StepBehind(const Object& leader, float about);
  void StepBeside(const Object& leader);
  void TakeLeadersWay();
  void WalkOn(float metres);
  bool IsBeside(const CustomCompanionAction& leader) const;
  Task Rest();
  bool StayOver() const;

  std::vector<Ref<CustomCompanionAction>> follower_list_;
  Ref<CustomCompanionAction> leader_;
  float side_ = 0;  // metres to the right of its leader
  bool trailing_ = false;
  std::deque<Vec3> steps_;  // that it is going to take
  Vec3 leaders_step_{0};    // for which it took the last of them
};
