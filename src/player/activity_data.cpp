/*
 * Fills the activity's state from JSON: ReadMap from the map's record, the other methods from
 * texts that replace one part each.
 */
#include "player/activity_data.h"

#include "frame/tables/extension_string.h"
#include "net/json_text.h"

using JsonText::Int;

ActivityData::ActivityData() : ActivityMyRankData(std::make_shared<Json>(Json::object())) {}

void ActivityData::ReadMap(const Json& map) {
  // at throws when a key is missing, and the fields read before it then keep their new values.
  ActivityId = Int(map.at("a"));
  ActivityUnlockTime = Int(map.at("ut"));
  ActivityOpenTime = Int(map.at("ot"));
  ActivityTotalIncome = ToLong(JsonText::Text(map.at("te")));
  ActivityFinishedChests = JsonText::Ints(map.at("br"));
}

void ActivityData::ResetActivityFinishedChests(const std::string& list) {
  ActivityFinishedChests = JsonText::Ints(JsonText::Parse(list));
}

void ActivityData::GetActivityMyRankData(const std::string& list) {
  // A new object is put in place, so whoever holds the old pointer keeps the old data.
  if (!list.empty()) ActivityMyRankData = std::make_shared<Json>(JsonText::Object(list));
}

void ActivityData::GetActivityRankData(const std::string& rankDataList) {
  // Without "data" this is null, and the earlier ranking stays.
  const Json ranks = JsonText::Object(rankDataList).value("data", Json());
  if (ranks.is_array()) ActivityRankData = ranks.get<std::vector<Json>>();
}
