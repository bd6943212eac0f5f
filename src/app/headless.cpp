/*
 * Runs a session frame by frame and sleeps between frames so that game time keeps the wanted
 * speed. Each pass plays a frame, lets the tour act, prints a line when the hour has changed and
 * looks for the question about a lost connection. Outside a map that question ends the run; in a
 * map it is answered, unless the resort was opened in another game. The exit code then depends on
 * whether a map was entered and whether the tour still names an obstacle.
 */
#include "app/headless.h"

#include <fmt/format.h>

#include <chrono>
#include <thread>

#include "app/session.h"
#include "app/tour.h"
#include "engine/clock.h"
#include "frame/message_box.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/socket_manager.h"
#include "world/characters/action_base.h"

namespace app {

namespace {

using Clock = std::chrono::steady_clock;

constexpr double kPatience = 300;  // seconds in which a map must have been entered; a first update takes its time
constexpr std::chrono::seconds kBetweenTries(1);

std::string HourLine() {
  GlobalDataManater& player = Player();
  const auto map = player.GetCurMapData();
  return fmt::format("{:02}:{:02} map {} cash {:.0f} characters {} staff {}", player.m_curHour, player.m_curMinute,
                     player.m_mapId, map->CashNum, engine::FindAll<ActionBase>().size(), map->TotalEmployNum());
}

// The question whether to connect again. The game stands still behind it.
Ref<MessageBox> LostConnection(const Session& session) {
  // While time runs in a map, a message box is not taken for the question, so it is left alone.
  return session.InMap() && engine::Time::Scale() > 0 ? nullptr : engine::FindFirst<MessageBox>();
}

}  // namespace

int PlayHeadless(Session& session, const Options& options) {
  Player().HasShowedUI = true;  // nobody is there to be greeted
  Clock::time_point next_frame = Clock::now(), next_try = next_frame;
  // No hour of the day, so the first frame in a map prints a line.
  int hour = -1;
  Tour tour(session, options);
  while (session.Running() && (options.seconds == 0 || engine::Time::Real() < options.seconds)) {
    session.QuickFrame();
    tour.Go();
    if (session.InMap() && options.edit.empty() && Player().m_curHour != hour) {
      hour = Player().m_curHour;
      fmt::print("{}\n", HourLine());
      std::fflush(stdout);
    }
    const Ref<MessageBox> question = LostConnection(session);
    if (question && SocketManager::instance && SocketManager::instance->IsPlayedElsewhere()) {
      fmt::print(stderr, "the player's resort was opened in another game\n");
      return 1;  // nobody is here who could say which of them goes on
    }
    if (!session.InMap() && (question || engine::Time::Real() > kPatience)) break;
    if (question && Clock::now() >= next_try) {
      question->OkCallback();
      next_try = Clock::now() + kBetweenTries;
    }
    const double speed = question || !session.InMap() ? 1 : options.speed;  // others need their time
    // At speed 4 a frame of 0.04 s gets 0.01 s of real time; speed 0 gets no pause.
    const double pause = speed > 0 ? engine::Time::UnscaledDelta() / speed : 0;
    next_frame += std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(pause));
    // A late frame moves the schedule up to now; otherwise the frames after it would run without
    // pauses to catch up.
    next_frame = std::max(next_frame, Clock::now());
    std::this_thread::sleep_until(next_frame);
  }
  if (session.InMap()) {
    if (!tour.Obstacle().empty()) fmt::print(stderr, "{}\n", tour.Obstacle());
    return tour.Obstacle().empty() ? 0 : 1;
  }
  fmt::print(stderr, "{}\n",
             session.LoggedIn() ? "the player's map could not be loaded" : "the game server let nobody in");
  return 1;
}

}  // namespace app
