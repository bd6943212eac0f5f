#include "facilities/money.h"

#include <algorithm>

#include "frame/game_configs.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"

float Purse::Cash() { return GlobalDataManater::Instance().GetCurMapData()->CashNum; }
int Purse::Diamonds() { return GlobalDataManater::Instance().DiamondNum(); }
int Purse::FreeOxygen() {
  const auto map = GlobalDataManater::Instance().GetCurMapData();
  return map->FreeOxygen();
}
int Purse::CashHelp() {
  const GlobalDataManater& player = GlobalDataManater::Instance();
  if (!GameConfigs::ADVersion) return 0;
  return std::max(0, Row("Scene", player.CurMapId()).Int("Pr_diff_limit") - player.MakeUpDifferenceNum());
}
