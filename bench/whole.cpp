// Whether the game stays light when everything is built: a frame's logic, the opening of pages and the memory of an
// hour. Takes about three minutes, and ends with 1 when a limit is exceeded:
//   bench_whole 2>/dev/null        bench_whole frames pages hour      these alone
#include <fmt/format.h>
#include <malloc.h>

#include <algorithm>
#include <ctime>
#include <filesystem>
#include <functional>
#include <stdexcept>

#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/json.h"
#include "engine/names.h"
#include "engine/outside.h"
#include "events/visitor.h"
#include "guests/director/guest_director.h"
#include "player/global_data_manater.h"
#include "player/kinds/custom_type.h"
#include "player/requests.h"
#include "tests/support/game.h"
#include "tests/support/kept_player.h"
#include "tests/support/left_resort.h"
#include "tests/support/own_process.h"
#include "tests/support/pages.h"
#include "ui/page.h"
#include "ui/page_frame.h"
#include "world/characters/action_base.h"
#include "world/points/point_manager.h"

using support::Game;

namespace {

constexpr double kFrameLimit = 0.2, kPageLimit = 16;  // milliseconds
constexpr double kMemoryLimit = 1;                    // megabytes more after an hour
constexpr int kGuests = 300, kPeopleOfCards = 9;
constexpr int kLongestAnswer = 2000;  // milliseconds
constexpr int kHour = 3600;           // seconds
constexpr const char* kMaps[] = {"2", "3", "4", "5", "1", "101"};

// Of this thread: what else the machine does counts for nothing.
double Milliseconds() {
  // Sleeping and the work of other threads don't count either. 2 s and 500000 ns give 2000.5.
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
}
double Frame() {
  const double begin = Milliseconds();
  engine::Engine::Frame(1 / 60.f);
  return Milliseconds() - begin;
}

// All these maps complete, and everybody of the cards at the highest step.
void LeaveEverything(const std::string& folder, const std::vector<std::string>& maps) {
  // One map after the other, each in a process that has ended before the next begins; the player
  // is read after the last, so the cards are added to what they all left.
  for (const std::string& map : maps)
    support::WaitFor(support::InAProcess([&] { support::LeaveResort(folder, map, support::Built::Full); }));
  engine::Json player = support::KeptPlayer(folder);
  engine::Json& cards = player["cards"] = engine::Json::array();
  for (int card = 1; card <= kPeopleOfCards; ++card) cards.push_back({{"i", std::to_string(card)}, {"l", 1}, {"s", 3}});
  support::KeepPlayer(folder, player);
}

// Lets in guests at most once per call, and only below 300, so the crowd builds up over many calls
// and leavers are replaced the same way.
void Fill() {
  const Ref<GuestDirector> guests = engine::Find("NPCManager")->Get<GuestDirector>();
  if (std::ssize(guests->Guests()) < kGuests)
    guests->Entrance(CustomType::normalGambler,
                     PointManager::GetMovePointTran("born_area", NPCPointType::BornPoint, false));
}

void CloseAll() {
  for (const Ref<PageFrame>& open : engine::FindAll<PageFrame>()) Destroy(open->object());
}

// A frame's logic.
void Frames(const std::string& folder, const std::string& map) {
  LeaveEverything(folder, {map});
  Game game({.data = folder, .map = map});
  game.EnterMap();
  engine::SetLogLevel(engine::LogLevel::Warning);
  // Ten minutes of game time in steps of a second, so that the crowd can gather before anything is
  // measured.
  for (int second = 0; second < 600; ++second) {
    Fill();
    game.Step(1);
  }
  CloseAll();
  game.Step(1);
  Page::Open("promptDialogBox", {Visitor::Sponsor, Ref<Object>()});
  constexpr int kFrames = 20000;
  double sum = 0, worst = 0;
  for (int frame = 0; frame < kFrames; ++frame) {
    Fill();
    // Waiting stays outside what Frame times, so a slow answer doesn't make a frame look slow.
    if (engine::Outside::Due()) engine::Outside::WaitUntilNothingDue(kLongestAnswer);
    const double time = Frame();
    sum += time;
    worst = std::max(worst, time);
  }
  // 20000 frames may take 4000 ms together to stay within 0.2 ms each. The worst one is only
  // printed and fails nothing.
  const double mean = sum / kFrames;
  fmt::print("map {:>3}: {:.3f} ms a frame, at most {:.1f}; {} guests, {} characters\n", map, mean, worst,
             engine::Find("NPCManager")->Get<GuestDirector>()->Guests().size(), engine::FindAll<ActionBase>().size());
  if (mean > kFrameLimit) throw std::runtime_error("too slow: map " + map);
}

// The longest frame while this page opens, the first time and the second.
void OpenPage(const std::string& folder, const std::string& page) {
  Game game({.data = folder});
  game.EnterMap();
  game.Step(20);
  double longest[2] = {};
  for (double& time : longest) {
    CloseAll();
    game.Step(2);
    const double begin = Milliseconds();
    if (!Page::Open(page, support::GivenTo(page))) throw std::runtime_error(page + " doesn't open");
    // Opening and the frame after it count as one: 9 ms and 8 ms make 17, which is over the limit
    // of 16. The 30 frames that follow count singly.
    time = Milliseconds() - begin + Frame();
    for (int frame = 0; frame < 30; ++frame) time = std::max(time, Frame());
  }
  fmt::print("{:32} {:5.1f} {:5.1f} ms\n", page, longest[0], longest[1]);
  if (std::max(longest[0], longest[1]) > kPageLimit) throw std::runtime_error("too slow: " + page);
}

void Pages(const std::string& folder) {
  LeaveEverything(folder, {"2"});
  bool good = true;
  for (const std::string& page : support::Pages()) {
    // A copy of the accounts for each page, so that what one game saves doesn't change what the
    // next one starts with.
    const std::string copy = folder + "/" + page;
    std::filesystem::create_directory(copy);
    std::filesystem::copy(folder + "/accounts.db", copy);
    // The page runs before good is looked at; the other way round, the first failure would skip
    // all later pages.
    good = support::WaitFor(support::InAProcess([&] { OpenPage(copy, page); })) && good;
  }
  if (!good) throw std::runtime_error("not every page opens in time");
}

// Counts what malloc has handed out and not got back, so freed memory that the process still holds
// isn't taken for growth.
double Megabytes() { return static_cast<double>(mallinfo2().uordblks) / 1e6; }

// A lap through these maps, with every page opened and closed on each.
void Lap(Game& game, const std::vector<std::string>& maps, int seconds) {
  for (const std::string& map : maps) {
    // Hour starts on the last of its maps, so a lap through five changes the map five times, and a
    // lap through one never does.
    if (Player().m_mapId != map) {
      Send({"702d", map});
      if (!game.Await("Msg_LoadingMapFinish")) throw std::runtime_error("map " + map + " can't be entered");
    }
    for (const std::string& page : support::Pages()) {
      CloseAll();
      Page::Open(page, support::GivenTo(page));
      game.Step(1);
    }
    CloseAll();
    game.Step(static_cast<float>(seconds));
  }
}

void Hour(const std::string& folder, const std::vector<std::string>& maps) {
  LeaveEverything(folder, maps);
  Game game({.data = folder, .map = maps.back()});
  game.EnterMap();
  // Each reading comes at the same point, on the last map with the pages closed, so two readings
  // can be compared.
  const auto measure = [&] {
    Lap(game, maps, 120);
    game.TakeLog();
    game.Sent();
    return Megabytes();
  };
  // A first lap that isn't counted: what is loaded once and then kept would look like growth.
  measure();
  // The hour begins after the second lap, since before is worked out first.
  const double before = measure(), begin = Time::Real();
  double after = before;
  while (Time::Real() < begin + kHour) {
    after = measure();
    fmt::print("  after {:4.0f} s: {:.1f} MB\n", Time::Real() - begin, after);
  }
  fmt::print("maps {}: {:.1f} MB, {:.1f} MB an hour later\n", fmt::join(maps, " "), before, after);
  // Only the last reading decides; a peak in between is printed but passes.
  if (after > before + kMemoryLimit) throw std::runtime_error("memory grows");
}

}  // namespace

int main(int argc, char** argv) {
  std::vector<std::string> parts(argv + 1, argv + argc);
  if (parts.empty()) parts = {"frames", "pages", "hour"};
  const auto wanted = [&](const char* part) { return std::ranges::find(parts, part) != parts.end(); };
  bool good = true;
  // Failure comes back through WaitFor, and as in Pages each job runs whatever became of the
  // earlier ones.
  const auto run = [&](const std::function<void(const std::string&)>& job) {
    good = support::WaitFor(support::InAFolder(job)) && good;
  };
  if (wanted("frames"))
    for (const char* map : kMaps) run([&](const std::string& folder) { Frames(folder, map); });
  if (wanted("pages")) run(Pages);
  if (wanted("hour")) {
    run([](const std::string& folder) { Hour(folder, {"2", "3", "4", "5", "1"}); });
    run([](const std::string& folder) { Hour(folder, {"101"}); });
  }
  return good ? 0 : 1;
}
