#include "app/headless.h"

#include <fmt/format.h>

#include <chrono>
#include <thread>

#include "app/session.h"
#include "engine/clock.h"
#include "engine/outside.h"
#include "net/global_data_manater.h"
#include "net/map_data.h"
#include "world/action_base.h"

namespace app {

namespace {

using Clock = std::chrono::steady_clock;

constexpr float kFrame = 1.f / 30;
constexpr double kPatience = 60;      // seconds of game time in which a map must have been entered
constexpr int kLongestAnswer = 2000;  // milliseconds that the frames wait for the world outside

std::string HourLine() {
  GlobalDataManater& player = GlobalDataManater::Instance();
  const auto map = player.GetCurMapData();
  return fmt::format("{:02}:{:02} map {} cash {:.0f} characters {} staff {}", player.CurHour(), player.CurMinute(),
                     player.CurMapId(), map->CashNum, engine::FindAll<ActionBase>().size(), map->TotalEmployNum());
}

}  // namespace

int PlayHeadless(Session& session, const Options& options) {
  const auto started = Clock::now();
  int hour = -1;
  while (session.Running() && (options.seconds == 0 || engine::Time::Real() < options.seconds)) {
    if (engine::Outside::Due()) engine::Outside::WaitUntilNothingDue(kLongestAnswer);
    session.Frame(kFrame);
    if (!session.InMap() && engine::Time::Real() > kPatience) break;
    if (session.InMap() && GlobalDataManater::Instance().CurHour() != hour) {
      hour = GlobalDataManater::Instance().CurHour();
      fmt::print("{}\n", HourLine());
      std::fflush(stdout);
    }
    if (options.speed > 0) {
      std::this_thread::sleep_until(started + std::chrono::duration<double>(engine::Time::Real() / options.speed));
    }
  }
  if (session.InMap()) return 0;
  fmt::print(stderr, "{}\n",
             session.LoggedIn() ? "the player's map could not be loaded" : "the game server let nobody in");
  return 1;
}

}  // namespace app
