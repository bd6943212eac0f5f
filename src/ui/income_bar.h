#pragma once

#include <functional>
#include <string>

#include "engine/names.h"
#include "player/kinds/custom_type.h"

// A moment in which the resort earns: a ring fills over the character, then the server is asked for the area's income,
// and what it answers rises as a number. The cash itself comes with the player's values.
//   ShowIncomeBar({.over = moveTran, .seconds = 10, .area = DataAreaManager::GetRegionId(regionName)});
struct IncomeBar {
  Ref<Object> over{};
  float seconds = 2;
  std::string area{};  // row of table "SceneArea"; empty: the ring fills and goes, nothing is earned
  CustomType guest = CustomType::none;
  bool special = false;  // the ring of a personal service
  // For guests who come in at the chip counter, asked when the ring is full: who may not stay pays nothing.
  std::function<bool()> may_enter{};
};

// Fires "CreateEventProgressBar" [std::shared_ptr<IncomeBar>].
void ShowIncomeBar(IncomeBar bar);

// The number alone, for an amount that the server has paid already.
void ShowIncome(Ref<Object> over, float amount);
