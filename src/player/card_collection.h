#pragma once

#include <initializer_list>
#include <map>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "rules/card_effect.h"

class Reply;

// The player's cards, and what they are worth to him.
struct CardCollection {
  using Json = nlohmann::ordered_json;

  std::map<std::string, int> CardData;                        // owned cards: number by card
  std::optional<std::map<std::string, int>> CrutCardData;     // those not yet seen; cleared by the card pages
  std::vector<Json> CardLvData;                               // objects with "i" card, "l" level, "s" star
  std::shared_ptr<const Json> CardGiftList;                   // empty: the server has sent none
  std::vector<std::pair<std::string, float>> CardValueDatas;  // effects: value by row of table "SceneEffect"
  std::string boxid;                                          // kind of the card box that comes next, or came last
  std::string ordered_box;                                    // kind of the one that the shop has asked for

  // A value after the effects of the player's cards of the given types; never below 0.
  float GetCardValue(const std::string& regionId, float originValue, const std::string& mapId,
                     std::initializer_list<CardEffect> valueTypes) const;
  float GetCardValue(const std::string& regionId, float originValue,
                     std::initializer_list<CardEffect> valueTypes) const;

  void Init(const Json& numbers, const Json& levels, const Json& effects);  // as the login line has them
  void UpdateCardValue(const Reply& reply);
  void TakeNewCards(const Json& numbers);  // by card, all that the player now has
};
