#pragma once

#include <cstdint>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <vector>

// The limited-time activity and the player's part in it.
struct ActivityData {
  using Json = nlohmann::ordered_json;

  int ActivityId = 0, ActivityUnlockTime = 0, ActivityOpenTime = 0;
  int64_t ActivityTotalIncome = 0;
  std::vector<int> ActivityFinishedChests;
  std::vector<Json> ActivityRankData;
  std::shared_ptr<const Json> ActivityMyRankData;  // never empty, but may have no keys
  std::optional<std::vector<int>> ShopBuyList;     // nothing until the first shop record

  ActivityData();
  void ReadMap(const Json& map);  // what the record of the activity's map tells of it
  void ResetActivityFinishedChests(const std::string& list);
  void GetActivityRankData(const std::string& rankDataList);
  void GetActivityMyRankData(const std::string& list);
};
