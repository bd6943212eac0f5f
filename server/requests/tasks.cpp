/*
 * Pays the reward of a task when the map the player is on fulfils it. ClaimTask checks that the
 * task belongs to this map, wasn't claimed before and is reached, and only then notes it and pays.
 */
#include <algorithm>
#include <array>

#include "rules/task_goal.h"
#include "server/requests/requests.h"

namespace server {
namespace {

// Worked out anew from the map's regions at each claim. Regions still being built are passed on
// too, marked as unfinished, and TaskGoal decides what they count for.
bool Reached(const Call& call, const Map& map, const Row& task) {
  TaskGoal goal(task, call.world.tables["SceneAreaFacilityLevel"].Get(task.Text("associat_id")));
  for (const auto& [id, region] : map.regions) {
    const bool finished = region.Built(call.now);
    goal.CountArea(id, finished);
    for (const auto& [facility, level] : region.facilities)
      goal.CountFacility(call.world.rules.FacilityLevel(id, facility, level), finished);
  }
  return goal.Reached();
}

// Entries such as "0_2_300|0_1_6": a number that nothing reads, what is given, and how much.
void GiveReward(Call& call, const Row& task, int times) {
  constexpr std::array kMoney = {Money::kDiamonds, Money::kCash, Money::kGold};
  for (std::string_view entry : Split(task.Text("reward"), '|')) {
    const std::vector<std::string_view> parts = Split(entry, '_');
    if (parts.size() != 3) continue;
    // In "0_2_300" the 2 picks the second of kMoney, cash; claimed twofold it pays 600. Numbers
    // outside 1 to 3 are passed over.
    const int money = ToInt(parts[1]);
    if (money >= 1 && money <= 3) call.Reward(kMoney[static_cast<std::size_t>(money - 1)], ToInt(parts[2]) * times);
  }
}

// The texts of these refusals are what the client's task pages know.
void ClaimTask(Call& call) {
  const Row task = call.world.tables["TaskData"].Get(call.request.Text(1));
  // Twofold is allowed just for tasks with task_add 1.
  const int times = call.Number(2, 1, task.Int("task_add") == 1 ? 2 : 1);
  Map& map = call.OnMap();
  if (!task || task.Text("map_id") != map.id) throw Refusal("task not finish");
  if (std::find(map.finished_tasks.begin(), map.finished_tasks.end(), task.Id()) != map.finished_tasks.end()) {
    call.Send(Id::Net_updateTaskList, map.finished_tasks);  // the client doesn't know
    throw Refusal("task have over");
  }
  if (!Reached(call, map, task)) throw Refusal("task not finish");
  // Noted before it is paid, so the next claim ends at the check above.
  map.finished_tasks.push_back(task.Id());
  GiveReward(call, task, times);
  call.Send(Id::Net_updateTaskList, map.finished_tasks);
}

constexpr Answer kAnswers[] = {{Id::Net_taskReward, ClaimTask}};

}  // namespace

const Feature kTasks{.answers = kAnswers};

}  // namespace server
