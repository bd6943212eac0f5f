#include <algorithm>
#include <array>

#include "server/requests/requests.h"

namespace server {
namespace {

// Column "type" of a task.
constexpr int kLevelReached = 1, kBuilt = 2;

// What the map holds towards the task, counted as the client does.
int Reached(const Call& call, const Map& map, const Row& task) {
  const std::string& wanted = task.Text("associat_id");
  const std::string& family = call.world.tables["SceneAreaFacilityLevel"].Get(wanted).Text("list_id");
  const bool any_of_family = task.Int("built_type") == 1;
  int level_reached = 0, built = 0;
  for (const auto& [id, region] : map.regions) {
    const bool stands = region.Built(call.now);
    if (stands && std::to_string(id) == wanted) ++built;
    for (const auto& [facility, level] : region.facilities) {
      const Row row = call.world.rules.FacilityLevel(id, facility, level);
      if (!row || row.Text("list_id") != family) continue;
      level_reached = std::max(level_reached, level);
      if (stands && (any_of_family || ToInt(row.Id()) >= ToInt(wanted))) ++built;
    }
  }
  return task.Int("type") == kLevelReached ? level_reached : built;
}

int Wanted(const Row& task) {
  switch (task.Int("type")) {
    case kLevelReached:
      return task.Int("targetLevel");
    case kBuilt:
      return task.Int("targetNum");
    default:
      throw Refusal("task not finish");
  }
}

// Entries such as "0_2_300|0_1_6": a number that nothing reads, what is given, and how much.
void GiveReward(Call& call, const Row& task, int times) {
  constexpr std::array kMoney = {Money::kDiamonds, Money::kCash, Money::kGold};
  for (std::string_view entry : Split(task.Text("reward"), '|')) {
    const std::vector<std::string_view> parts = Split(entry, '_');
    if (parts.size() != 3) continue;
    const int money = ToInt(parts[1]);
    if (money >= 1 && money <= 3) call.Reward(kMoney[static_cast<std::size_t>(money - 1)], ToInt(parts[2]) * times);
  }
}

// The texts of these refusals are what the client's task pages know.
void ClaimTask(Call& call) {
  const Row task = call.world.tables["TaskData"].Get(call.request.Text(1));
  const int times = call.Number(2, 1, task.Int("task_add") == 1 ? 2 : 1);
  Map& map = call.OnMap();
  if (!task || task.Text("map_id") != map.id) throw Refusal("task not finish");
  if (std::find(map.finished_tasks.begin(), map.finished_tasks.end(), task.Id()) != map.finished_tasks.end()) {
    call.Send(Id::Net_updateTaskList, map.finished_tasks);  // the client doesn't know
    throw Refusal("task have over");
  }
  if (Reached(call, map, task) < Wanted(task)) throw Refusal("task not finish");
  map.finished_tasks.push_back(task.Id());
  GiveReward(call, task, times);
  call.Send(Id::Net_updateTaskList, map.finished_tasks);
}

constexpr Answer kAnswers[] = {{Id::Net_taskReward, ClaimTask}};

}  // namespace

const Feature kTasks{.answers = kAnswers};

}  // namespace server
