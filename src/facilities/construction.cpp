#include <fmt/format.h>

#include "engine/drawing/text_mesh.h"
#include "facilities/area.h"
#include "facilities/facility_pages.h"
#include "frame/buses/delegete_manager.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/buses/msg_listener.h"
#include "frame/lessons.h"
#include "frame/sound/audio_mannager.h"
#include "frame/tables/extension_string.h"
#include "player/item_data.h"
#include "player/kinds/employee_type.h"
#include "player/map_data.h"
#include "ui/page.h"
#include "world/data_area_manager.h"
#include "world/layout/data_manager.h"
#include "world/map_rules.h"
#include "world/models/model_manager.h"
#include "world/scene_helper.h"

namespace {

void ShowLack(const AreaEmployeeAttribute& area) {
  if (ModelManager::Instance && area.LacksStaff())
    ModelManager::Instance->CreatTips(area.areaName, TipsType::Hire, true);
}

// Whether the lounge has all its hostesses.
void TellOfHostesses() {
  const AreaEmployeeAttribute lounge = AreaOf(DataAreaManager::RegionId::service_table);
  const int full = lounge.haveDayShiftSum >= lounge.needDayShiftMaxSum ? 1 : 0;
  if (lounge.Owned()) Fire("Msg_BunnyGirlState", {full});
}

// Cards make areas cheaper than their boards were painted; what is paid needs no board.
void PaintPrices() {
  for (const AreaKind& kind : AreaKinds()) {
    for (const std::string& name : kind.areas) {
      const Ref<Object> board = Find("Jingpai_" + name);
      if (!board) continue;
      const AreaEmployeeAttribute area = AreaOf(name);
      board->SetActive(!area.Owned());
      board->Find("Price")->Get<engine::TextMesh>()->SetText(map_rules::ShortPrice(area.buildPrice));
    }
  }
}

}  // namespace

// Builds what the server says is built: raised facilities, finished areas with the staff that waited for them, and the
// clock over each building site.
class Construction final : public Component, public MsgListener {
 public:
  void OnStart() override {
    On("Msg_upgradeSuccess",
       [](const Values& args) { Upgrade(args.at(0).As<std::string>(), *args.at(1).As<std::shared_ptr<ItemData>>()); });
    On("Msg_unlockRegionSuccess", [this](const Values& args) {
      AudioMannager::Instance().PlaySound("build_success");
      const std::string area = args.at(0).As<std::string>();
      if (args.at(1).As<double>() > 0)
        Begin(area);
      else
        Finish(area);
    });
    On("Msg_employSuccess", [](const Values& args) {
      const AreaEmployeeAttribute area = AreaOf(args.at(0).As<std::string>());
      if (ModelManager::Instance) ModelManager::Instance->CreatTips(area.areaName, TipsType::Hire, area.LacksStaff());
      TellOfHostesses();
    });
    On("Msg_UpdateCardData", [this](const Values&) { Later(0.2f, PaintPrices); });  // its effects come with it
    On("Msg_LoadingMapFinish", [](const Values&) {
      PaintPrices();
      TellOfHostesses();
      for (const AreaKind& kind : AreaKinds()) {
        for (const std::string& name : kind.areas) {
          const AreaEmployeeAttribute area = AreaOf(name);
          ShowLack(area);
          if (area.BeingBuilt()) ShowClock(name);
        }
      }
    });
  }

 private:
  static void Upgrade(const std::string& area, const ItemData& now) {
    AudioMannager::Instance().PlaySound("ui_count_resource");
    const auto& regions = DataManager::Instance().MapDetails.MapItemDetails;
    const auto items = regions.find(area);
    const size_t place = ToInt(now.Id) % 100;
    if (items == regions.end() || place >= items->second.size()) return;
    // Each level puts a new record in place of the old one, so it is looked up anew.
    while (items->second[place]->ModelLevel < now.Level &&
           !DataManager::Instance().GetModelUpgradeID(items->second[place], true, 1, false).empty()) {
    }
    if (!Page::IsOpen("GoodsProperty")) SceneHelper::Instance().DisableHightLight();  // closed before the answer came
    ShowLack(AreaOf(area));                                                           // there may be a new table
  }

  void Begin(const std::string& area) {
    DataManager::Instance().UnlockRegion(area);  // its site shows that somebody works there
    PaintPrices();
    Later(0.2f, [area] { ShowClock(area); });
  }

  void Finish(const std::string& name) {
    Lessons::Tell("Msg_TutorialClickBuildBtn");
    ThrowRibbons();
    const AreaEmployeeAttribute area = AreaOf(name);
    ShowLack(area);
    DataManager::Instance().UnlockRegion(name);
    Later(0.2f, [area] { CallStaff(area); });
  }

  // Whom the player has hired meanwhile.
  static void CallStaff(const AreaEmployeeAttribute& area) {
    if (area.staff_type.empty()) return;
    const auto kind = ExtensionString::StringToEnum<EmployeeType>(area.staff_type);
    if (area.haveDayShiftSum > 0) DelegeteManager::DispatchEvent("on_employ", kind, WorkType::daytime, area.areaName);
    if (area.haveNightShiftSum > 0) DelegeteManager::DispatchEvent("on_employ", kind, WorkType::night, area.areaName);
  }

  static void ShowClock(const std::string& area) {
    const Ref<Object> layer = Find("ServiceUpManage");
    if (!layer || !Find(area + "|Building") || layer->Find(area)) return;
    const Ref<Object> clock = Page::Put("superpositionEarnings", layer, {area});
    clock->SetName(area);
    clock->SetSiblingIndex(0);  // beneath the pages
  }
};
ENGINE_COMPONENT(Construction);
