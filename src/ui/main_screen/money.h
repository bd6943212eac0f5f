#pragma once

#include "engine/names.h"

enum class Money { Cash, Diamonds, Gold };

// Tables and messages number them in several ways.
Money TaskMoney(int type);    // rewards of tasks: 1 diamonds, 2 cash, 3 gold
Money RewardMoney(int type);  // of stars and achievements: 1 cash, 2 gold, 3 diamonds

// A reward that the server has just paid flies from a widget, or from the middle of the screen, to its counter on the
// main screen, or to another widget. The counter takes it in when it lands.
void FlyReward(Money money, Ref<Object> from = {}, Ref<Object> to = {});

// The gain of cash or diamonds that has just come stays hidden for so long, unless a flight brings it earlier: for
// pages that play something first. Without it the counters wait 1.5 seconds for a flight.
void HoldReward(Money money, float seconds);

// What the counters show: the player's own amounts, but for a gain that is still in the air.
double ShownMoney(Money money);
