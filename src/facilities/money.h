#pragma once

// What the player can spend in the current map, as its pages compare prices with it.
struct Purse {
  static float Cash();
  static int Diamonds();
  static int FreeOxygen();
  static int CashHelp();  // films today that still pay what an upgrade lacks; none in the variant without ads
};
