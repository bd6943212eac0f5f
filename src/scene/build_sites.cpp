/*
 * Works out afresh which areas of the current map can be built next and marks them in the scene
 * and on the main screen. Show goes through the SceneArea table, compares prices and oxygen with
 * what the map has, and hands the results to ModelManager and the main interface. It runs once at
 * the start and then on messages; in_map_ holds back updates between leaving a scene and the next
 * finished load.
 */
#include <algorithm>

#include "facilities/area.h"
#include "frame/buses/msg_listener.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "ui/main_screen/service_up_manage.h"
#include "ui/main_screen/ui_main_interface.h"
#include "world/models/model_manager.h"

namespace {

constexpr size_t kShownSites = 2;

struct Site {
  std::string area;
  float price = 0;  // without the player's cards
};

}  // namespace

// Shows what can be built next: a marker over the manager, and the two cheapest sites.
class BuildSites final : public Component, public MsgListener {
 public:
  void OnStart() override {
    On("Msg_LoadingMapFinish", [this](const Values&) {
      in_map_ = true;
      Show();
    });
    On("Msg_changeScene", [this](const Values&) { in_map_ = false; });
    for (const char* change : {"Msg_updateMapValue", "Msg_BackFromAway"})
      On(change, [this](const Values&) {
        if (in_map_) Show();
      });
    StartTask(ShowFirst());
  }

 private:
  // The map's first picture shows them already, a frame before everybody hears that it is ready.
  static Task ShowFirst() {
    co_await engine::EndOfFrame();
    Show();
  }

  static void Show() {
    const std::shared_ptr<MapData> map = Player().GetCurMapData();
    const auto affordable = [&](float price, const std::string& area) {
      return map->CashNum >= price && map->FreeOxygen() >= AreaOf(area).oxygen;
    };
    std::vector<Site> sites;
    for (const Row& row : Rows("SceneArea", "scene_id", Player().m_mapId))
      if (row.Int("area_type") != 0 && !map->ContrainRegion(row.Id()))
        sites.push_back({row.Text("area_id"), row.Float("price")});
    // Asked of all sites before the list is cut: when the two cheapest need too much oxygen, a
    // dearer one can still switch the marker and the red dot on.
    const bool any = std::ranges::any_of(sites, [&](const Site& site) { return affordable(site.price, site.area); });
    ModelManager& scene = *ModelManager::Instance;
    scene.CreatTips("manager_area", TipsType::Danger, any);
    if (const Ref<UiMainInterface> main = ServiceUpManage::instance->uiMainInterface) main->SetRedDotActive(any, 1);

    // Stable, so that sites of equal price stay in the order of the table.
    std::ranges::stable_sort(sites, {}, &Site::price);
    // Without the check, resize would add nameless sites to a list of one or none.
    if (sites.size() > kShownSites) sites.resize(kShownSites);
    for (const Site& site : sites)
      scene.ChangeRegionBuildType(site.area, affordable(AreaOf(site.area).buildPrice, site.area)
                                                 ? RegionBuildType::CanBuild
                                                 : RegionBuildType::CanNotBuild);
  }

  bool in_map_ = false;
};
ENGINE_COMPONENT(BuildSites);
