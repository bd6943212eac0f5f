/*
 * Answers the claims for single achievements, for groups of them and for the stars of a map. Each
 * handler refuses by throwing before it notes the claim, then pays through Give and sends the
 * client the new list of claims. The lists build on each other: claimed achievements in "R" allow
 * the claim of their group, and a claimed group in "G" makes CurrentGroup move on to the next.
 */
#include <algorithm>
#include <array>

#include "server/requests/requests.h"

namespace server {
namespace {

bool Has(const Json& list, int id) { return std::find(list.begin(), list.end(), id) != list.end(); }

// Types of rewards here: 1 cash, 2 gold, 3 diamonds.
void Give(Call& call, int type, int amount) {
  constexpr std::array kMoney = {Money::kCash, Money::kGold, Money::kDiamonds};
  // Type 2 takes kMoney[1], gold. A type outside 1 to 3 pays nothing and raises no error.
  if (type >= 1 && type <= 3) call.Reward(kMoney[static_cast<std::size_t>(type - 1)], amount);
}

Map& MapOf(Call& call, const std::string& id) {
  const auto found = call.player.maps.find(id);
  if (found == call.player.maps.end()) throw Refusal("map not unlocked");
  return found->second;
}

// The group that the player works on: the map's first one whose reward is still to be claimed.
Row CurrentGroup(const Call& call, const std::string& map) {
  // The order of the table's rows decides which group comes first. When all of the map's groups
  // are claimed the result is an empty row, which ClaimGroup tests for.
  for (const Row& group : call.world.tables["AchievementGroup"].Rows())
    if (group.Text("scene_id") == map && !Has(call.player.achievements["G"], ToInt(group.Id()))) return group;
  return {};
}

std::vector<int> Members(const Row& group) {
  std::vector<int> ids;
  for (std::string_view id : Split(group.Text("task_list"), '#')) ids.push_back(ToInt(id));
  return ids;
}

void ClaimAchievement(Call& call) {
  const int id = call.Number(1, 1, 1'000'000);
  const std::vector<int> members = Members(CurrentGroup(call, call.OnMap().id));
  // Achievements of later groups are refused, even if their target is already reached.
  if (std::find(members.begin(), members.end(), id) == members.end()) throw Refusal("no achievement of now");
  Json& claimed = call.player.achievements["R"];
  if (Has(claimed, id)) {
    call.Send(Id::Net_updateAchieves, claimed);  // the client doesn't know
    throw Refusal("claimed already");
  }
  const Row row = call.world.tables["Achievement"].Get(id);
  if (call.Done(row.Text("target_type")) < row.Int("target_value")) throw Refusal("not achieved yet");
  // Noted only after the last refusal, so a refused claim pays nothing and leaves the list as it
  // was.
  claimed.push_back(id);
  Give(call, row.Int("reward_type"), row.Int("reward_value"));
  call.Send(Id::Net_updateAchieves, claimed);
}

void ClaimGroup(Call& call) {
  const int id = call.Number(1, 1, 1'000'000);
  const Row group = CurrentGroup(call, call.OnMap().id);
  if (!group || ToInt(group.Id()) != id) throw Refusal("no group of now");
  // The members must have been claimed one by one; having reached their targets isn't enough.
  for (int member : Members(group))
    if (!Has(call.player.achievements["R"], member)) throw Refusal("not achieved yet");
  // This ends the group: CurrentGroup skips it from now on, so the same request sent again is
  // refused as not of now.
  call.player.achievements["G"].push_back(id);
  // "1_500#3_10" pays 500 cash and 10 diamonds. An entry without exactly two parts is skipped.
  for (std::string_view entry : Split(group.Text("reward"), '#')) {
    const std::vector<std::string_view> parts = Split(entry, '_');
    if (parts.size() == 2) Give(call, ToInt(parts[0]), ToInt(parts[1]));
  }
  call.Send(Id::Net_updateAchieveGroups, call.player.achievements["G"]);
}

// One reward for each star of a map.
void ClaimStar(Call& call) {
  // The client names the map, which needn't be the one he is on.
  Map& map = MapOf(call, call.request.Text(1));
  const int star = call.Number(2, 1, 100);
  call.ActOn(map);
  // Must come before the comparison below, which relies on `map.stars` being up to date.
  call.world.rules.Recount(map, call.now);
  const std::string& stars = call.world.tables["Scene"].Get(map.id).Text("star_id");
  const Row row = call.world.tables["SceneStar"].Find({{"star_id", stars}, {"lv", std::to_string(star)}});
  if (!row || map.stars < star) throw Refusal("star not reached");
  // Only this star is looked up, so stars may be claimed in any order: 3 before 1, if the map has
  // 3.
  if (Has(map.star_rewards, star)) {
    call.Send(Id::Net_updateStarReward, map.star_rewards);  // the client doesn't know
    throw Refusal("claimed already");
  }
  map.star_rewards.push_back(star);
  Give(call, row.Int("reward_type"), row.Int("reward_value"));
  call.Send(Id::Net_updateStarReward, map.star_rewards);
}

constexpr Answer kAnswers[] = {{Id::Net_StarAward, ClaimStar},
                               {Id::Net_AchieveGroupReward, ClaimGroup},
                               {Id::Net_SubAchieveReward, ClaimAchievement}};

}  // namespace

const Feature kAchievements{.answers = kAnswers};

}  // namespace server
