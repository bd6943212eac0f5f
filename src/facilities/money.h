#pragma once

// What the player can spend in the current map, as its pages compare prices with it. Gains that are still on their way
// to their counters don't count.
struct Purse {
  static float Cash();
  static int Diamonds();
  static int FreeOxygen();
};
