#pragma once

#include "guests/visits/custom_base.h"
#include "player/save_point.h"

// The first guest of all, whom the guided lesson follows: to the chip counter, a table, the barbecue, and home. It
// stands still until it knows where the lesson goes on.
class CustomGuideAction final : public CustomBase {
 public:
  void SetSavePoint(SavePoint step) { Do(Show(step)); }

 protected:
  Task Visit() override { co_return; }
  Task Play() override;  // what it does after its game: it eats
  Task NothingLeft() override { return Play(); }
  bool PlayedEnough() const override { return playCount > 0; }
  float RoundSeconds() const override { return 12; }
  void OnCards() override;

 private:
  Task Show(SavePoint step);
  Task PlayAt(const char* region);
  Task EatAt(const char* region);
  void TakeNearest(const std::string& region);
};
