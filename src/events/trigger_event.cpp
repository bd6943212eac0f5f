#include "engine/ui.h"
#include "events/visitor.h"
#include "frame/lessons.h"
#include "frame/sound/audio_mannager.h"
#include "frame/tables/row.h"
#include "guests/vehicles/car_base.h"
#include "player/global_data_manater.h"
#include "ui/finger.h"
#include "ui/page.h"
#include "ui/ui_data_manager.h"
#include "world/camera_controller.h"
#include "world/parameters.h"

namespace {

constexpr float kSpeed = 1100;  // units a second, of a bubble
constexpr float kGap = 12;
constexpr float kEmptied = 0.1f;  // share of the guests that the resort takes; fewer are no crowd any more

struct Look {
  const char *sound, *picture, *effect;
};
constexpr Look kLooks[] = {{"events_zzs_appear", "icon_zjm_sjsj_01", "EFF_zanzhushang"},
                           {"events_vip_appear", "icon_zjm_sjsj_02", "EFF_VIPpaoche"},
                           {"events_tourists_appear", "icon_zjm_sjsj_03", "EFF_dabache"},
                           {"events_clearance_appear", "icon_zjm_sjsj_05", "EFF_lvjiantou"}};

}  // namespace

// Announces a visitor at the edge of the main screen. A tap on it, or on the visitor, leads there and opens the offer.
// Given: the kind, and the guest or vehicle that waits.
class TriggerEvent final : public Page {
 public:
  void OnStart() override {
    kind_ = Given<Visitor>(0);
    who_ = Given<Ref<Object>>(1);
    const Look& look = kLooks[static_cast<int>(kind_)];
    Picture("ico", look.picture);
    Put(look.effect, Named("ico"));
    ShowVisitor(Named("role"), kind_, who_);
    AudioMannager::Instance().PlaySound(look.sound);
    Click("", [this] { Open(); });
    On("Msg_FindToGetEvent", [this](const Values& args) {
      if (kind_ == (args.at(0).As<bool>() ? Visitor::Vip : Visitor::Sponsor)) Open();
    });
    Rect().SetAnchoredPosition(Place() - Vec2(Rect().Size().x + kGap, 0));
  }

  void OnFrame() override {
    gone_ = gone_ || (there_ && Gone());
    const Vec2 to = Place() - Vec2(gone_ ? Rect().Size().x + 4 * kGap : 0, 0);
    const Vec2 at =
        engine::MoveTowards(Vec3(Rect().AnchoredPosition(), 0), Vec3(to, 0), kSpeed * Time::UnscaledDelta());
    Rect().SetAnchoredPosition(at);
    if (at != to) return;
    if (gone_) return Destroy(object());
    if (!std::exchange(there_, true)) PointOut();
  }

 private:
  engine::Rect& Rect() const { return *engine::Rect::Of(object()); }
  Vec2 Place() const { return {0, -static_cast<float>(object()->SiblingIndex()) * (Rect().Size().y + kGap)}; }

  // Nobody is there to answer any more.
  bool Gone() const {
    if (kind_ == Visitor::Crowd)
      return static_cast<float>(Parameters::CURRENT_LINGER_NUM) <=
             kEmptied * static_cast<float>(Parameters::RECEPTION_NUM);
    if (kind_ == Visitor::Bus) return false;
    const Ref<CarBase> vehicle = who_ ? who_->Get<CarBase>() : nullptr;
    return !who_ || !who_->ActiveInScene() || (vehicle && vehicle->Leaving());
  }

  // The first one of each kind.
  void PointOut() const {
    bool& first = UiDataManager::Instance().playerSaveData.eventFirstEnter.at(static_cast<size_t>(kind_));
    if (!first || Lessons::IsTutorial || Pointing::IsShowingFinger()) return;
    first = false;
    UiDataManager::Instance().SaveDataToSettings();
    Pointing::ShowFinger(object());
  }

  void Open() {
    if (gone_ || !Page::Open("promptDialogBox", {kind_, who_})) return;  // waits while another page is open
    CameraController& camera = *CameraController::Instance;
    if (who_) camera.SetTargetPos(who_->Position(), 0, {}, true);
    if (kind_ == Visitor::Crowd) camera.LookRegionWithoutSize(Row("Scene", Player().m_mapId).Text("chipAction_area"));
    Destroy(object());
  }

  Visitor kind_{};
  Ref<Object> who_;
  bool there_ = false, gone_ = false;
};
ENGINE_COMPONENT(TriggerEvent);
