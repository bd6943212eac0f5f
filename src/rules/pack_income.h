#pragma once

#include <algorithm>

// Packs of the store raise what the limited-time resort earns, by the column "income" of table "RechargeGoogle" in
// percent and at most to the double. `owned` are those that the player has; `row_of` finds the row of one.
template <class Owned, class RowOf>
float PackIncome(const Owned& owned, RowOf row_of) {
  int more = 0;
  for (const auto& pack : owned) more += row_of(pack).Int("income");
  return 1 + static_cast<float>(std::min(more, 100)) / 100;
}
