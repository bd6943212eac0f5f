#pragma once

#include <map>
#include <string>

#include "frame/buses/event_data.h"
#include "world/characters/director_part.h"

class GainCardBase;

// The people of the player's cards: one for each card, as long as there is room for it.
class CardDirector : public DirectorPart {
 public:
  const std::map<std::string, Ref<GainCardBase>>& Cards() const { return card_list_; }

  void OnCreate() override;
  void OnMapReady() override { StartTask(look_, Look()); }

 private:
  Task Look();
  void GainCard(const std::string& card, const std::string& star);
  void NotGain(EventData& data);

  std::map<std::string, Ref<GainCardBase>> card_list_;  // by card
  TaskId look_;
};
