/*
 * Offers mini-games on the map and shows when income has grown. InitOffers reads the waiting time
 * and checks the day's limit; UpdateOffers then adds up frame times and puts a marker into a
 * random finished region whenever the wait is over. LastGameTip holds the one marker, which the
 * next one replaces and SmallGameFinish removes. Income is compared with the last value seen, and
 * just a rise brings the pop-up.
 */
#include "engine/random.h"
#include "frame/assets/asset_manager.h"
#include "frame/effects/earnings_change.h"
#include "frame/game_configs.h"
#include "frame/tables/excel_data_helper.h"
#include "frame/tables/extension_string.h"
#include "net/global_data_manater.h"
#include "net/map_data.h"
#include "scene/region_data.h"
#include "tutorial/tutorial_manager.h"
#include "world/layout/data_manager.h"
#include "world/models/model_manager.h"

namespace {

template <class T>
const T& AnyOf(const std::vector<T>& list) {
  // Needs at least one entry, which the callers check, and an Int that leaves out its upper bound:
  // three entries take 0 to 2.
  return list[engine::Random::Int(0, static_cast<int>(list.size()))];
}

// Finished regions of the map that have mini-games.
std::vector<const RowData*> GameRegions() {
  const GlobalDataManater& player = GlobalDataManater::Instance();
  const std::shared_ptr<MapData> map = player.GetCurMapData();
  ExcelDataHelper& tables = ExcelDataHelper::Instance();
  std::vector<const RowData*> found;
  for (const RowData* row : tables.GetRowList("SceneArea", "scene_id", player.m_mapId)) {
    // The player's data knows a region by column "id", the layout by "area_id";
    // ShowSmallGameInScene uses the latter for the marker.
    const std::shared_ptr<RegionData> region = map->Region(tables.GetValue(row, "id"));
    if (region && region->IsBuilded && region->Built() && ToInt(tables.GetValue(row, "game_group")) > 0)
      found.push_back(row);
  }
  return found;
}

// The last place where people stand in the region, else its middle.
Vec3 PlaceFor(ModelManager& scene, const std::string& regionName) {
  const MapDetails& layout = DataManager::Instance().MapDetails;
  for (const auto& region : layout.UnlockRegionInfo) {
    if (region->RegionName != regionName) continue;
    // An unlocked region must have an entry here, even an empty one, as `at` throws otherwise.
    // Without a fitting waypoint the search runs out and the middle is taken.
    const auto& points = layout.MovePointDetails.at(regionName);
    for (auto point = points.rbegin(); point != points.rend(); ++point)
      if ((*point)->ModelType == static_cast<int>(NPCPointType::MovePoint)) return (*point)->StartPosition.front();
  }
  return scene.GetRegionCentreByName(regionName);
}

}  // namespace

void ModelManager::InitOffers() {
  _smallGameNeedTime = static_cast<float>(ToInt(ExcelDataHelper::Instance().GetValue("Cost", "4006", "numValue")));
  if (SmallGamesUsedUp()) SmallGameTimeSub = false;
  earningsChange =
      Pellmora::Asset::AssetManager::Instance().LoadAsset<Template>(GameConfigs::GetUIPath("EarningsChange"));
}

bool ModelManager::SmallGamesUsedUp() const {
  const GlobalDataManater& player = GlobalDataManater::Instance();
  // Reaching the number is enough: with "dayNum" 5, the fifth game uses up the day.
  return player.SmallGameTimes() >= ToInt(ExcelDataHelper::Instance().GetValue("Scene", player.m_mapId, "dayNum"));
}

void ModelManager::UpdateOffers() {
  if (TutorialManager::IsTutorial) return;
  // Time is added within the condition, so the wait stands still while SmallGameTimeSub is off.
  if (SmallGameTimeSub && (SmallGameWaitTime += Time::Delta()) > _smallGameNeedTime) {
    // Keeps what ran over: at 60.02 of 60 seconds the next wait starts with 0.02.
    SmallGameWaitTime -= _smallGameNeedTime;
    ShowSmallGameInScene();
  }
  if (StartChangeEarnings) ShowEarnings();
}

void ModelManager::ShowEarnings() {
  const std::shared_ptr<MapData> map = GlobalDataManater::Instance().GetCurMapData();
  const float changeEarnings = map->TotalIncome - map->EmployeePay;
  if (changeEarnings == nowEarnings) return;
  const Ref<Object> pages = Find("Canvas/ServiceUpManage/FunctionInterface");
  // While another page is open, nowEarnings stays as it is, so the change is noticed again later
  // and not lost.
  if (!pages || pages->ChildCount() > 0) return;
  if (changeEarnings > nowEarnings && earningsChange) {
    StartChangeEarnings = false;  // until the pop-up has ended
    const Ref<EarningsChange> shown = Instantiate(earningsChange->Root(), pages)->Get<EarningsChange>();
    // Must come before nowEarnings is overwritten: a rise from 100 to 130 passes 100 and 30. A
    // fall from 130 to 90 is just remembered, and the next rise counts from 90.
    shown->NowEarnings = nowEarnings;
    shown->AddEarnings = changeEarnings - nowEarnings;
  }
  nowEarnings = changeEarnings;
}

void ModelManager::ShowSmallGameInScene() {
  ExcelDataHelper& tables = ExcelDataHelper::Instance();
  const std::vector<const RowData*> regions = GameRegions();
  // The old marker stays, and the next try comes after another full wait, because UpdateOffers has
  // already taken this one off.
  if (regions.empty()) {
    LogError("所有开放区域中找不到有小游戏的区域");
    return;
  }
  const RowData* region = AnyOf(regions);
  const std::vector<RowData*> games = tables.GetRowList("GameGroup", "group", tables.GetValue(region, "game_group"));
  if (games.empty()) return;
  const std::string name = tables.GetValue(region, "area_id");
  Destroy(LastGameTip);
  LastGameTip = CreatTips(PlaceFor(*this, name), TipsType::SmallGame, name, tables.GetValue(AnyOf(games), "gameid"));
}

// The wait starts again from zero, without the surplus that UpdateOffers keeps. After the last
// game of the day the counting stops.
void ModelManager::SmallGameFinish() {
  SmallGameWaitTime = 0;
  Destroy(LastGameTip);
  if (SmallGamesUsedUp()) SmallGameTimeSub = false;
}
