#include <cmath>

#include "engine/component.h"
#include "engine/names.h"
#include "frame/buses/delegete_manager.h"
#include "frame/tables/cs_extensions.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "staff/call_service.h"

namespace {

constexpr float kTurn = 90;       // degrees a second
constexpr double kLingers = 0.5;  // seconds, so that a double click doesn't go through to what is behind it
const std::string kWish = CSExtensions::EnumToString(EmployEvent::get_diamond);

bool Offered() { return Player().Today->FreeDiamondTimes == 0 && !Awaiting(SocketMessage::Net_FreeDiamon); }

}  // namespace

// The diamond of the day: it turns above somebody until the player takes it with a tap.
class FreeDiamond final : public Component {
 public:
  void Fields(engine::Fields& f) override { f("diamond", diamond_); }
  void OnCreate() override { DelegeteManager::AddEventListener(kWish, {this, &FreeDiamond::GetDiamond}); }
  void OnFrame() override {
    if (!diamond_) return;
    if (const bool shown = Offered() || Time::Now() < taken_ + kLingers; diamond_->Active() != shown) {
      diamond_->SetActive(shown);
      if (shown) diamond_->GetOrAdd<CallService>()->Init(this, EmployEvent::get_diamond);
    }
    diamond_->SetLocalRotation(engine::FromEuler({0, static_cast<float>(std::fmod(Time::Now() * kTurn, 360)), 0}));
  }

 private:
  void GetDiamond(EventData& /*data*/) {
    if (!Offered()) return;
    taken_ = Time::Now();
    Send({SocketMessage::Net_FreeDiamon, " "}, this, [](bool /*granted*/) {});
  }

  Ref<Object> diamond_;
  double taken_ = -kLingers;
};
ENGINE_COMPONENT(FreeDiamond);
