#include <string>
#include <string_view>

#include "engine/drawing/camera.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "facilities/facility_pages.h"
#include "frame/buses/msg_dispatcher.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "ui/main_screen/service_up_manage.h"
#include "ui/page_frame.h"
#include "world/scene_helper.h"
#include "world/scene_tap.h"

using engine::Input;

namespace {

constexpr float kRayLength = 1000;

void OpenRegion(const std::string& region) {
  if (region == "manager_area")
    FacilitiesManagementInit(false);
  else
    GoodsPropertyInit(region);
}

// "roulette|CanBuild": the area and what its site shows.
void OpenSite(const std::string& site) {
  const size_t bar = site.find('|');
  if (bar == site.npos || site.find('|', bar + 1) != site.npos) return;
  const std::string_view state = std::string_view(site).substr(bar + 1);
  if (state == "Building" || state == "CanBuild" || state == "CanNotBuild")
    CreateBuildingOrBuildPage(site.substr(0, bar));
}

// "bar|3": where it is, and which.
void OfferGame(const std::string& marker) {
  const size_t bar = marker.find('|');
  if (bar != marker.npos) Send({SocketMessage::Net_RepairPipesGame, "0", marker.substr(bar + 1)});
}

}  // namespace

// Taps on the resort open what stands there; a press beside the interface closes the open panel, and Escape the page
// on top.
class SceneTaps final : public Component {
 public:
  void OnFrame() override {
    if (Input::KeyDown(engine::Key::Escape)) PageFrame::PressCross();
    if (Input::PointerDown() && !SceneHelper::IsPointerOnUI()) Press();
    if (tap_.Done() && wanted_ && PageFrame::OpenCode() == 0) Open();
  }

 private:
  void Press() {
    const Ref<PageFrame> top = PageFrame::Top();
    if (top && top->outside && !top->Opening()) top->Close();  // a double click opens it, too
    const Ref<engine::Camera> camera = engine::Camera::Main();
    wanted_ = camera && ServiceUpManage::instance->isKeyDown;
    if (wanted_) ray_ = camera->ScreenRay(Input::PointerPosition());
  }

  void Open() const {
    if (const Ref<Object> game = Under({"SmallGame"})) return OfferGame(game->Name());
    // Most of those who walk or drive have nothing to offer: the tap is for the place behind them.
    const Ref<Object> visitor = Under({"Water", "CarAndBoat"});
    if (visitor && visitor->Get("CallService")) return;  // a bubble, which hears its taps itself
    const std::string tag = visitor ? visitor->Tag() : "";
    if (tag == "VipCar" || tag == "Sponsor") return Fire("Msg_FindToGetEvent", {tag == "VipCar"});
    const Ref<Object> place = Under({"Region"});
    if (!place) return;
    if (place->Tag() == "Region")
      OpenRegion(place->Name());
    else
      OpenSite(place->Name());
  }

  Ref<Object> Under(std::initializer_list<std::string_view> layers) const {
    const auto hit = engine::Physics::RayCast(ray_.origin, ray_.direction, kRayLength, engine::Layers(layers));
    return hit ? hit->object : nullptr;
  }

  SceneTap tap_;
  bool wanted_ = false;  // when it began taps were taken
  engine::Ray ray_{};    // of the press: the map may have moved until the release
};
ENGINE_COMPONENT(SceneTaps);
