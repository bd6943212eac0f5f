#include "player/global_data_manater.h"

#include <algorithm>

#include "engine/assets/settings.h"
#include "engine/log.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/row.h"
#include "net/json_text.h"
#include "net/whole.h"
#include "player/mail_data.h"
#include "player/map_data.h"
#include "player/region_data.h"

GlobalDataManater::GlobalDataManater() : ActivityMyRankData(std::make_shared<Json>(Json::object())) {
  m_mapId = std::string("1");
}
GlobalDataManater::~GlobalDataManater() = default;

std::string GlobalDataManater::PlayrHeadId() const { return m_playerHeadId.empty() ? "0" : m_playerHeadId; }

void GlobalDataManater::ClearTempDiamond() {
  m_diamondNum = Plus(m_diamondNum, TempDiamond);
  TempDiamond = 0;
}

std::shared_ptr<MapData> GlobalDataManater::FindMap(std::string_view mapId) const {
  const auto found = std::ranges::find(m_mapDataDic, mapId, &MapData::MapId);
  return found == m_mapDataDic.end() ? nullptr : *found;
}

std::shared_ptr<MapData> GlobalDataManater::GetMapData(std::string_view mapId) const {
  if (const std::shared_ptr<MapData> held = FindMap(mapId)) return held;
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

bool GlobalDataManater::HaveManagerOf(int id) const {
  const auto found = m_dicManagerData.find(id);
  return found != m_dicManagerData.end() && found->second;
}

void GlobalDataManater::InitManagerBuyed() {
  for (const Row& row : Rows("GeneralManager"))
    if (engine::Settings::Has(row.Text("purchaseId"))) m_dicManagerData[ToInt(row.Id())] = true;
}

namespace {

int CountOf(const std::map<std::string, int>& counts, const std::string& mapId) {
  const auto found = counts.find(mapId);
  return found == counts.end() ? 0 : found->second;
}

}  // namespace

int GlobalDataManater::SmallGameTimes() const { return CountOf(SmallgameTimesDic, m_mapId); }
int GlobalDataManater::MakeUpDifferenceNum() const { return CountOf(MakeUpDifferenceDic, m_mapId); }

float GlobalDataManater::GetCardValue(const std::string& regionId, float originValue,
                                      std::initializer_list<CardEffect> valueTypes) const {
  return GetCardValue(regionId, originValue, m_mapId, valueTypes);
}

float GlobalDataManater::GetCardValue(const std::string& regionId, float originValue, const std::string& mapId,
                                      std::initializer_list<CardEffect> valueTypes) const {
  const auto effect = [](const std::string& id) { return Row("SceneEffect", id); };
  return AfterCards(originValue, CardValueDatas, effect, mapId, Row("SceneArea", regionId), valueTypes);
}

// Rewards to take first, then new mail, each with the latest in front; then the rest as it was.
void GlobalDataManater::SortMail() {
  std::vector<std::shared_ptr<MailData>> sorted;
  int rewards = 0;
  for (const std::shared_ptr<MailData>& mail : MailList) {
    if (mail->State != MailState::Accepted && mail->HasReward()) {
      sorted.insert(sorted.begin(), mail);
      ++rewards;
    } else if (mail->State == MailState::New) {
      sorted.insert(sorted.begin() + rewards, mail);
    } else {
      sorted.push_back(mail);
    }
  }
  MailList = std::move(sorted);
}
