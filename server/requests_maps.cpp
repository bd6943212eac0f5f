/*
 * Opens maps and moves the player between them. Regular maps are unlocked with stars and then
 * entered by ChangeMap; those of activities cost no stars and are made by EnterActivity on the
 * first visit. Both ways end in Enter, which changes the current map and pays what the new one
 * earned.
 */
#include <algorithm>

#include "server/requests.h"

namespace server {
namespace {

constexpr int kStarsOfMap = 5;

// Stars that all regular maps together must have before this one opens; each map asks for more the later it comes.
int StarsNeeded(const Tables& tables, const Row& scene) {
  int earlier = 0;
  for (const Row& other : tables["Scene"].Rows())
    if (other.Int("scene_order") < scene.Int("scene_order")) ++earlier;
  // With a star_condition of 3, the second map in order needs 3 stars, the third 8 and the fourth
  // 13.
  return scene.Int("star_condition") + kStarsOfMap * (earlier - 1);
}

int Stars(const Player& player) {
  int stars = 0;
  // Stars of activity maps don't help to open regular ones.
  for (const auto& [id, map] : player.maps) stars += map.activity != 0 ? 0 : map.stars;
  return stars;
}

void Enter(Call& call, Map& map) {
  // Stamped while CurrentMap still means the map that is left, so its time away starts now.
  call.player.CurrentMap().active_at = call.now;
  call.player.map_id = map.id;
  ReturnTo(call, map);
  call.SendMapValues();
}

void UnlockMap(Call& call) {
  const std::string& id = call.request.Text(1);
  const Row scene = call.world.tables["Scene"].Get(id);
  if (!scene) throw Refusal("no such map");
  // Otherwise such a map could be had for stars, without its activity number.
  for (const Row& activity : call.world.tables["ActivityCasino"].Rows())
    if (activity.Text("open_scene") == id) throw Refusal("map of an activity");
  // Asking again for an open map is no error: it is sent once more and no stars are checked.
  if (!call.player.maps.contains(id)) {
    if (Stars(call.player) < StarsNeeded(call.world.tables, scene)) throw Refusal("not enough stars");
    call.player.maps.emplace(id, call.world.rules.NewMap(id, call.now));
  }
  call.Send("a021", ToJson(call.player.maps.at(id)));
}

void ChangeMap(Call& call) {
  const auto found = call.player.maps.find(call.request.Text(1));
  if (found == call.player.maps.end() || found->second.activity != 0) throw Refusal("map not unlocked");
  Enter(call, found->second);
  call.Send("a010", "0", "scene", found->first);
}

void EnterActivity(Call& call) {
  const int activity = call.Number(1, 1, 1'000'000);
  const std::string& id = call.world.tables["ActivityCasino"].Get(activity).Text("open_scene");
  if (!call.world.tables["Scene"].Get(id)) throw Refusal("no such activity");
  auto found = call.player.maps.find(id);
  // A map left from another activity in the same scene is replaced by a fresh one; within one
  // activity the progress stays.
  if (found == call.player.maps.end() || found->second.activity != activity) {
    Map fresh = call.world.rules.NewMap(id, call.now);
    fresh.activity = activity;
    fresh.activity_unlocked = fresh.activity_opened = call.now;
    found = call.player.maps.insert_or_assign(id, std::move(fresh)).first;
  }
  Enter(call, found->second);
  call.Send("a021", ToJson(found->second));
}

constexpr Answer kAnswers[] = {
    {"7020", UnlockMap},
    {"702d", ChangeMap},
    {"7060", EnterActivity},
    {"706d", EnterActivity},
};

}  // namespace

const Feature kMaps{.answers = kAnswers};

}  // namespace server
