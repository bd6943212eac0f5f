#include "facilities/money.h"

#include "net/player/global_data_manater.h"
#include "net/player/map_data.h"

float Purse::Cash() { return GlobalDataManater::Instance().GetCurMapData()->CashNum; }
int Purse::Diamonds() { return GlobalDataManater::Instance().DiamondNum(); }
int Purse::FreeOxygen() {
  const auto map = GlobalDataManater::Instance().GetCurMapData();
  return map->MaxOxygenNum - map->OxygenNum;
}
