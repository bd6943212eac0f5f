#pragma once

#include "engine/names.h"

// New players learn to hire at the chip counter: a finger leads to it once guests queue there, and in its panel to the
// button that hires.
class ChipRoomHint : public Component {
 public:
  static inline Ref<ChipRoomHint> instance;

  // The counter's panel opens. True when the finger has led there: then it shows where to hire.
  bool Reached();

  void OnCreate() override { instance = this; }
  void OnFrame() override;

 private:
  bool leads_ = false, points_ = false;
};
