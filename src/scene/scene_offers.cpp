#include <algorithm>

#include "frame/buses/msg_listener.h"
#include "frame/copy.h"
#include "frame/game_configs.h"
#include "frame/lessons.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/row.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/region_data.h"
#include "rules/cost.h"
#include "rules/protocol.h"
#include "ui/page.h"
#include "world/layout/data_manager.h"
#include "world/models/model_manager.h"
#include "world/probability_util.h"

namespace {

// Finished regions of the map that have mini-games.
std::vector<Row> GameRegions() {
  const GlobalDataManater& player = Player();
  std::vector<Row> areas = Rows("SceneArea", "scene_id", player.m_mapId);
  std::erase_if(areas, [map = player.GetCurMapData()](const Row& area) {
    const std::shared_ptr<RegionData> region = map->Region(area.Id());
    return area.Int("game_group") <= 0 || !region || !region->IsBuilded || !region->Built();
  });
  return areas;
}

// The last place where people stand in the region, else its middle.
Vec3 PlaceFor(const std::string& regionName) {
  const MapDetails& layout = DataManager::Instance().MapDetails;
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

// Where pages open; null when there is none.
Ref<Object> Pages() { return Find("FunctionInterface"); }

bool PageIsOpen() {
  const Ref<Object> pages = Pages();
  return !pages || pages->ChildCount() > 0;
}

// On a map that the player has, up to the current one.
bool HoldsAStar() {
  const GlobalDataManater& player = Player();
  return std::ranges::any_of(player.m_mapDataDic, [last = ToInt(player.m_mapId)](const auto& map) {
    return !map->IsActivityScene && ToInt(map->MapId) <= last && map->StarNum > 0;
  });
}

}  // namespace

// The small offers over a map, in the version with ads: the marker of a mini-game, which moves from region to region,
// the pop-up that shows a rise of the income, and the horn that calls guests.
class SceneOffers final : public Component, public MsgListener {
 public:
  void OnStart() override {
    if (!GameConfigs::ADVersion) return SetEnabled(false);
    pause_ = static_cast<float>(Cost(cost::kSmallGamePause));
    On("Msg_LoadingMapFinish", [this](const Values&) {
      shown_income_ = NetIncome();
      in_map_ = true;
    });
    On("Msg_updateMapValue", [this](const Values& args) {
      if (args.at(0).ToText() == SocketMessage::Net_RepairPipesFinish) EndGame();
    });
  }

  void OnFrame() override {
    if (Lessons::IsTutorial) return;
    if ((waited_ += Time::Delta()) > pause_) {
      waited_ -= pause_;
      if (!GamesUsedUp()) OfferGame();
    }
    if (in_map_ && !rise_) ShowRise();
    if (!has_horn_ && HoldsAStar() && !PageIsOpen()) PlaceHorn();
  }

 private:
  static bool GamesUsedUp() {
    const GlobalDataManater& player = Player();
    return player.Today->SmallGameTimes() >= Row("Scene", player.m_mapId).Int("dayNum");
  }

  // One at a time: a new one takes the place of the last.
  void OfferGame() {
    const Row region = ProbabilityUtil::OneOf(GameRegions());
    if (!region) return LogInfo("所有开放区域中找不到有小游戏的区域");
    const Row game = ProbabilityUtil::OneOf(Rows("GameGroup", "group", region.Text("game_group")));
    if (!game) return;
    const std::string& name = region.Text("area_id");
    Destroy(marker_);
    marker_ = ModelManager::Instance->CreatTips(PlaceFor(name), TipsType::SmallGame, name, game.Text("gameid"));
  }

  void EndGame() {
    Player().IsOpenSmallGame = false;
    waited_ = 0;
    Destroy(marker_);
  }

  void ShowRise() {
    const float income = NetIncome();
    if (income == shown_income_ || PageIsOpen()) return;
    if (income > shown_income_) rise_ = Page::Put("EarningsChange", Pages(), {shown_income_, income - shown_income_});
    shown_income_ = income;
  }

  void PlaceHorn() {
    has_horn_ = true;
    // Pages cover it.
    if (const Ref<Object> horn = Copy("AddGuestsByClick", Find("Canvas"))) horn->SetSiblingIndex(0);
  }

  bool in_map_ = false;
  float waited_ = 0, pause_ = 15;  // seconds
  Ref<Object> marker_;             // of the mini-game
  float shown_income_ = 0;         // of a game day
  Ref<Object> rise_;               // the pop-up, until it has ended
  bool has_horn_ = false;
};
ENGINE_COMPONENT(SceneOffers);
