#pragma once

#include "rules/card_effect.h"

// What it costs to build an area and to raise what stands in it. The client shows it and the server takes it; each
// hands in rows of its own tables, and `with_cards(amount, kind)` for what the player's cards make of an amount.

// The build manager's row is an empty one for who hasn't hired him.
template <class Row, class WithCards>
int BuildingSeconds(const Row& area, const Row& manager, const WithCards& with_cards) {
  const float seconds = with_cards(area.Float("build_time"), CardEffect::BuildTime);
  return static_cast<int>(manager ? seconds * manager.Float("value") / 100 : seconds);
}

// To have it finished at once: one for each minute begun.
constexpr int DiamondsToFinish(int seconds) { return (seconds + 59) / 60; }

template <class Row>
bool CostsDiamonds(const Row& facility_level) {
  return facility_level.Int("price_type") == 2;
}

template <class Row, class WithCards>
float UpgradePrice(const Row& facility_level, const WithCards& with_cards) {
  const float price = facility_level.Float("price");
  return CostsDiamonds(facility_level) ? price : with_cards(price, CardEffect::UpgradePrice);
}
