#include <algorithm>

#include "engine/names.h"
#include "player/global_data_manater.h"

namespace {

constexpr float kHaste = 4;  // share of the minutes it is behind by that pass in a second more

}  // namespace

// Moves the game's time on while a map is open, one minute every half second. After it has stood still it hurries
// through the minutes that it has missed, so that nothing that is due in one of them is left out.
class GameClock final : public Component {
 public:
  void OnFrame() override {
    if (Time::Scale() == 0) return;
    since_minute_ += Time::Delta();
    const int behind = Player().MinutesBehind();
    if (since_minute_ < GlobalDataManater::MinuteInterval && behind < 2) return;
    since_minute_ = std::max(0.f, since_minute_ - GlobalDataManater::MinuteInterval);
    const int missed = static_cast<int>(kHaste * Time::Delta() * static_cast<float>(std::max(0, behind)));
    for (int minute = 0; minute <= missed; ++minute) Player().UpdateTime();
  }

  void OnPause(bool paused) override {
    LogInfo("focus:{}", !paused);
    if (paused) {
      paused_at_ = Time::Real();
    } else {
      LogInfo("focus2:{}", static_cast<float>(paused_at_ < 0 ? 0 : Time::Real() - paused_at_));
      Player().ResetTime();
      paused_at_ = -1;
    }
    Player().UpdateOnlineTime(paused);
  }

 private:
  float since_minute_ = 0;  // seconds
  double paused_at_ = -1;   // real time; below 0: it isn't
};
ENGINE_COMPONENT(GameClock);
