#pragma once

#include <algorithm>
#include <initializer_list>
#include <string_view>

// What the player's cards do to an amount: rows of table "SceneEffect". The client shows it and the server takes it;
// each hands in rows of its own tables.
enum class CardEffect { Income = 1, UpgradePrice = 2, AreaIncome = 3, BuildTime = 7, BuildPrice = 9, TimeAway = 10 };

constexpr bool Lowers(CardEffect kind) {
  return kind == CardEffect::UpgradePrice || kind == CardEffect::BuildTime || kind == CardEffect::BuildPrice;
}

// Whether the effect counts in that area of that map. An empty row of "SceneArea" stands for the whole map.
template <class Row>
bool Reaches(const Row& effect, std::string_view map, const Row& area) {
  const std::string_view only_map = effect.Text("scene_limit_param");
  if (!only_map.empty() && only_map != map) return false;
  std::string_view places = effect.Text("area_limit_param");
  const int kind = effect.Int("area_limit_type");
  if (kind == 0) return places.empty() || (area && places == area.Id());
  if (!area || kind > 2) return false;
  const std::string_view own = area.Text(kind == 1 ? "offlineType" : "limit_type");
  while (!places.empty()) {
    const std::string_view place = places.substr(0, places.find('#'));
    if (place == own) return true;
    places.remove_prefix(std::min(places.size(), place.size() + 1));
  }
  return false;
}

// `owned` holds pairs of an effect's id and its size; `row_of` finds the row of an id.
template <class Owned, class RowOf, class Row>
float AfterCards(float value, const Owned& owned, RowOf row_of, std::string_view map, const Row& area,
                 std::initializer_list<CardEffect> kinds) {
  float add = 0, factor = 1;
  for (const auto& [id, size] : owned) {
    const Row effect = row_of(id);
    const auto kind = static_cast<CardEffect>(effect.Int("type"));
    if (std::find(kinds.begin(), kinds.end(), kind) == kinds.end() || !Reaches(effect, map, area)) continue;
    const auto number = static_cast<float>(size);
    const float change = Lowers(kind) ? -number : number;
    if (effect.Int("param") == 2)
      factor *= 1 + change / 10000;  // hundredths of a percent
    else
      add += change;
  }
  return std::max(0.0f, (value + add) * factor);
}
