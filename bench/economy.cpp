// Whether the numbers of the tables are honest, and the first hours of a map go well. Plays every map new, half built
// and complete, then as a new player who follows the task list. Takes about three minutes and all processors:
//   bench_economy 2>/dev/null        bench_economy 2 3 for these maps alone
#include <fmt/format.h>
#include <sys/mman.h>

#include <algorithm>
#include <atomic>
#include <map>
#include <numeric>
#include <set>

#include "engine/names.h"
#include "facilities/facility_level.h"
#include "frame/tables/row.h"
#include "guests/director/guest_director.h"
#include "guests/director/vehicle_director.h"
#include "guests/vehicles/car_base.h"
#include "guests/visits/custom_base.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/region_data.h"
#include "player/requests.h"
#include "player/t_task_manager.h"
#include "rules/day_income.h"
#include "server/protocol.h"
#include "tests/support/game.h"
#include "tests/support/left_resort.h"
#include "tests/support/own_process.h"
#include "ui/income_bar.h"
#include "world/parameters.h"
#include "world/points/region_reception.h"

using server::Json;
using support::Built;
using support::Game;

namespace {

constexpr int kDay = kGameDay, kDaysWatched = 2, kMinute = 60, kHour = 60 * kMinute;  // seconds

// Indexed by the value of Built, so the order has to match that enum.
constexpr const char* kStates[] = {"new", "half", "full"};  // by Built

MapData& Map() { return *GlobalDataManater::Instance().GetCurMapData(); }

struct Bus : MsgListener {
  using MsgListener::On;
};

// 1: both values put them into the same order, 0: the orders have nothing in common.
double SameOrder(const std::vector<std::pair<double, double>>& values) {
  // Ranks are positions in sorted order, and the result is Spearman's coefficient. Ranks 0 1 2
  // against 0 2 1 give a sum of 2 and 1 - 12 / 24 = 0.5; opposite orders give -1. It takes at
  // least two values, as the divisor is 0 below that.
  const auto ranks = [&](auto part) {
    std::vector<size_t> order(values.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::sort(order, {}, [&](size_t i) { return values[i].*part; });
    std::vector<double> rank(values.size());
    for (size_t i = 0; i < order.size(); ++i) rank[order[i]] = static_cast<double>(i);
    return rank;
  };
  const auto one = ranks(&std::pair<double, double>::first), other = ranks(&std::pair<double, double>::second);
  double sum = 0;
  for (size_t i = 0; i < one.size(); ++i) sum += (one[i] - other[i]) * (one[i] - other[i]);
  const auto n = static_cast<double>(values.size());
  return 1 - 6 * sum / (n * (n * n - 1));
}

// Who was here and is gone, and how many of them had what they came for.
struct Visits {
  // By id, whether the visitor has had it so far. The caller adds those present after each Update;
  // whoever is still here at the end isn't counted.
  std::map<int, bool> here;
  int all = 0, good = 0;

  template <class T>
  void Update(const std::map<int, T>& now) {
    std::erase_if(here, [&](const auto& one) {
      if (now.contains(one.first)) return false;
      ++all;
      good += one.second;
      return true;
    });
  }
  std::string Text() const { return fmt::format("{} of {} = {:.2f}", good, all, 1.0 * good / all); }
};

// How long the sign for missing guests was on.
struct Sign {
  int on = 0, all = 0;

  void Update() {
    // A VIP room in use counts as three guests. With a capacity of 50, 19 guests and two such
    // rooms make 25, and the sign is on.
    const int guests = Parameters::CURRENT_RECEPTION_NUM + 3 * RegionReception::GetVipRoomUseCount();
    on += guests <= Map().CurrentCapacity / 2;
    ++all;
  }
  double Part() const { return 1.0 * on / all; }
};

// Of all processes together.
struct Sums {
  std::atomic<int> areas = 0, honest = 0;
};
// Shared memory, mapped before main starts any process, so what the children add reaches the
// parent. An ordinary global would be copied for each of them.
Sums* const sums = new (mmap(nullptr, sizeof(Sums), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) Sums;

void Watch(const std::string& folder, const std::string& map, Built state) {
  Game game({.data = folder, .map = map});
  game.EnterMap();
  game.Step(0.5f);
  const double away = Map().OfflineCashNum;
  std::map<std::string, double> earned;
  std::map<std::string, int> paid;  // times
  double wages = 0;
  std::set<const Object*> players;
  // Declared after everything its handlers write to, so it is destroyed before that.
  Bus bus;
  // Both messages add to the income of an area, but only this one counts payments, which the
  // report gives as guests a day.
  bus.On("Msg_immediaIncomeSuccess", [&](const Values& args) {
    earned[args.at(0).ToText()] += args.at(1).As<float>();
    ++paid[args.at(0).ToText()];
  });
  // Without a third value, or with 1 there, the amount is income of the area; otherwise it goes to
  // the wages.
  bus.On("Msg_incomeOrPaySuccess", [&](const Values& args) {
    (args.size() < 3 || args.at(2).As<int>() == 1 ? earned[args.at(0).ToText()] : wages) += args.at(1).As<float>();
  });
  // Remembers over whom a bar appeared in an area other than a chip room. The loop below matches
  // these pointers with the guests and takes them out again.
  bus.On("CreateEventProgressBar", [&](const Values& args) {
    const auto bar = args.at(0).As<std::shared_ptr<IncomeBar>>();
    if (!bar->area.empty() && Row("SceneArea", bar->area).Text("area_id") != "chip_room")
      players.insert(bar->over.Get());
  });
  Sign early, later;
  for (int second = 0; second < kDay / 2; ++second) {  // until the house is as full as it gets
    game.Step(1);
    early.Update();
  }
  // Drops the money of the half day of filling up, so that exactly kDaysWatched days are left to
  // divide by.
  earned.clear();
  paid.clear();
  wages = 0;

  const Ref<Object> people = engine::Find("NPCManager");
  Visits guests, cars;
  // The filling up already used kDay / 2 seconds of the first ten minutes, so early gets only the
  // rest of them here.
  for (int second = 0; second < kDay * kDaysWatched; ++second) {
    game.Step(1);
    (second < 10 * kMinute - kDay / 2 ? early : later).Update();
    const auto& inside = people->Get<GuestDirector>()->Guests();
    // First settles who has left, then notes who is here. The |= below keeps a success once seen,
    // even if the guest does nothing more.
    guests.Update(inside);
    for (const auto& [id, guest] : inside)
      if (guest) guests.here[id] |= players.erase(guest->object().Get()) > 0;
    const auto& vehicles = people->Get<VehicleDirector>()->Vehicles();
    // All vehicles are passed in, but only those of the group car get into cars.here, so no others
    // are counted.
    cars.Update(vehicles);
    for (const auto& [id, car] : vehicles)
      if (car && car->Kind().group == VehicleKind::Group::car) cars.here[id] |= car->Stands();
  }

  double shown = 0, real = 0;
  std::string areas;
  // By how much income a day rises for the money: as shown, really. And as the panel of the area has it.
  std::vector<std::pair<double, double>> buys, panel;
  for (const auto& region : Map().RegionDatas) {
    const double promise = region->TotalIncome(), income = earned[region->RegionId] / kDaysWatched;
    shown += promise;
    real += income;
    // With nothing promised and nothing earned there is nothing to compare, and the ratio below
    // would be 0 / 0.
    if (promise + income == 0) continue;
    // For a promise of 1000, an income from 750 to 1250 is honest.
    const bool honest = income >= promise * 3 / 4 && income <= promise * 5 / 4;
    ++sums->areas;
    sums->honest += honest;
    areas += fmt::format("      {:15} {:10.0f} shown {:10.0f} earned {:6.2f}{} {:4} guests a day\n", region->RegionName,
                         promise, income, income / promise, honest ? ' ' : '!', paid[region->RegionId] / kDaysWatched);
    if (const float price = Row("SceneArea", region->RegionId).Float("price"); price > 0)
      buys.emplace_back(promise / price, income / price);
    // The profit of all facilities in the area is what a single level is measured against. If they
    // have 200 together and the next level adds 20 for a price of 100, more is 0.2 and more /
    // profit is 0.001: each unit of cash raises the area's income by a thousandth, or by 5 a day
    // if it earns 5000.
    double profit = 0;
    for (const ItemData& item : region->ItemDatas) profit += Row("SceneAreaFacilityLevel", item.ItemId).Float("profit");
    for (const ItemData& item : region->ItemDatas) {
      const Row level("SceneAreaFacilityLevel", item.ItemId);
      const Row next = Row::With("SceneAreaFacilityLevel",
                                 {{"list_id", level.Text("list_id")}, {"lv", std::to_string(item.Level + 1)}});
      // Leaves out levels whose price or profit is of another type, as their numbers can't be
      // compared with these.
      if (next.Int("price_type") != 1 || next.Int("profit_type") != 1) continue;
      const double more = (next.Float("profit") - level.Float("profit")) / next.Float("price");
      buys.emplace_back(more / profit * promise, more / profit * income);
      panel.emplace_back(more, more / profit * income);
    }
  }
  // Both parts are per game day before they are scaled to an hour. The multiplication comes first
  // and in doubles; kHour / kDay alone would be cut to a whole number.
  const double hour = (real - wages / kDaysWatched) * kHour / kDay;
  fmt::print(
      "{:>3} {:4}: a day {:.0f} shown, {:.0f} earned = {:.2f}; an hour {:.0f} away, {:.0f} played = {:.2f}, worth "
      "{:.0f} gold; guests who play {}; too few guests {:.2f} of the first ten minutes, {:.2f} later; cars that park "
      "{}; best buys {:.2f}, by the panel "
      "{:.2f}\n{}",
      map, kStates[static_cast<int>(state)], shown, real, shown / real, away, hour, away / hour,
      hour / Row("Scene", map).Float("gold_percent"), guests.Text(), early.Part(), later.Part(), cars.Text(),
      SameOrder(buys), SameOrder(panel), areas);
}

// An empty request means that there is nothing to do now.
struct Step {
  std::vector<std::string> request;
  float price = 0;
};

// What brings the task nearer to its end; nothing while that is being built.
Step StepTowards(const TTask& task) {
  const std::string target = std::to_string(task.associatId);
  if (task.type == TaskGoal::Build) {
    // An area that is on the map already was bought, so the task just needs time.
    if (Map().ContrainRegion(target)) return {};
    return {{"7021", target}, Row("SceneArea", target).Float("price")};
  }
  for (const FacilityLevel& one : FacilitiesOf(task.areaName)) {
    const FacilityLevel next = NextLevel(one);
    // The task names one level of a facility. The facility is found by the list_id that its levels
    // share, and the step is its next level, whichever that is.
    const int list = Row("SceneAreaFacilityLevel", task.associatId).Int("list_id");
    if (!next || next.forDiamonds || Row("SceneAreaFacilityLevel", next.itemId).Int("list_id") != list) continue;
    // The area is the facility's id without its last two digits: 1203 belongs to area 12.
    const std::string region = std::to_string(one.facilitiesId / 100), facility = std::to_string(one.facilitiesId);
    if (!Map().ContrainRegion(region) || !Map().Region(region)->Built()) return {};
    if (!Map().IsActivityScene) return {{"7022", region, facility}, next.upPrice};
    return {{"7062", "2", std::to_string(Map().ActivityID), region, facility}, next.upPrice};
  }
  return {};
}

// Does what the task list asks for and claims what it promises, for two hours; hires nobody.
void FollowTheTasks(const std::string& folder, const std::string& map) {
  Game game({.data = folder, .map = map});
  game.EnterMap();
  TTaskManager& tasks = TTaskManager::Instance();
  if (tasks.GetCurrentShowTask().empty()) tasks.Init(Map().FinishTasks);
  std::string halls, stars;
  int last = 0, longest = 0, done = 0, star = 0, second = 0;
  int stepped = 0, wait = 0;  // without anything to build or to claim
  std::string waited_for;
  const auto take_step = [&](const TTask& task) {
    // Keeps the longest gap between two steps and the task that ended it. The time after the last
    // step isn't included.
    if (second - stepped > wait) {
      wait = second - stepped;
      waited_for = task.TaskID;
    }
    stepped = second;
  };
  for (; second < 2 * kHour && !tasks.GetCurrentShowTask().empty(); second += 2) {
    game.Step(2);
    // A loop, as several stars may arrive within one step of the game.
    for (; star < Map().StarNum; ++star) stars += fmt::format(" {}", second / kMinute);
    for (const TTask& task : tasks.GetCurrentShowTask()) {
      if (task.IsFinish()) {
        Send({"702c", task.TaskID, "1"});
        ++done;
        take_step(task);
        break;
      }
      const Step step = StepTowards(task);
      // A task that can't move on, or costs more than there is, gives way to the next one on the
      // list. Each round sends one request at most.
      if (step.request.empty() || step.price > Map().CashNum + Map().TempCash) continue;
      Send(step.request);
      take_step(task);
      if (task.type == TaskGoal::Build) {
        halls += fmt::format(" {}", second / kMinute);
        // exchange returns the time of the hall before and stores this one: halls at 120 and 600
        // seconds are 480 apart. The first is measured from the start.
        longest = std::max(longest, second - std::exchange(last, second));
      }
      break;
    }
  }
  fmt::print(
      "{:>3} tasks: {} done in {} minutes, at most {:.1f} minutes without a step (before task {}); halls at{}, at most "
      "{:.1f} minutes "
      "apart; stars at{}\n",
      map, done, second / kMinute, 1.0 * wait / kMinute, waited_for, halls, 1.0 * longest / kMinute, stars);
}

}  // namespace

int main(int argc, char** argv) {
  std::vector<std::string> maps(argv + 1, argv + argc);
  if (maps.empty()) maps = {"2", "3", "4", "5", "1", "101"};
  for (const std::string& map : maps) {
    support::InAFolder([&](const std::string& folder) { FollowTheTasks(folder, map); });
    for (const Built state : {Built::New, Built::Half, Built::Full})
      support::InAFolder([&](const std::string& folder) {
        // The resort has to be left completely before Watch opens the same folder, hence the wait.
        // Its own process keeps that game's singletons out of the one that is watched.
        support::WaitFor(support::InAProcess([&] { support::LeaveResort(folder, map, state); }));
        Watch(folder, map, state);
      });
  }
  // The sums are complete only when all children have ended.
  support::WaitForAll();
  fmt::print("{} of {} areas earn what they show, or differ by a quarter at most\n", sums->honest.load(),
             sums->areas.load());
}
