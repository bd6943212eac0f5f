/*
 * Lets players claim rewards for the income they made in a limited-time activity, shows them its
 * ranking, and mails the prizes once it has closed. Income, claimed milestones and the mark that
 * the ranking was settled are all kept on the player's map of that activity. A run is told apart
 * by the activity's number together with its closing time, so an activity that returns later gets
 * a ranking of its own. Claims and ranking views come as requests, while the payout is called
 * every second.
 */
#include <algorithm>
#include <functional>
#include <set>

#include "rules/activity_calendar.h"
#include "rules/player_value.h"
#include "server/requests/card_boxes.h"
#include "server/requests/purchases.h"
#include "server/requests/requests.h"

namespace server {
namespace {

constexpr std::ptrdiff_t kMostListed = 50;

// When the activity closes, or closed, that the player took part in on this map; 0 when it was over already.
Seconds ClosingOf(World& world, const Map& map) {
  const Seconds closes = DatesOf(world.tables["ActivityCasino"].Get(map.activity), map.activity_opened).closes;
  return map.activity_opened < closes ? closes : 0;
}

// Points into the stored accounts, so a list of places is meant to be used up at once and not
// kept.
struct Place {
  const Player* player;
  const Map* map;
};

// Those who earned something in an activity, the best first. Each year's is one of its own.
std::vector<Place> Ranking(World& world, int activity, Seconds closes) {
  std::vector<Place> places;
  for (const auto& [account, player] : world.accounts.All())
    for (const auto& [id, map] : player.maps)
      if (map.activity == activity && map.activity_income > 0 && ClosingOf(world, map) == closes)
        places.push_back({&player, &map});
  // The sort is stable: equal incomes stay in the order in which the accounts were walked.
  std::ranges::stable_sort(places, std::greater(), [](const Place& place) { return place.map->activity_income; });
  return places;
}

// The milestones of a map's income are numbered from 1 on, in the order of the table.
Row Milestone(const Call& call, const std::string& map, int number) {
  const std::string& group = call.world.tables["ActivityCasinoScene"].Get(map).Text("act_proc");
  // Only rows of the map's group count down. For number 2 the first match leaves 1 and the second
  // leaves 0, which returns that row. Past the last milestone the result is an empty row, which
  // the claim refuses.
  for (const Row& row : call.world.tables["ActivityCasinoTask"].Rows())
    if (row.Text("group") == group && --number == 0) return row;
  return {};
}

CardPieces CardsIn(Call& call, const Row& milestone) {
  // The text is a card and a number: "12#5" gives five pieces of card 12, stored under that card's
  // item id. Any other form, or a number below 1, gives no pieces.
  const std::vector<std::string_view> card = Split(milestone.Text("card"), '#');
  const int number = card.size() == 2 ? ToInt(card[1]) : 0;
  return number > 0 ? CardPieces{{call.world.tables["Card"].Get(card[0]).Text("itemid"), number}} : CardPieces{};
}

void ClaimMilestone(Call& call) {
  const int activity = call.Number(1, 1, 1'000'000);
  const int number = call.Number(2, 1, 1000);
  const auto found =
      std::ranges::find(call.player.maps, activity, [](const auto& entry) { return entry.second.activity; });
  if (found == call.player.maps.end() || !IsOpen(call.world, found->second)) throw Refusal("no such activity");
  Map& map = found->second;
  // Must come before anything is sent, because the map acted on decides whether an answer goes out
  // under its activity twin. The player's current map may be another one.
  call.ActOn(map);
  const Row row = Milestone(call, map.id, number);
  if (!row || map.activity_income < row.Int("progress")) throw Refusal("not achieved yet");
  Json& claimed = map.activity_chests;
  if (std::ranges::count(claimed, Json(number)) > 0) {
    call.Send(Id::Net_activityGetReward, claimed);  // the client doesn't know
    throw Refusal("claimed already");
  }
  // Noted only after every check has passed, since a refusal must leave the player unchanged.
  claimed.push_back(number);
  if (row.Int("zuan") > 0) call.Reward(Money::kDiamonds, row.Int("zuan"));
  GrantManager(call, row.Int("general"));
  AddPieces(call, CardsIn(call, row));
  const CardPieces unpacked = DrawBox(call.world, row.Int("box"));
  AddPieces(call, unpacked);
  call.Send(Id::Net_activityGetReward, claimed);
  if (!unpacked.empty()) call.Send(Id::Net_updateOpenData, Json(unpacked));
}

void Ranks(Call& call) {
  const int activity = call.Number(1, 1, 1'000'000);
  const Row row = call.world.tables["ActivityCasino"].Get(activity);
  if (!row) throw Refusal("no such activity");  // each ranking is kept
  // Built at most once in some seconds for all who ask, so the incomes shown may lag a little
  // behind. The ids are kept in a list parallel to the places, because the place records
  // themselves don't hold them.
  const Json& ranking = Ranking(call.world, "activity " + std::to_string(activity), [&] {
    Json all = {{"players", Json::array()}, {"places", Json::array()}};
    for (const auto& [player, map] : Ranking(call.world, activity, DatesOf(row, call.now).closes)) {
      all["players"].push_back(player->id);
      // The id was added just above, so the size is already the rank counted from 1.
      all["places"].push_back({{"r", all["players"].size()},
                               {"h", player->values.value(player_value::kAvatar, "0")},
                               {"n", player->name},
                               {"v", std::to_string(map->activity_income)}});
    }
    return all;
  });
  const Json &players = ranking["players"], &places = ranking["places"];
  // A player who isn't ranked gets an index equal to the number of places, and so an empty object.
  // One at rank 73 still gets his own place, though the list ends at 50.
  const auto own = std::ranges::find(players, Json(call.player.id)) - players.begin();
  const auto listed = std::min<std::ptrdiff_t>(kMostListed, std::ssize(places));
  call.Send(Id::Net_activityRspRankData, own < std::ssize(places) ? places[own] : Json::object(),
            Json{{"data", Json(places.begin(), places.begin() + listed)}});
}

Row PrizeOf(World& world, const Map& map, int rank) {
  const std::string& group = world.tables["ActivityCasinoScene"].Get(map.id).Text("act_rank");
  // Both ends of a range belong to it: with a row for 2 to 10, ranks 2 and 10 get the same prize.
  // A rank outside all ranges gives an empty row and thus no mail.
  for (const Row& prize : world.tables["ActivityCasinoRank"].Rows())
    if (prize.Text("group") == group && prize.Int("rank_start") <= rank && rank <= prize.Int("rank_end")) return prize;
  return {};
}

void SendPrize(World& world, Player& player, const Row& prize, int rank) {
  Json& mail = SendMail(player, world.clock.Now(), world.tables["Mail"].Get("ranking"));
  mail["r"] = prize.Text("reward");
  auto text = mail["content"].get<std::string>();
  // Replaces each placeholder, three characters long, with the rank. The loop ends because digits
  // can't form a new placeholder.
  for (std::size_t at; (at = text.find("{0}")) != text.npos;) text.replace(at, 3, std::to_string(rank));
  mail["content"] = text;
  world.push(player, Line(Id::Net_NewMail, {Field(mail)}));
}

// When an activity is over its ranking is paid by mail, also to those who aren't there.
void PayRankings(World& world) {
  // A set, so that a run is ranked once however many players took part in it.
  std::set<std::pair<int, Seconds>> over;
  for (const auto& [account, player] : world.accounts.All())
    for (const auto& [id, map] : player.maps)
      if (map.activity != 0 && !map.activity_ranked && map.activity_income > 0 &&
          world.tables["ActivityCasinoScene"].Get(id))  // else the prizes wait for tables that have them
        if (const Seconds closes = ClosingOf(world, map); closes > 0 && closes <= world.clock.Now())
          over.emplace(map.activity, closes);
  for (const auto& [activity, closes] : over) {
    int rank = 0;
    for (const auto& [ranked, on] : Ranking(world, activity, closes)) {
      // Counted before the paid ones are skipped, so they keep their places and nobody behind them
      // moves up.
      ++rank;
      Player& player = *world.accounts.Find(ranked->account);
      Map& map = player.maps.at(on->id);
      // Marked even when the rank earns no prize. Otherwise the map would be found again every
      // second.
      if (std::exchange(map.activity_ranked, true)) continue;
      if (const Row prize = PrizeOf(world, map, rank)) SendPrize(world, player, prize, rank);
      world.accounts.Changed(player);
    }
  }
}

constexpr Answer kAnswers[] = {{Id::Net_activityGetTaskAward, ClaimMilestone}, {Id::Net_activityReqRankData, Ranks}};

}  // namespace

const Feature kActivity{.answers = kAnswers, .every_second = PayRankings};

}  // namespace server
