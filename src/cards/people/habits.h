#pragma once

#include <string>
#include <vector>

#include "player/kinds/card_type.h"
#include "world/points/npc_point_type.h"

// How the people of the cards spend their day: each walks its round of stops, over and over, and does something at
// each.

struct Gesture {
  int motion;  // Define::CardKey
  float seconds = 5;
  const char* in_hand = "";  // a piece of its model, hidden otherwise
};
using Act = std::vector<Gesture>;  // one after the other

struct Stop {
  std::string (*region)();  // one that is open now; "" when none is
  NPCPointType point;
  std::vector<Act> acts;  // one of them; none: it walks on at once
  float rest = 0;         // seconds from one act to the next; until then it only passes by
};

struct Habit {
  std::vector<Stop> round;
  Act farewell = {};  // when a luxury guest leaves the resort
};

const Habit& HabitOf(CardType who);
