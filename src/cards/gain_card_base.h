#pragma once

#include <string>

#include "world/characters/action_base.h"

// The character of a card that the player owns. It strolls from area to area, earns nothing, and carries an aura under
// its feet that tells the card's star. Without a free place it raises the event "card" with its number.
class GainCardBase : public ActionBase {
 public:
  void GainCard(std::string card, std::string star);
  void ChangeStepEffect(std::string star);  // the card was promoted

  const std::string& GetCardId() const { return cardId; }
  const std::string& GetStep() const { return step; }

 protected:
  virtual Ref<Object> NextPlace();
  virtual Task Stay();  // at a place

 private:
  Task Stroll();

  std::string cardId, step;  // the star is "1", "2" or "3"
  Ref<Object> stepTran;      // the aura
};
