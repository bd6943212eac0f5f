/*
 * Decides which map a player is on and whether he may be there. Regular maps are unlocked with
 * stars and changed freely, while maps of an activity can be entered only while it is open. Both
 * ways in go through Enter, which settles the time since the map was last active. LeaveClosedMap
 * moves a player off a map that has closed, and PlaceOn does so without that settling.
 */
#include <spdlog/spdlog.h>

#include <algorithm>

#include "rules/activity_calendar.h"
#include "rules/stars.h"
#include "server/requests/requests.h"

namespace server {
namespace {

constexpr const char* kCameFrom = "before_activity";  // remembered: the map that the player left for the activity's

// Stars on maps of activities don't count towards unlocking.
int Stars(const Player& player) {
  int stars = 0;
  for (const auto& [id, map] : player.maps) stars += map.activity != 0 ? 0 : map.stars;
  return stars;
}

// The activity that is played on this map, if possible one that is open now; 0 on regular ones.
int ActivityOn(World& world, const std::string& id) {
  // Falls back on the first activity listed for the map when none is open now.
  int any = 0;
  for (const Row& row : world.tables["ActivityCasino"].Rows()) {
    if (row.Text("open_scene") != id) continue;
    if (DatesOf(row, world.clock.Now()).OpenAt(world.clock.Now())) return ToInt(row.Id());
    if (any == 0) any = ToInt(row.Id());
  }
  return any;
}

// The player's own map, made when it is not there yet or belongs to an earlier activity, or to that of last year.
Map& Opened(World& world, Player& player, const std::string& id, int activity) {
  const auto found = player.maps.find(id);
  if (found != player.maps.end() && found->second.activity == activity && IsOpen(world, found->second))
    return found->second;
  Map fresh = world.rules.NewMap(id, world.clock.Now());
  fresh.activity = activity;
  // IsOpen later judges the map by this moment, so it must be set whenever an activity's map is
  // made.
  if (activity != 0) fresh.activity_unlocked = fresh.activity_opened = fresh.active_at;
  return player.maps.insert_or_assign(id, std::move(fresh)).first->second;
}

void Enter(Call& call, Map& map) {
  // Must come before map_id changes, as it stamps the map that is being left. ReturnTo counts the
  // time away from this stamp.
  call.player.CurrentMap().active_at = call.now;
  call.player.map_id = map.id;
  LetGo(map, ReturnTo(call, map));
  call.SendMapValues();
}

void UnlockMap(Call& call) {
  const std::string& id = call.request.Text(1);
  const Row scene = call.world.tables["Scene"].Get(id);
  if (!scene) throw Refusal("no such map");
  if (ActivityOn(call.world, id) != 0) throw Refusal("map of an activity");
  // A map the player has already needs no stars again.
  if (!call.player.maps.contains(id) && Stars(call.player) < StarsNeeded(scene)) throw Refusal("not enough stars");
  call.Send(Id::Net_updateMap, ToJson(Opened(call.world, call.player, id, 0)));
}

void ChangeMap(Call& call) {
  const auto found = call.player.maps.find(call.request.Text(1));
  if (found == call.player.maps.end() || found->second.activity != 0) throw Refusal("map not unlocked");
  Enter(call, found->second);
  call.Send(Id::Net_updateGameValue, "0", "scene", found->first);
}

void EnterActivity(Call& call) {
  const int activity = call.Number(1, 1, 1'000'000);
  const Row row = call.world.tables["ActivityCasino"].Get(activity);
  const std::string& id = row.Text("open_scene");
  if (!call.world.tables["Scene"].Get(id)) throw Refusal("no such activity");
  const ActivityDates dates = DatesOf(row, call.now);
  if (call.now < dates.opens) throw Refusal("activity not open yet");
  if (!dates.OpenAt(call.now)) throw Refusal("no such activity");
  // Going straight from one activity to another keeps the regular map remembered before.
  if (call.player.CurrentMap().activity == 0) call.player.memory[kCameFrom] = call.player.map_id;
  Map& map = Opened(call.world, call.player, id, activity);
  Enter(call, map);
  call.Send(Id::Net_updateMap, ToJson(map));
}

constexpr Answer kAnswers[] = {
    {Id::Net_unlockMap, UnlockMap},
    {Id::Net_changeMap, ChangeMap},
    {Id::Net_activityUnlockScene, EnterActivity},
    {Id::Net_activityOpenScene, EnterActivity},
};

}  // namespace

const Feature kMaps{.answers = kAnswers};

bool IsOpen(World& world, const Map& map) {
  if (!world.tables["Scene"].Get(map.id)) return false;
  if (map.activity == 0 || map.id == world.always_open) return true;
  // The dates are those of the run in which the map was made, not of the current one. A map from
  // last year's run is therefore closed even while this year's is open, and Opened replaces it
  // with a fresh one.
  const Row row = world.tables["ActivityCasino"].Get(map.activity);
  return DatesOf(row, map.activity_opened).OpenAt(world.clock.Now());
}

std::string FirstMap(const Tables& tables) {
  // Needs at least one row in the table when map 2 is missing.
  if (tables["Scene"].Get("2")) return "2";
  return tables["Scene"].Rows().front().Id();
}

void LeaveClosedMap(World& world, Player& player) {
  if (IsOpen(world, player.CurrentMap())) return;
  const auto stays = [&world](const auto& entry) { return entry.second.activity == 0 && IsOpen(world, entry.second); };
  auto to = player.maps.find(player.memory.value(kCameFrom, ""));
  // The remembered map may be gone or no longer in the tables; then any regular map of the
  // player's that is open will do, and failing that the first map, which PlaceOn creates if
  // needed.
  if (to == player.maps.end() || !stays(*to)) to = std::ranges::find_if(player.maps, stays);
  PlaceOn(world, player, to != player.maps.end() ? to->first : FirstMap(world.tables));
}

void PlaceOn(World& world, Player& player, const std::string& id) {
  // An unknown id leaves the player where he was.
  if (!world.tables["Scene"].Get(id)) return spdlog::warn("server: there is no map '{}'", id);
  Opened(world, player, id, ActivityOn(world, id));
  player.map_id = id;
}

}  // namespace server
