/*
 * Reads each sum afresh from the player's data and the current map, so the answers follow every
 * change.
 */
#include "facilities/money.h"

#include <algorithm>

#include "frame/game_configs.h"
#include "frame/tables/row.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"

float Purse::Cash() { return Player().GetCurMapData()->CashNum; }
int Purse::Diamonds() { return Player().m_diamondNum; }
int Purse::FreeOxygen() {
  const auto map = Player().GetCurMapData();
  return map->FreeOxygen();
}
int Purse::CashHelp() {
  const GlobalDataManater& player = Player();
  if (!GameConfigs::ADVersion) return 0;
  // Stays at zero once the day's films reach the limit: 3 allowed and 5 seen gives 0.
  return std::max(0, Row("Scene", player.m_mapId).Int("Pr_diff_limit") - player.Today->MakeUpDifferenceNum());
}
