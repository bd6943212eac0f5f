/*
 * Runs one roulette table for all players. Bet takes the gold and writes the stake into the
 * player's own record, while world.roulette holds what is shared: the end of the round, who is at
 * the table and which accounts are betting. GoOn is called every second and either tells the table
 * what changed or lets SettleRound turn the wheel, pay, rank the winners and begin the next round.
 * Past rounds and the latest winners lie in the shared record of the accounts.
 */
#include <algorithm>

#include "rules/player_value.h"
#include "rules/roulette_table.h"
#include "server/requests/requests.h"

namespace server {
namespace {

// kMostPast limits the shared list of rounds and also each player's own; kMostListed limits the
// ranking pages.
constexpr std::size_t kMostPast = 20, kMostListed = 50;
constexpr Seconds kAloneSeconds = 12;                     // from the last bet to the result
constexpr std::int64_t kMostWon = 1'000'000'000'000'000;  // by one player, in all rounds

using Stakes = Roulette::Stakes;

// Reads a number from a kept record: whatever isn't an integer counts as 0, and negative ones are
// raised to 0.
std::int64_t Gold(const Json& json) {
  return json.is_number_integer() ? std::clamp<std::int64_t>(json.get<std::int64_t>(), 0, kMostWon) : 0;
}

// What a player has on the table stands in his own record: where that can't be saved, the bet was never made.
Stakes StakesOf(const Player& player) {
  // A copy, so changes to it reach the record only when Bet writes them back. No record gives an
  // empty map.
  Stakes stakes;
  const Json kept = player.memory.value("stakes", Json());
  if (kept.is_object())
    for (const auto& [key, gold] : kept.items()) stakes[ToInt(key)] = std::min<std::int64_t>(Gold(gold), kMostMoney);
  return stakes;
}

// The record holds "all", the total, "at", the time of the latest win, and "day", what was won on
// the day of that win.
std::int64_t Won(const Player& player, const char* when = "all") {
  const Json wins = player.memory.value("roulette", Json());
  return wins.is_object() ? Gold(wins.value(when, Json())) : 0;
}
// The day's sum isn't cleared at midnight; it just stops counting once "at" lies on another day.
std::int64_t WonToday(const Player& player, Seconds now) {
  return SameDay(Won(player, "at"), now) ? Won(player, "day") : 0;
}

std::int64_t Sum(const Stakes& stakes) {
  std::int64_t sum = 0;
  for (const auto& [key, gold] : stakes) sum += gold;
  return sum;
}

// Keyed by place: 500 on key 17 gives {"17": {"i": 17, "g": 500}}. StakeList has the same entries
// as a plain array.
Json StakeJson(const Stakes& stakes) {
  Json list = Json::object();
  for (const auto& [key, gold] : stakes) list[std::to_string(key)] = {{"i", key}, {"g", gold}};
  return list;
}

Json StakeList(const Stakes& stakes) {
  Json list = Json::array();
  for (const auto& [key, gold] : stakes) list.push_back({{"i", key}, {"g", gold}});
  return list;
}

// Adds up the stakes of the accounts in betting. One that withdrew may still be listed there and
// adds nothing.
Stakes Totals(World& world) {
  Stakes totals;
  for (const std::string& account : world.roulette.betting)
    if (const Player* player = world.accounts.Find(account))
      for (const auto& [key, gold] : StakesOf(*player)) totals[key] += gold;
  return totals;
}

// The last rounds as [{"p": number of the round, "n": where the ball fell}], the newest last, and who won in that one.
// They outlast the server.
Json& Kept(World& world, const char* list) {
  // A reference into the shared record, so what callers push or assign changes the record itself.
  Json& kept = world.accounts.Shared()[list];
  if (!kept.is_array()) kept = Json::array();
  return kept;
}
Json& Past(World& world) { return Kept(world, "roulette_past"); }
Json& Winners(World& world) { return Kept(world, "roulette_winners"); }

Json TableJson(World& world) {
  const Roulette& table = world.roulette;
  Json numbers = Json::array();
  for (const Json& round : Past(world)) numbers.push_back(ToInt(round.at("n").get<std::string>()));
  // Needs at least one past round, as back() of an empty list is not allowed: EnterOrLeave fills
  // the list first, and SettleRound has just turned the wheel. The stakes come from told_stakes,
  // which has to be up to date by then.
  return {{"n", Past(world).back().at("n")},
          {"c", table.at_table.size()},
          {"t", std::max<Seconds>(0, table.ends - world.clock.Now())},
          {"N", std::move(numbers)},
          {"G", StakeJson(table.told_stakes)}};
}

template <class... T>
std::string Push(std::string_view id, const T&... fields) {
  // The "0" goes in front of the given fields and moves them on by one: "gold" as the second of
  // them becomes field 3 of the line.
  return Line(id, {"0", Field(fields)...});
}

// Told once a second, however often somebody bets.
void TellTable(World& world) {
  Roulette& table = world.roulette;
  // The new totals are stored before TableJson reads told_stakes; the old ones stay in before for
  // the comparison.
  Stakes totals = Totals(world), before = std::exchange(table.told_stakes, totals);
  const std::pair state(table.at_table.size(), table.ends);
  std::string news;
  if (std::exchange(table.told_state, state) != state) news = Push(Id::Net_rouletteInfo, TableJson(world));
  // Reading a missing key gives 0 in these copies, so a place from which all stakes were withdrawn
  // is told as 0.
  for (int key = 1; key <= roulette::kLastKey; ++key)
    if (totals[key] != before[key]) news += Push(Id::Net_rouletteAllBets, key, totals[key]);
  if (news.empty()) return;
  for (const Player* player : world.online())
    if (table.at_table.contains(player->id)) world.push(*player, news);
}

int TurnWheel(World& world) {
  const int number = std::uniform_int_distribution(0, roulette::kDoubleZero)(world.random);
  Json& past = Past(world);
  // Counted on from the last round and not from the length of the list, which stops growing at
  // kMostPast.
  const int period = past.empty() ? 1 : past.back().at("p").get<int>() + 1;
  past.push_back({{"p", period}, {"n", std::to_string(number)}});
  if (past.size() > kMostPast) past.erase(0);
  return number;
}

void GiveGold(Player& player, std::int64_t gold) {
  // Added in 64 bits and cut to kMostMoney before the cast, so the sum can't overflow an int.
  player.gold = static_cast<int>(std::min<std::int64_t>(kMostMoney, player.gold + gold));
}

void CountWin(World& world, Player& player, std::int64_t gold) {
  const Seconds now = world.clock.Now();
  // Adds to the list that SettleRound emptied for this round; RankWinners puts in the rank later.
  Winners(world).push_back(
      {{"p", player.id}, {"c", 1}, {"g", gold}, {"h", player.values.value(player_value::kAvatar, "0")}});
  // The day's sum starts again by itself: with 900 in all and 400 from yesterday, a win of 100
  // leaves 1000 in all and 100 for today.
  player.memory["roulette"] = {{"all", Won(player) + gold}, {"day", WonToday(player, now) + gold}, {"at", now}};
}

// Pays one player; the result is what each winning key brought.
Stakes PayOut(World& world, Player& player, int number) {
  // The stakes are copied out first, as they are still needed for the history after they are
  // erased from the record.
  const Stakes stakes = StakesOf(player);
  Stakes won;
  for (const int key : roulette::WinningKeys(number))
    won[key] = stakes.contains(key) ? stakes.at(key) * roulette::PayoutOf(key) : 0;
  // Someone who only watches gets the winning keys with 0 each, and his record stays untouched.
  if (stakes.empty()) return won;
  // Bet took the stake already, so this is the whole payout: 100 on a key that pays 3 brings 300,
  // a gain of 200.
  GiveGold(player, Sum(won));
  player.memory.erase("stakes");
  if (Sum(won) > 0) CountWin(world, player, Sum(won));
  Json& rounds = player.memory["rounds"];
  // The number comes from the newest past round, so the wheel must have been turned before anyone
  // is paid.
  rounds.push_back({{"p", Past(world).back().at("p")}, {"A", StakeJson(stakes)}});
  if (rounds.size() > kMostPast) rounds.erase(0);
  world.accounts.Changed(player);
  return won;
}

void RankWinners(Json& winners) {
  // Equal wins keep the order in which they were paid and still get different ranks.
  std::stable_sort(winners.begin(), winners.end(), [](const Json& a, const Json& b) { return a["g"] > b["g"]; });
  int rank = 0;
  for (Json& winner : winners) winner["r"] = ++rank;
}

// The order matters: the wheel first, as payment and history read the newest round, then all
// payments, then the ranking, and the messages last, as they carry the finished list.
void SettleRound(World& world) {
  Roulette& table = world.roulette;
  const int number = TurnWheel(world);
  table.ends = world.clock.Now() + roulette::kRoundSeconds;
  Winners(world) = Json::array();
  // The stakes are about to be paid out, so the table that TableJson describes for the next round
  // starts empty.
  table.told_stakes.clear();
  struct Result {
    const Player* player;
    std::int64_t staked;
    Stakes won;
  };
  std::vector<Result> results;
  // Bettors who left the table are paid too, and watchers are added for the result. As a set of
  // accounts it holds each one once, so nobody is paid twice.
  std::set<std::string> everybody = std::exchange(table.betting, {});
  for (const Player* player : world.online())
    if (table.at_table.contains(player->id)) everybody.insert(player->account);
  for (const std::string& account : everybody)
    if (Player* player = world.accounts.Find(account)) {
      // Has to be read before PayOut erases the stakes.
      const std::int64_t staked = Sum(StakesOf(*player));
      results.push_back({player, staked, PayOut(world, *player, number)});
    }
  RankWinners(Winners(world));
  // The wheel stops at the number that comes with the next round, and the gold is told last: it would tell the result.
  const std::string next = Push(Id::Net_rouletteInfo, TableJson(world));
  // Marks the new round as told, or TellTable would send the same info again a second later.
  table.told_state = {table.at_table.size(), table.ends};
  for (const auto& [player, staked, won] : results) {
    if (table.at_table.contains(player->id))
      world.push(*player, Push(Id::Net_rouletteFinish, StakeList(won), Winners(world)) + next);
    else if (staked > 0)
      world.push(*player, Push(Id::Net_rouletteLeaveResult, static_cast<double>(Sum(won) - staked)));
    // Also for a loser, whose gold is confirmed; without a stake nothing about his gold has
    // changed.
    if (staked > 0) world.push(*player, Push(Id::Net_updateGameValue, "0", "gold", player->gold));
  }
}

// Only the seat is lost. The account stays in betting, and its stake is still played.
void LeaveWhoIsGone(World& world) {
  std::set<int> online;
  for (const Player* player : world.online()) online.insert(player->id);
  std::erase_if(world.roulette.at_table, [&](int id) { return !online.contains(id); });
}

void GoOn(World& world) {
  Roulette& table = world.roulette;
  // A result that can't be saved would be taken back: the ball waits.
  if (table.ends == 0 || world.accounts.Failing()) return;
  // Done before the table is looked at, so that nobody offline is counted in or keeps the rounds
  // going.
  LeaveWhoIsGone(world);
  if (world.clock.Now() < table.ends) return TellTable(world);
  // Stakes of players who have left still need a result, so an empty table alone doesn't stop the
  // clock.
  if (table.at_table.empty() && Totals(world).empty())
    table.ends = 0;  // until somebody comes again
  else
    SettleRound(world);
}

void EnterOrLeave(Call& call) {
  Roulette& table = call.world.roulette;
  // 1 leaves and 0 enters. Whoever leaves keeps his stakes in the round.
  if (call.Number(1, 0, 1) == 1) {
    table.at_table.erase(call.player.id);
    return;
  }
  table.at_table.insert(call.player.id);
  while (Past(call.world).size() < kMostPast) TurnWheel(call.world);  // a new table has been played at before
  // Just a stopped clock is started. This first round has no more than the betting time, so bets
  // are open at once; otherwise the player joins the running round.
  if (table.ends == 0) table.ends = call.now + roulette::kBettingSeconds;
  call.Send(Id::Net_rouletteInfo, TableJson(call.world));
  call.Send(Id::Net_roulettePlayerBets, StakeList(StakesOf(call.player)));
}

void Bet(Call& call) {
  Roulette& table = call.world.roulette;
  const int key = call.Number(1, 1, roulette::kLastKey), gold = call.Number(2, 1, kMostMoney);
  // Bets are open in the last kBettingSeconds of a round and closed before that. A stopped table
  // has ends at 0, which makes left negative and is refused too.
  const Seconds left = table.ends - call.now;
  if (!table.at_table.contains(call.player.id) || left <= 0 || left > roulette::kBettingSeconds)
    throw Refusal("no more bets");
  // Paid before the stake is written down: if this throws, no bet is kept.
  call.PayGold(gold);
  Stakes stakes = StakesOf(call.player);
  // A second bet on the same key adds up: 100 and then 50 make 150.
  stakes[key] += gold;
  Json& kept = call.player.memory["stakes"] = Json::object();
  for (const auto& [place, stake] : stakes) kept[std::to_string(place)] = stake;
  // Totals and SettleRound look at these accounts alone, and Welcome gives stakes back to an
  // account that isn't among them.
  table.betting.insert(call.player.account);
  call.SendGold();
  call.Send(Id::Net_roulettePlayerBets, StakeList(stakes));
  // Each further bet sets the end again, to 12 seconds from now, whether that is sooner or later
  // than before.
  if (table.at_table.size() == 1) table.ends = call.now + kAloneSeconds;  // nobody else is waited for
}

void Withdraw(Call& call) {
  GiveBackStakes(call.player);
  call.SendGold();
}

// The first round goes by script and shows the same win to everybody.
void FinishScriptedRound(Call& call) {
  Json& paid = call.player.memory["scripted_round"];
  // The old value is null only the first time; the mark is set before the reward is given.
  if (!std::exchange(paid, true).is_null()) throw Refusal("paid already");
  call.Reward(Money::kGold, roulette::kScriptedWin);
}

// Everybody who ever won, or today, by the gold that it was.
Json Best(Call& call, bool today) {
  std::vector<std::pair<std::int64_t, const Player*>> best;
  for (const auto& [account, player] : call.world.accounts.All())
    if (const std::int64_t gold = today ? WonToday(player, call.now) : Won(player); gold > 0)
      best.emplace_back(gold, &player);
  std::sort(best.begin(), best.end(), [](const auto& a, const auto& b) { return a.first > b.first; });
  // Cut after sorting, so that the highest sums are the ones that stay.
  best.resize(std::min(best.size(), kMostListed));
  Json rows = Json::array();
  for (const auto& [gold, player] : best)
    rows.push_back({{"p", player->id},
                    {"n", player->name},
                    {"g", ""},
                    {"r", rows.size() + 1},
                    {"v", gold},
                    {"ex", nullptr},
                    {"h", player->values.value(player_value::kAvatar, "0")},
                    {"l", ""}});
  return {{"t", 1}, {"s", 0}, {"l", 1}, {"data", std::move(rows)}};
}

void Ranks(Call& call) {
  constexpr int kWorld = 0, kToday = 1, kPrevious = 2;
  const int which = call.Number(1, kWorld, kPrevious);
  // The last round's winners are already ranked and go out as they are; the two other lists are
  // made by Best, each under an id of its own.
  if (which == kPrevious) return call.Send(Id::Net_rouletteRankInfo, Winners(call.world));
  const std::string id = which == kToday ? Id::Net_rouletteDailyRankInfo : Id::Net_rouletteWorldRankInfo;
  call.Send(id, "0", "0", Ranking(call.world, id, [&] { return Best(call, which == kToday); }));
}

void History(Call& call) {
  // Both lists carry the round's number as "p", by which a player's stakes can be matched with
  // where the ball fell.
  call.Send(Id::Net_rouletteRecord, Past(call.world), call.player.memory.value("rounds", Json::array()));
}

constexpr Answer kAnswers[] = {
    {Id::Net_rouletteEnterOrLeave, EnterOrLeave}, {Id::Net_rouletteBets, Bet},
    {Id::Net_rouletteReBets, Withdraw},           {Id::Net_rouletteGetRankInfo, Ranks},
    {Id::Net_rouletteGetRecord, History},         {Id::Net_RouletteTutorialDone, FinishScriptedRound}};

}  // namespace

const Feature kRoulette{.answers = kAnswers, .every_second = GoOn};

// Erasing the stakes after paying makes a second call give nothing.
void GiveBackStakes(Player& player) {
  GiveGold(player, Sum(StakesOf(player)));
  player.memory.erase("stakes");
}

}  // namespace server
