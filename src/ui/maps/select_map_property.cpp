/*
 * Lists the resorts the player can choose from and starts the move when one is picked. Maps builds
 * the entries from the Scene table: the regular maps, plus the activity's while it is open.
 * OnStart adds up the stars over them, and FillRow turns that sum and the map's own state into
 * what a row shows. A tap on a row's button leads to UpdateMapManager::ChangeScene.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "frame/tables/extension_string.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "frame/tables/row.h"
#include "player/activity_map.h"
#include "player/card_collection.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "rules/activity_calendar.h"
#include "rules/cost.h"
#include "rules/day_income.h"
#include "rules/stars.h"
#include "ui/main_screen/main_button.h"
#include "ui/main_screen/service_up_manage.h"
#include "ui/maps/update_map_manager.h"
#include "ui/page.h"

namespace {

constexpr int kFirstActivity = 100;

struct Map {
  std::string id, picture, title, describe;
  int order = 0;         // 0: of the limited-time activity, without stars
  int stars_needed = 0;  // on all maps together
};

// The limited-time activity's, while it can be entered; else empty.
std::string ActivityMap() {
  const Row activity("ActivityCasino", ServiceUpManage::instance->curActivity);
  const int64_t now = Player().GetCurServerTimeStamp();
  // Empty matches no limited map's id in Maps, so outside the activity's dates none of those is
  // listed.
  return DatesOf(activity, now).OpenAt(now) ? activity.Text("open_scene") : "";
}

// In the order in which the player opens them, after that of the activity.
std::vector<Map> Maps() {
  const std::string& language = LocalizationManager::Instance().LanguageName();
  const std::string activity = ActivityMap();
  std::vector<Map> maps;
  for (const Row& row : Rows("Scene")) {
    const bool limited = ToInt(row.Id()) >= kFirstActivity;
    if (limited && row.Id() != activity) continue;
    const Row words = Row::With("Launguage", {{"name", row.Text("name")}});
    Map map{row.Id(), row.Text("map_icon"), words.Text(language), words.Text("desc_" + language)};
    if (!limited) {
      map.order = row.Int("scene_order");
      map.stars_needed = StarsNeeded(row);
    }
    maps.push_back(std::move(map));
  }
  // Order 0 puts the activity's map first; maps of equal order keep that of the table.
  std::ranges::stable_sort(maps, {}, &Map::order);
  return maps;
}

std::string Clock(int seconds) {
  return fmt::format("{:02}:{:02}:{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

// Constructing this global registers the button, so that UiMainInterface finds it in
// MainButton::All.
const MainButton kButton("SelectMapButton", {.page = "selectmapproperty"});

}  // namespace

// The choice among the player's resorts, with what opens the next one.
class SelectMapProperty final : public Page {
 public:
  void OnStart() override {
    const GlobalDataManater& player = Player();
    const std::vector<Map> maps = Maps();
    int stars = 0;
    for (const Map& map : maps) stars += map.order == 0 ? 0 : player.GetMapData(map.id)->StarNum;
    Text("starRatioText", fmt::format("{}/{}", stars, kStarsOfMap * player.CurMapNum()));
    Click("closeBtn", [this] { Close(); });
    List("Maps", "SelectMapItem", maps, [stars](const Widgets& row, const Map& map) { FillRow(row, map, stars); });
    if (ServiceUpManage::instance) ServiceUpManage::instance->SetDownloadWindowOrder(1);
  }
  void OnDestroy() override {
    if (ServiceUpManage::instance) ServiceUpManage::instance->SetDownloadWindowOrder(0);
  }

 private:
  static void FillRow(const Widgets& row, const Map& map, int stars) {
    const GlobalDataManater& player = Player();
    const auto state = player.GetMapData(map.id);
    // Stars can open a map that is not unlocked yet: with 12 stars and 10 needed the button
    // appears and reads OpenMap. The activity's map needs 0 and is therefore open whenever it is
    // listed.
    const bool here = map.id == player.m_mapId, open = here || state->IsUnLock || stars >= map.stars_needed;
    // Away from an activity map, its unlocked state counts only until ActivityCloses; from then on
    // the button reads OpenMap again. Regular maps have no such limit. The clock is read inside
    // the lambda, because the button's text still calls it after FillRow has returned.
    const auto has_begun = [state, regular = here || map.order > 0] {
      return state->IsUnLock && (regular || Player().GetCurServerTimeStamp() < ActivityCloses(*state));
    };
    const bool begun = has_begun();
    row.Picture("mapIco", map.picture);
    row.Enable("mapIco", open);
    row.Text("titleText", map.title);
    row.Text("describeText", map.describe);
    row.Show("sceleImage", here);
    row.Show("askTextParent", !open);
    row.Text("askSumText", std::to_string(map.stars_needed));
    row.Show("starLevel", open && map.order > 0);
    for (int star = 1; star <= kStarsOfMap; ++star)
      row.Show(fmt::format("starLevel/Star{}", star), star <= state->StarNum);
    row.Show("greenBackImage", begun);
    row.Text("greenBackText", CashText(state->CashNum));
    row.Show("selectButton", open && !here);
    row.LiveText("selectButton", [has_begun] { return UIText(has_begun() ? "GoTo" : "OpenMap"); });
    // The id is copied, since the list behind map is local to OnStart.
    row.Click("selectButton", [id = map.id] { UpdateMapManager::Instance().ChangeScene(id); });
    row.Show("lockAndTimeTf", begun && !here);
    ShowTimeAway(row, map, *state);
  }

  // How long the map still earns while the player is elsewhere.
  static void ShowTimeAway(const Widgets& row, const Map& map, const MapData& state) {
    const GlobalDataManater& player = Player();
    const int limit =
        LongestAway(Cost(cost::kLongestAway), player.HiredManager(ManagerType::offlineType),
                    [&](float time, CardEffect kind) { return player.Cards->GetCardValue("", time, map.id, {kind}); });
    // The end is fixed once: with a limit of 7200 seconds and 1800 already away it lies 5400
    // ahead, and the text starts at 01:30:00. Rounding up keeps 00:00:01 for the last fraction,
    // and max stops the clock at zero.
    const double end = Time::Real() + limit - state.OfflineSeconds();
    row.LiveText("timeText", [end] { return Clock(std::max(0, static_cast<int>(std::ceil(end - Time::Real())))); });
  }
};
ENGINE_COMPONENT(SelectMapProperty);
