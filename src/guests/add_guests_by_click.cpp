#include <fmt/format.h>

#include <algorithm>

#include "engine/assets/settings.h"
#include "engine/ui/fade_group.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/define.h"
#include "frame/first_time.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/row.h"
#include "guests/director/guest_director.h"
#include "guests/visits/custom_base.h"
#include "net/whole.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "player/horn_data.h"
#include "player/kinds/custom_type.h"
#include "player/requests.h"
#include "rules/cost.h"
#include "rules/protocol.h"
#include "ui/finger.h"
#include "ui/page.h"
#include "world/camera_controller.h"
#include "world/data_area_manager.h"
#include "world/points/point_manager.h"

// The horn beside the main screen: enough taps call a guest. Each guest takes one unit of the meter below, which
// refills with time; an empty one brings an offer that fills it and makes it refill faster for a while.
class AddGuestsByClick : public Component, public MsgListener, public Widgets {
 public:
  void OnCreate() override {
    SetRoot(object());
    taps_needed_ = Cost(cost::kHornTaps);
    units_ = Cost(cost::kHornGuests);
    unit_ = Cost(cost::kHornUnit);
    boost_ = Cost(cost::kHornBoost);
    boosted_unit_ = Cost(cost::kHornBoostUnit);
    offers_ = Cost(cost::kHornOffers);
    fade_ = Get<engine::FadeGroup>();
    meter_ = FullMeter() - static_cast<float>(Times(Player().Horn->HornClickCount, unit_));
    Click("HornButton", [this] { ClickHornButton(); });
    LiveFill("HornSlider", [this] { return shown_taps_ / static_cast<float>(std::max(taps_needed_, 1)); });
    LiveFill("CountSlider", [this] { return meter_ / std::max(FullMeter(), 1.f); });
    ShowWhile("TimeBG", [this] { return BoostLeft() > 0; });
    LiveText("TimeText", [this] {
      const int left = BoostLeft();
      return fmt::format("{:02}:{:02}:{:02}", left / 3600, left / 60 % 60, left % 60);
    });
    On("Msg_AddGuestsByClick", [this](const Values& args) { OnAnswer(ToInt(args.at(0).ToText())); });
  }

  void OnStart() override {
    if (!engine::Settings::Has("FirstHornKing")) Pointing::ShowFinger(Named("HornButton"));
  }

  void OnFrame() override {
    const float seconds = Time::Delta();
    const float alpha = fade_->Alpha();
    if (bright_ > 0) fade_->SetAlpha(std::min(alpha + seconds * 5, 1.f));
    if (bright_ <= 0 && alpha > 0.5f) fade_->SetAlpha(alpha - seconds);
    bright_ = std::max(bright_ - seconds, 0.f);
    shown_taps_ = std::min(shown_taps_ + seconds * 8, static_cast<float>(taps_));
    Refill(seconds);
  }

 private:
  static void Ask(const char* what) { Send({SocketMessage::Net_AddGuestsByClick, what}); }
  float FullMeter() const { return static_cast<float>(units_ * unit_); }
  int BoostLeft() const { return Minus(Plus(Player().Horn->HornADTime, boost_), Player().GetCurServerTimeStamp()); }

  void ClickHornButton() {
    bright_ = 3;
    if (FirstTime("FirstHornKing")) Pointing::HideFinger();
    if (Player().Horn->HornClickCount < units_) {
      if (taps_ < taps_needed_)
        ++taps_;
      else
        Ask("1");
    } else if (Player().Today->HornKingTimes >= offers_) {
      Fire("Msg_Tips", {UIText("HornUsedUp")});
    } else {
      Page::Open("HornOffer");
    }
  }

  // A unit takes less time during a boost; the server hears of each.
  void Refill(float seconds) {
    const bool boost = boosted_unit_ > 0 && BoostLeft() > 0;
    meter_ = std::min(meter_ + seconds * static_cast<float>(boost ? unit_ / boosted_unit_ : 1), FullMeter());
    waited_ = Player().Horn->HornClickCount > 0 ? waited_ + seconds : 0;
    if (waited_ <= static_cast<float>(boost ? boosted_unit_ : unit_)) return;
    waited_ = 0;
    Ask("3");
  }

  // Up to 19 it is the number of units in use, and a guest comes; beyond 20 the time when a boost began.
  void OnAnswer(int value) {
    if (value < 1 || value == 20) return;
    taps_ = 0;
    shown_taps_ = 0;
    if (value < 20) {
      meter_ = FullMeter() - static_cast<float>(value * unit_);
      CallGuest();
    } else {
      meter_ = FullMeter();
    }
  }

  static void CallGuest() {
    const std::string& map = Player().m_mapId;
    using Area = DataAreaManager::RegionId;
    const Ref<Object> point =
        map == Define::LevelKey::level_5
            ? PointManager::GetMovePointByName(Area::sponsor_car, "sponsor_car00")
            : PointManager::GetMovePointByName(Area::other, map == Define::LevelKey::level_1 ? "other110" : "other00");
    const Ref<Object> director = Find("NPCManager");
    if (!director || !point) return;
    const Ref<CustomBase> guest = director->Get<GuestDirector>()->Entrance(CustomType::normalGambler, point);
    if (guest) CameraController::Instance->SetTargetPos(guest->object()->Position(), 0, {}, true);
  }

  int taps_needed_ = 0, units_ = 0;
  int unit_ = 0, boosted_unit_ = 0;  // seconds to refill one
  int boost_ = 0;                    // seconds
  int offers_ = 0;                   // a day
  Ref<engine::FadeGroup> fade_;
  int taps_ = 0;
  float shown_taps_ = 0;
  float meter_ = 0;   // seconds
  float waited_ = 0;  // seconds since the server heard of a unit
  float bright_ = 2;  // seconds before it fades
};
ENGINE_COMPONENT(AddGuestsByClick);
