#pragma once

#include <memory>
#include <string>

#include "cards/people/habits.h"
#include "guests/services/meanwhile.h"
#include "world/characters/action_base.h"

// Somebody whom a card of the player has brought to the resort. Walks a round of its own, in the aura of the card's
// star, and has no part in the business.
class GainCardBase : public ActionBase {
 public:
  // It appears at the first stop of its round. While areas of its round are closed or there is no room, it reports that
  // with event "card" and its number.
  void GainCard(CardType type);
  void ChangeStepEffect(const std::string& star, const char* aura);  // null: none
  void LuxuryLeave();                                                // waves if that is among its habits

  const std::string& GetStep() const { return step_; }  // the card's star
  Ref<Object> Place() const { return place_; }          // where it stands or goes

  void OnDisable() override;

 private:
  Task SpendTheDay();
  Task Perform(Gestures gestures);
  Task Farewell();
  bool FindPlace(size_t first);  // from this stop of the round on
  bool Rested(const Stop& stop) const { return Time::Now() - acted_ >= stop.rest; }

  std::string step_;
  const Habit* habit_ = nullptr;
  size_t stop_ = 0;  // of its round
  double acted_ = 0;
  Ref<Object> place_;
  std::unique_ptr<Effect> aura_;
};
