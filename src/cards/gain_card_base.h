#pragma once

#include <memory>
#include <string>

#include "guests/services/meanwhile.h"
#include "player/kinds/card_type.h"
#include "world/characters/action_base.h"

// Somebody whom a card of the player has brought to the resort: strolls from one of the places kept for card people to
// the next, in the aura of the card's star.
class GainCardBase : public ActionBase {
 public:
  // It takes a free place and sets off; when there is none, it reports that with event "card" and its number.
  virtual void GainCard(CardType type);
  void ChangeStepEffect(const std::string& star, const char* aura);  // empty: none

  const std::string& Step() const { return step; }  // the card's star
  Ref<Object> Place() const { return place_; }      // where it stands or goes

  void ProtectToReset() override;
  void OnDisable() override;

 protected:
  virtual Task Stroll();

  CardType cardType = CardType::amy;
  std::string step;

 private:
  Ref<Object> place_;
  std::unique_ptr<Effect> aura_;
};
