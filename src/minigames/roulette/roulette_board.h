#pragma once

#include <array>
#include <functional>

#include "engine/ui/fade_group.h"
#include "rules/roulette_table.h"
#include "ui/widgets.h"

// The picture of a plate in the colour of the number.
const char* NumberPlate(int number);

// The fields that can be bet on, by their keys, and what lies on them. The table has one, and its history another.
class RouletteBoard final : public Component {
 public:
  void OnCreate() override;

  void OnBet(const std::function<void(int key)>& bet);
  Ref<Object> Place(int key) const;  // where everybody's chips lie; empty when there is no such field

  void Clean();
  void ShowAll(int key, int64_t gold) const;   // of everybody
  void ShowMine(int key, int64_t gold) const;  // of the player; none hides it
  void ShowWin(int key, int64_t gold) const;
  void Light(int key) const;
  void Flash(int key) const;  // lights up once
  void Blink(int key) const;  // ends lit

 private:
  bool Has(int key) const { return key > 0 && key <= roulette::kLastKey; }
  void ShowGold(int key, const char* chip, int64_t gold) const;
  Ref<engine::FadeGroup> Glow(int key) const;

  std::array<Widgets, roulette::kLastKey + 1> fields_;
};
