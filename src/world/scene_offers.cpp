/*
 * Runs three offers over a map from one frame callback. A timer puts a mini-game marker into a
 * random finished region, a net income above the last shown one brings up a pop-up, and a horn is
 * added once when the player holds a star. MapIsReady takes the first income to compare with and
 * switches the comparison on. An open page holds back the pop-up and the horn but not the marker,
 * and the frame callback does nothing during the tutorial.
 */
#include "world/scene_offers.h"

#include <algorithm>

#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"
#include "frame/lessons.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/region_data.h"
#include "rules/cost.h"
#include "world/earnings_change.h"
#include "world/layout/data_manager.h"
#include "world/models/model_manager.h"
#include "world/probability_util.h"

ENGINE_COMPONENT(SceneOffers);

using Pellmora::Asset::AssetManager;

namespace {

// Finished regions of the map that have mini-games.
std::vector<Row> GameRegions() {
  const GlobalDataManater& player = Player();
  std::vector<Row> areas = Rows("SceneArea", "scene_id", player.m_mapId);
  // A region that the player's map doesn't hold counts as unfinished, so the pointer is tested
  // before its fields are read.
  std::erase_if(areas, [map = player.GetCurMapData()](const Row& area) {
    const std::shared_ptr<RegionData> region = map->Region(area.Id());
    return area.Int("game_group") <= 0 || !region || !region->IsBuilded || !region->Built();
  });
  return areas;
}

// The last place where people stand in the region, else its middle.
Vec3 PlaceFor(const std::string& regionName) {
  const MapDetails& layout = DataManager::Instance().MapDetails;
  // Only an unlocked region is looked up with at(), which needs an entry for the name.
  if (std::ranges::count(layout.UnlockRegionInfo, regionName, &RegionInfo::RegionName) > 0) {
    const auto& points = layout.MovePointDetails.at(regionName);
    for (auto point = points.rbegin(); point != points.rend(); ++point)
      if ((*point)->ModelType == static_cast<int>(NPCPointType::MovePoint)) return (*point)->StartPosition.front();
  }
  return ModelManager::Instance->GetRegionCentreByName(regionName);
}

float NetIncome() {
  const std::shared_ptr<MapData> map = Player().GetCurMapData();
  return map->TotalIncome - map->EmployeePay;
}

bool PageIsOpen() {
  const Ref<Object> pages = engine::Find("Canvas/ServiceUpManage/FunctionInterface");
  // A canvas without this object counts as an open page, so nothing is put into a place that isn't
  // there.
  return !pages || pages->ChildCount() > 0;
}

// On a map that the player has, up to the current one.
bool HoldsAStar() {
  const GlobalDataManater& player = Player();
  return std::ranges::any_of(player.m_mapDataDic, [last = ToInt(player.m_mapId)](const auto& map) {
    // The ids are compared as numbers, since as text "10" would come before "9".
    return !map->IsActivityScene && ToInt(map->MapId) <= last && map->StarNum > 0;
  });
}

}  // namespace

void SceneOffers::OnCreate() { Instance = this; }

void SceneOffers::OnStart() {
  game_pause_ = static_cast<float>(Cost(cost::kSmallGamePause));
  games_come_ = !SmallGamesUsedUp();
  earnings_change_ = AssetManager::Instance().LoadAsset<Template>(GameConfigs::GetUIPath("EarningsChange"));
}

void SceneOffers::MapIsReady() {
  now_earnings_ = NetIncome();
  StartChangeEarnings = true;
}

void SceneOffers::OnFrame() {
  if (Lessons::IsTutorial) return;
  if (games_come_ && (game_waited_ += Time::Delta()) > game_pause_) {
    // The excess is kept: with a pause of 15 and 15.02 waited, 0.02 counts towards the next
    // marker.
    game_waited_ -= game_pause_;
    ShowSmallGameInScene();
  }
  if (StartChangeEarnings) ShowEarnings();
  if (!has_horn_king_ && HoldsAStar() && !PageIsOpen()) PlaceHorn();
}

bool SceneOffers::SmallGamesUsedUp() const {
  const GlobalDataManater& player = Player();
  return player.SmallGameTimes() >= Row("Scene", player.m_mapId).Int("dayNum");
}

void SceneOffers::ShowSmallGameInScene() {
  const Row region = ProbabilityUtil::OneOf(GameRegions());
  if (!region) return LogInfo("所有开放区域中找不到有小游戏的区域");
  const Row game = ProbabilityUtil::OneOf(Rows("GameGroup", "group", region.Text("game_group")));
  // Both draws come before the old marker is destroyed, so it stays when no new game is found.
  if (!game) return;
  const std::string& name = region.Text("area_id");
  Destroy(last_game_);
  last_game_ = ModelManager::Instance->CreatTips(PlaceFor(name), TipsType::SmallGame, name, game.Text("gameid"));
}

void SceneOffers::SmallGameFinish() {
  game_waited_ = 0;
  Destroy(last_game_);
  // The player's count is read here, so the game just played must already be counted for the
  // markers to end now.
  if (SmallGamesUsedUp()) games_come_ = false;
}

void SceneOffers::ShowEarnings() {
  const float changeEarnings = NetIncome();
  // While a page is open the old value stays, so rises add up: from 100 to 120 to 150 gives one
  // pop-up of 50. A fall is taken over without one.
  if (changeEarnings == now_earnings_ || PageIsOpen()) return;
  if (changeEarnings > now_earnings_ && earnings_change_) {
    StartChangeEarnings = false;  // until the pop-up has ended
    const Ref<Object> pages = engine::Find("Canvas/ServiceUpManage/FunctionInterface");
    const Ref<EarningsChange> shown = Instantiate(earnings_change_->Root(), pages)->Get<EarningsChange>();
    shown->NowEarnings = now_earnings_;
    shown->AddEarnings = changeEarnings - now_earnings_;
  }
  now_earnings_ = changeEarnings;
}

void SceneOffers::PlaceHorn() {
  // Set before loading, so that a template that can't be loaded isn't asked for again in each
  // frame.
  has_horn_king_ = true;
  const auto original = AssetManager::Instance().LoadAsset<Template>(GameConfigs::GetUIPath("AddGuestsByClick"));
  if (!original) return;
  const Ref<Object> horn = Instantiate(original->Root(), engine::Find("Canvas"));
  horn->SetSiblingIndex(0);  // pages cover it
}
