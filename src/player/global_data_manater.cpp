/*
 * Sets up the player state's feature records and answers questions about its maps, regions and
 * managers. FindMap searches the list of maps the player has and gives null on a miss, while
 * GetMapData builds on it and hands out a placeholder instead. GetCurMapData therefore yields a
 * record even for a map the player lacks, and GetRegion and IsVipEnd use it without a null test.
 */
#include "player/global_data_manater.h"

#include <algorithm>

#include "engine/assets/settings.h"
#include "engine/json.h"
#include "engine/log.h"
#include "frame/tables/row.h"
#include "net/whole.h"
#include "player/activity_data.h"
#include "player/card_collection.h"
#include "player/day_data.h"
#include "player/horn_data.h"
#include "player/mail_box.h"
#include "player/map_data.h"
#include "player/region_data.h"

GlobalDataManater::GlobalDataManater()
    : Mail(std::make_unique<MailBox>()),
      Cards(std::make_unique<CardCollection>()),
      Activity(std::make_unique<ActivityData>()),
      Horn(std::make_unique<HornData>()),
      Today(std::make_unique<DayData>()) {
  m_mapId = std::string("1");
}
GlobalDataManater::~GlobalDataManater() = default;

std::string GlobalDataManater::PlayrHeadId() const { return m_playerHeadId.empty() ? "0" : m_playerHeadId; }

void GlobalDataManater::ClearTempDiamond() {
  // With 40 shown and 10 held back this leaves 50 and 0; the reset keeps a second call from adding
  // them again.
  m_diamondNum = Plus(m_diamondNum, TempDiamond);
  TempDiamond = 0;
}

std::shared_ptr<MapData> GlobalDataManater::FindMap(std::string_view mapId) const {
  const auto found = std::ranges::find(m_mapDataDic, mapId, &MapData::MapId);
  return found == m_mapDataDic.end() ? nullptr : *found;
}

std::shared_ptr<MapData> GlobalDataManater::GetMapData(std::string_view mapId) const {
  if (const std::shared_ptr<MapData> held = FindMap(mapId)) return held;
  // A reference into the map, so the record made below is stored, and later questions for the same
  // id get the same one.
  std::shared_ptr<MapData>& unknown = unknown_maps_[std::string(mapId)];
  if (!unknown) unknown = std::make_shared<MapData>();
  return unknown;
}

std::string GlobalDataManater::LastestMapId() const {
  // The server lists them by id.
  int latest = 0;
  std::string id = "1";
  for (const auto& map : m_mapDataDic) {
    const int order = Row("Scene", map->MapId).Int("scene_order");
    // On equal order the later map in the list wins, as only a smaller order is skipped.
    if (map->IsActivityScene || order < latest) continue;
    latest = order;
    id = map->MapId;
  }
  engine::LogInfo("lastestId:{}", id);
  return id;
}

int GlobalDataManater::CurMapNum() const {
  return static_cast<int>(std::ranges::count(m_mapDataDic, false, &MapData::IsActivityScene));
}

std::shared_ptr<RegionData> GlobalDataManater::GetRegion(std::string_view regionName) const {
  const std::shared_ptr<MapData> map = GetCurMapData();
  const auto found = std::ranges::find(map->RegionDatas, regionName, &RegionData::RegionName);
  return found == map->RegionDatas.end() ? nullptr : *found;
}

bool GlobalDataManater::IsVipEnd() const { return !GetCurMapData()->ADDoubleBuffData.Running(); }

bool GlobalDataManater::HaveManagerOf(ManagerType manager) const {
  const auto found = m_dicManagerData.find(manager);
  // An entry that holds false counts as not hired, so finding the key isn't enough.
  return found != m_dicManagerData.end() && found->second;
}

Row GlobalDataManater::HiredManager(ManagerType manager) const {
  return HaveManagerOf(manager) ? Row("GeneralManager", RowOf(manager)) : Row();
}
