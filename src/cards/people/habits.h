#pragma once

#include <string>
#include <vector>

#include "player/kinds/card_type.h"
#include "world/points/npc_point_type.h"

// How the people of the cards spend their day: each walks its round of stops, over and over, and does something at
// each.

struct Gesture {
  int motion = 0;  // Define::CardKey
  float seconds = 5;
  const char* in_hand = "";  // a piece of its model, hidden otherwise
};
using Gestures = std::vector<Gesture>;

struct Stop {
  enum Order { OneOf, InTurn };

  std::string (*region)();  // one that is open now; "" when none is
  NPCPointType point;
  Gestures gestures;  // none: it walks on at once
  Order order = OneOf;
  float rest = 0;  // seconds from one time to the next; until then it only passes by
};

struct Habit {
  std::vector<Stop> round;
  Gestures farewell = {};  // when a luxury guest leaves the resort
  float waits = 0;         // seconds before its round begins, also after a farewell
};

const Habit& HabitOf(CardType who);
