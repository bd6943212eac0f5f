#include <algorithm>

#include "server/requests/card_boxes.h"
#include "server/requests/requests.h"

namespace server {
namespace {

constexpr std::size_t kMostListed = 50;

// The player's map of this limited-time activity.
const Map* MapOf(const Player& player, int activity) {
  for (const auto& [id, map] : player.maps)
    if (map.activity == activity) return &map;
  return nullptr;
}

// The milestones of a map's income are numbered from 1 on, in the order of the table.
Row Milestone(const Call& call, const std::string& map, int number) {
  const std::string& group = call.world.tables["ActivityCasinoScene"].Get(map).Text("act_proc");
  for (const Row& row : call.world.tables["ActivityCasinoTask"].Rows())
    if (row.Text("group") == group && --number == 0) return row;
  return {};
}

void ClaimMilestone(Call& call) {
  const Map* found = MapOf(call.player, call.Number(1, 1, 1'000'000));
  if (!found) throw Refusal("no such activity");
  Map& map = call.player.maps.at(found->id);
  const int number = call.Number(2, 1, 1000);
  const Row row = Milestone(call, map.id, number);
  if (!row || map.activity_income < row.Int("progress")) throw Refusal("not achieved yet");
  Json& claimed = map.activity_chests;
  if (std::find(claimed.begin(), claimed.end(), number) != claimed.end()) throw Refusal("claimed already");
  claimed.push_back(number);
  call.ActOn(map);
  if (row.Int("zuan") > 0) call.Reward(Money::kDiamonds, row.Int("zuan"));
  const CardPieces pieces = DrawBox(call.world, row.Int("box"));
  AddPieces(call, pieces);
  call.Send("a06b", claimed);
  if (!pieces.empty()) call.Send("a03a", Json(pieces));
}

// Everybody's income on the map of the activity.
void Ranks(Call& call) {
  const int activity = call.Number(1, 1, 1'000'000);
  std::vector<std::pair<std::int64_t, const Player*>> best;
  for (const auto& [account, player] : call.world.accounts.All())
    if (const Map* map = MapOf(player, activity); map && map->activity_income > 0)
      best.emplace_back(map->activity_income, &player);
  std::stable_sort(best.begin(), best.end(), [](const auto& a, const auto& b) { return a.first > b.first; });
  Json own = Json::object(), rows = Json::array();
  int rank = 0;
  for (const auto& [income, player] : best) {
    const Json row = {
        {"r", ++rank}, {"h", player->values.value("0", "0")}, {"n", player->name}, {"v", std::to_string(income)}};
    if (player == &call.player) own = row;
    if (rows.size() < kMostListed) rows.push_back(row);
  }
  call.Send("a06c", own, Json{{"data", std::move(rows)}});
}

constexpr Answer kAnswers[] = {{"706e", ClaimMilestone}, {"706f", Ranks}};

}  // namespace

const Feature kActivity{.answers = kAnswers};

}  // namespace server
