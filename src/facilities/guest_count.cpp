#include "engine/motion/tween.h"
#include "engine/ui.h"
#include "facilities/facility_pages.h"
#include "frame/buses/msg_listener.h"
#include "frame/lessons.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "rules/day_income.h"
#include "ui/main_screen/service_up_manage.h"
#include "ui/main_screen/ui_main_interface.h"
#include "ui/page_frame.h"

namespace {

constexpr float kAcknowledged = 30;  // seconds without the hint after a tap

}  // namespace

// Guests in the house and how many it takes. While more than half of it is empty a sign asks for attention; a tap leads
// to where guests arrive, and where more of them can be let in.
class GuestCount final : public Page {
 public:
  void OnStart() override {
    On("Msg_UpdateInsideCustomNum", [this](const Values& args) { inside_ = ToInt(args.at(0).ToText()); });
    On("Msg_UpdateUsedRoomNum", [this](const Values& args) { in_rooms_ = kSeatsOfARoom * ToInt(args.at(0).ToText()); });
    LiveText("receptionValText", [this] { return UiMainInterface::Share(Guests(), All(), Guests() <= 0.6f * All()); });
    ShowWhile("hintIco", [this] { return Lacking() && !Acknowledged(); });
    engine::Tween::Fade(Child("hintIco")->Get<engine::Graphic>(), 0.7f, 0.4f).Loops(-1, engine::Loop::YoYo);
    Click("", [this] { ShowArrival(); });
  }

 private:
  int Guests() const { return inside_ + in_rooms_; }
  static int All() { return Player().GetCurMapData()->CurrentCapacity; }
  bool Lacking() const { return !Lessons::IsTutorial && Guests() <= All() / 2; }
  bool Acknowledged() const { return Time::Now() < tapped_ + kAcknowledged; }

  void ShowArrival() {
    if (!ServiceUpManage::instance->isKeyDown || PageFrame::OpenCode() != 0 || !Lacking() || Acknowledged()) return;
    tapped_ = Time::Now();
    PositionAreaGoto(Row("Scene", Player().m_mapId).Text("parking"));
  }

  int inside_ = 0, in_rooms_ = 0;
  double tapped_ = -1000;
};
ENGINE_COMPONENT(GuestCount);
