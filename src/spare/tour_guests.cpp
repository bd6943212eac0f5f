#include "guests/visits/custom_companion_action.h"

// Friends on a tour: they come, play and go like the others.
class CustomTourAction final : public CustomCompanionAction {};
ENGINE_COMPONENT(CustomTourAction);

// Leads its friends about, but not to a private room: it plays like a guest who is alone.
class CustomTouristAction final : public CustomCompanionAction {
 protected:
  std::string NextArea() override { return CustomBase::NextArea(); }
  Task NothingLeft() override { return CustomBase::NothingLeft(); }
  bool PlayedEnough() const override { return CustomBase::PlayedEnough(); }
  Task BetweenRounds() override { return CustomBase::BetweenRounds(); }
  void OnExchange() override {}
  void OnTable() override {}
};
ENGINE_COMPONENT(CustomTouristAction);
