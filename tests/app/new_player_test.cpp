/*
 * Plays a new game by its task list alone and checks how soon areas open. FollowTheTasks asks
 * StepTowards for the request that advances a shown task, sends the first one that the cash
 * covers, and notes the minute when a build is sent. Time is counted by the steps given to the
 * game, not by a clock.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

#include "engine/names.h"
#include "facilities/facility_level.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/region_data.h"
#include "player/requests.h"
#include "player/t_task_manager.h"
#include "tests/support/game.h"

using support::Game;

namespace {

constexpr int kMinute = 60;

struct Step {
  std::vector<std::string> request;
  float price = 0;
};

// What brings the task nearer to its end; nothing while that is being built.
Step StepTowards(const TTask& task) {
  const MapData& map = *GlobalDataManater::Instance().GetCurMapData();
  const std::string target = std::to_string(task.associatId);
  if (task.type == TaskGoal::Build) {
    const Row area("SceneArea", target);
    // An area that the map already holds has been ordered, so it isn't ordered twice.
    if (map.ContrainRegion(target)) return {};
    return {{"7021", target}, area.Float("price")};
  }
  for (const FacilityLevel& one : FacilitiesOf(task.areaName)) {
    const FacilityLevel next = NextLevel(one);
    const int list = Row("SceneAreaFacilityLevel", task.associatId).Int("list_id");
    // Only a next level from the same list as the task's own helps; facilities without a next
    // level, or with one for diamonds, are passed over.
    if (!next || next.forDiamonds || Row("SceneAreaFacilityLevel", next.itemId).Int("list_id") != list) continue;
    // The region's number is the facility's without its last two digits: 20200 / 100 = 202.
    const std::string region = std::to_string(one.facilitiesId / 100);
    if (!map.ContrainRegion(region) || !map.Region(region)->Built()) return {};
    return {{"7022", region, std::to_string(one.facilitiesId)}, next.upPrice};
  }
  return {};
}

// Does what the task list asks for, and claims what it promises, until so many areas are opened. Returns the minutes at
// which they were.
std::vector<int> FollowTheTasks(Game& game, size_t areas, int minutes) {
  std::vector<int> opened;
  TTaskManager& tasks = TTaskManager::Instance();
  for (int second = 0; opened.size() < areas && second < minutes * kMinute; second += 2) {
    game.Step(2);
    for (const TTask& task : tasks.GetCurrentShowTask()) {
      if (task.IsFinish()) {
        Send({"702c", task.TaskID, "1"});
        // Each round makes one claim or one request at most, so the next one sees the changed
        // tasks and cash.
        break;
      }
      const Step step = StepTowards(task);
      const MapData& map = *GlobalDataManater::Instance().GetCurMapData();
      // A task that waits or costs too much gives way to the next one shown.
      if (step.request.empty() || step.price > map.CashNum + map.TempCash) continue;
      Send(step.request);
      if (task.type == TaskGoal::Build) opened.push_back(second / kMinute);
      if (std::getenv("NEW_PLAYER_TELLS"))
        fmt::print("{:3} {} {} for {} of {}\n", second / kMinute, task.TaskID, task.Caption, step.price, map.CashNum);
      break;
    }
  }
  return opened;
}

TEST(NewPlayer, OpensAnAreaInFiveMinutesAndFourMoreInAnHour) {
  Game game;
  game.EnterMap();
  const std::vector<int> opened = FollowTheTasks(game, 5, 60);
  ASSERT_EQ(opened.size(), 5u) << testing::PrintToString(opened);
  // Minutes are rounded down, so this means that the first area was ordered before second 300.
  EXPECT_LT(opened[0], 5);
}

}  // namespace
