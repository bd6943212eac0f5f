/*
 * Holds the player's cards and applies their effects to values. Init replaces the state from the
 * login data, then UpdateCardValue and TakeNewCards change single entries. GetCardValue hands the
 * stored effects and the table rows to AfterCards, which does the calculation.
 */
#include "player/card_collection.h"

#include <algorithm>

#include "engine/log.h"
#include "frame/game_configs.h"
#include "frame/tables/row.h"
#include "net/json_text.h"
#include "net/reply.h"

void CardCollection::Init(const Json& numbers, const Json& levels, const Json& effects) {
  CardData.clear();
  for (const auto& [id, number] : numbers.items()) CardData[id] = JsonText::Int(number);
  CardLvData.clear();
  // Entries that are not objects are dropped, as readers of CardLvData expect keys in each.
  std::ranges::copy_if(levels, std::back_inserter(CardLvData), [](const Json& card) { return card.is_object(); });
  CardValueDatas.clear();
  for (const auto& [effect, value] : effects.items()) CardValueDatas.emplace_back(effect, JsonText::Real(value));
}

float CardCollection::GetCardValue(const std::string& regionId, float originValue,
                                   std::initializer_list<CardEffect> valueTypes) const {
  // Without a map given, the current one counts.
  return GetCardValue(regionId, originValue, GameConfigs::MapId, valueTypes);
}

float CardCollection::GetCardValue(const std::string& regionId, float originValue, const std::string& mapId,
                                   std::initializer_list<CardEffect> valueTypes) const {
  const auto effect = [](const std::string& id) { return Row("SceneEffect", id); };
  return AfterCards(originValue, CardValueDatas, effect, mapId, Row("SceneArea", regionId), valueTypes);
}

void CardCollection::UpdateCardValue(const Reply& reply) {
  // The effect's id is field 2 and its value field 3, so four fields are needed.
  if (reply.Count() < 4) return;
  const std::string& id = reply.Text(2);
  auto effect = std::ranges::find(CardValueDatas, id, &std::pair<std::string, float>::first);
  // emplace may move the vector's storage, so the iterator it returns must replace the old one.
  if (effect == CardValueDatas.end()) effect = CardValueDatas.emplace(effect, id, 0.0f);
  effect->second = reply.Real(3);
  engine::LogInfo("CardValue new:{},{}", id, effect->second);
}

void CardCollection::TakeNewCards(const Json& numbers) {
  if (!CrutCardData) CrutCardData.emplace();
  // The numbers are totals and overwrite both maps; cards that are not named keep theirs.
  for (const auto& [card, number] : numbers.items()) CardData[card] = (*CrutCardData)[card] = JsonText::Int(number);
}
