#pragma once

#include "ui/main_screen/money.h"

// Between what the player owns and what the main screen shows of it: a gain that is held back until its flight lands,
// and the roll that follows. Whatever flights do, the counters end on what the server said.
class MoneyCounters final : public Component {
 public:
  static inline Ref<MoneyCounters> instance;

  static double Owned(Money money);  // without a gain that is held back
  double Shown(Money money) const;
  void Expect(Money money, float seconds);  // something will bring the gain by then
  void Land(Money money);

  void OnCreate() override;
  void OnFrame() override;
  void OnDestroy() override;

 private:
  struct Counter {
    double from = 0;
    double rolls_since = -1000, held_since = 0, awaited_until = -1000;  // seconds of scaled time
  };
  static bool Held(Money money);
  void TakeIn(Money money);  // the gain that is held back

  Counter counters_[3];  // by Money
};
