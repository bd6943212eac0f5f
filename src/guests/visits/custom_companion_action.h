#pragma once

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
  bool IsBeside(const CustomCompanionAction& leader) const;
  Task Rest();
  bool StayOver() const;

  std::vector<Ref<CustomCompanionAction>> follower_list_;
  Ref<CustomCompanionAction> leader_;
  float side_ = 0;  // metres to the right of its leader
  bool trailing_ = false;
};
