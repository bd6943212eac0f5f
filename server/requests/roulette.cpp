#include <algorithm>

#include "server/requests/requests.h"

namespace server {
namespace {

constexpr Seconds kRound = 66;    // the client spins for some 26 of them
constexpr Seconds kBetting = 45;  // the last seconds of a round
constexpr int kLastKey = 50, kMostStake = 10'000'000;
constexpr std::size_t kMostPast = 20, kMostListed = 50;

using Stakes = Roulette::Stakes;

Json StakeJson(const Stakes& stakes) {
  Json list = Json::object();
  for (const auto& [key, gold] : stakes) list[std::to_string(key)] = {{"i", key}, {"g", gold}};
  return list;
}

Stakes Totals(const Roulette& table) {
  Stakes totals;
  for (const auto& [account, stakes] : table.stakes)
    for (const auto& [key, gold] : stakes) totals[key] += gold;
  return totals;
}

Json TableJson(const Roulette& table, Seconds now) {
  Json numbers = Json::array();
  for (const Roulette::Round& round : table.past) numbers.push_back(round.number);
  return {{"n", std::to_string(table.Last())},
          {"c", table.at_table.size()},
          {"t", std::max<Seconds>(0, table.ends - now)},
          {"N", std::move(numbers)},
          {"G", StakeJson(Totals(table))}};
}

std::string Push(std::string_view id, std::initializer_list<std::string> fields) {
  std::vector<std::string> all = {"0"};
  all.insert(all.end(), fields);
  return Line(id, all);
}

void TellTable(World& world, const std::string& line, int but = 0) {
  for (int player : world.roulette.at_table)
    if (player != but)
      if (const Player* found = world.accounts.FindNumber(player)) world.push(*found, line);
}

// Pays one player; the result is what each winning key brought.
Json PayOut(World& world, Player& player, const Stakes& stakes, const std::map<int, int>& keys) {
  Json won = Json::array();
  int staked = 0, sum = 0;
  for (const auto& [key, gold] : stakes) staked += gold;
  for (const auto& [key, factor] : keys) {
    const auto stake = stakes.find(key);
    const int gold = stake == stakes.end() ? 0 : stake->second * factor;
    won.push_back({{"i", key}, {"g", gold}});
    sum += gold;
  }
  player.gold = std::min(kMostMoney, player.gold + sum);
  player.memory.erase("stakes");
  if (sum > 0) {
    world.roulette.winners.push_back({{"p", player.id}, {"c", 1}, {"g", sum}, {"h", player.values.value("0", "0")}});
    Json& wins = player.memory["roulette"];
    if (!wins.is_object() || !SameDay(wins.value("at", Seconds{0}), world.clock.Now()))
      wins = {{"all", wins.is_object() ? wins.value("all", std::int64_t{0}) : 0}, {"day", 0}};
    wins["all"] = wins.value("all", std::int64_t{0}) + sum;
    wins["day"] = wins.value("day", std::int64_t{0}) + sum;
    wins["at"] = world.clock.Now();
  }
  world.accounts.Changed(player);
  if (!world.roulette.at_table.contains(player.id) && staked > 0)
    world.push(player, Push("a036", {Field(sum - staked)}));
  world.push(player, Push("a010", {"0", "gold", Field(player.gold)}));
  return won;
}

void SettleRound(World& world) {
  Roulette& table = world.roulette;
  const int period = table.Period();
  const int number = std::uniform_int_distribution(0, 37)(world.random);
  const std::map<int, int> keys = WinningKeys(number);
  table.winners = Json::array();
  std::map<int, Json> results;
  for (const auto& [account, stakes] : table.stakes) {
    Player* player = world.accounts.Find(account);
    if (!player) continue;
    results[player->id] = PayOut(world, *player, stakes, keys);
    auto& earlier = table.earlier[account];
    earlier[period] = stakes;
    if (earlier.size() > kMostPast) earlier.erase(earlier.begin());
  }
  std::sort(table.winners.begin(), table.winners.end(), [](const Json& a, const Json& b) { return a["g"] > b["g"]; });
  int rank = 0;
  for (Json& winner : table.winners) winner["r"] = ++rank;

  table.stakes.clear();
  table.past.push_back({period, number});
  if (table.past.size() > kMostPast) table.past.pop_front();
  table.ends = world.clock.Now() + kRound;
  Json none = Json::array();
  for (const auto& [key, factor] : keys) none.push_back({{"i", key}, {"g", 0}});
  for (int id : table.at_table) {
    const Player* player = world.accounts.FindNumber(id);
    const auto result = results.find(id);
    if (player)
      world.push(*player, Push("a033", {Field(result == results.end() ? none : result->second), Field(table.winners)}));
  }
  // The wheel stops at the number that comes with the next round.
  TellTable(world, Push("a030", {Field(TableJson(table, world.clock.Now()))}));
}

void TurnWheel(World& world) {
  Roulette& table = world.roulette;
  if (table.ends == 0 || world.clock.Now() < table.ends) return;
  std::erase_if(table.at_table, [&](int id) {
    const std::vector<Player*> online = world.online();
    return std::none_of(online.begin(), online.end(), [&](const Player* player) { return player->id == id; });
  });
  if (table.at_table.empty() && table.stakes.empty())
    table.ends = 0;  // until somebody comes again
  else
    SettleRound(world);
}

void EnterOrLeave(Call& call) {
  Roulette& table = call.world.roulette;
  if (call.Number(1, 0, 1) == 1) {
    table.at_table.erase(call.player.id);
    return;
  }
  table.at_table.insert(call.player.id);
  if (table.ends == 0) table.ends = call.now + kBetting;
  call.Send("a030", TableJson(table, call.now));
}

void Bet(Call& call) {
  Roulette& table = call.world.roulette;
  const int key = call.Number(1, 1, kLastKey), gold = call.Number(2, 1, kMostStake);
  const Seconds left = table.ends - call.now;
  if (!table.at_table.contains(call.player.id) || left <= 0 || left > kBetting) throw Refusal("no more bets");
  Stakes& stakes = table.stakes[call.player.account];
  if (stakes[key] > kMostStake - gold) throw Refusal("stake too high");
  call.PayGold(gold);
  stakes[key] += gold;
  int staked = 0;
  Json own = Json::array();
  for (const auto& [place, stake] : stakes) {
    if (stake > 0) own.push_back({{"i", place}, {"g", stake}});
    staked += stake;
  }
  call.player.memory["stakes"] = staked;
  call.SendGold();
  call.Send("a031", own);
  const int total = Totals(table)[key];
  call.Send("a032", key, total);
  TellTable(call.world, Push("a032", {Field(key), Field(total)}), call.player.id);
}

void Withdraw(Call& call) {
  Roulette& table = call.world.roulette;
  const auto found = table.stakes.find(call.player.account);
  const Stakes stakes = found == table.stakes.end() ? Stakes() : found->second;
  if (found != table.stakes.end()) table.stakes.erase(found);
  GiveBackStakes(call.player);
  call.SendGold();
  Stakes totals = Totals(table);
  for (const auto& [key, gold] : stakes) TellTable(call.world, Push("a032", {Field(key), Field(totals[key])}));
}

// Everybody who ever won, or today, by the gold that it was.
Json Ranking(Call& call, bool today) {
  std::vector<std::pair<std::int64_t, const Player*>> best;
  for (const auto& [account, player] : call.world.accounts.All()) {
    const Json wins = player.memory.value("roulette", Json::object());
    if (today && !SameDay(wins.value("at", Seconds{0}), call.now)) continue;
    if (const auto gold = wins.value(today ? "day" : "all", std::int64_t{0}); gold > 0)
      best.emplace_back(gold, &player);
  }
  std::sort(best.begin(), best.end(), [](const auto& a, const auto& b) { return a.first > b.first; });
  best.resize(std::min(best.size(), kMostListed));
  Json rows = Json::array();
  for (const auto& [gold, player] : best)
    rows.push_back({{"p", player->id},
                    {"n", player->name},
                    {"g", ""},
                    {"r", rows.size() + 1},
                    {"v", gold},
                    {"ex", nullptr},
                    {"h", player->values.value("0", "0")},
                    {"l", ""}});
  return {{"t", 1}, {"s", 0}, {"l", 1}, {"data", std::move(rows)}};
}

void Ranks(Call& call) {
  constexpr int kWorld = 0, kToday = 1, kPrevious = 2;
  const int which = call.Number(1, kWorld, kPrevious);
  if (which == kPrevious) return call.Send("a034", call.world.roulette.winners);
  call.Send(which == kToday ? "a071" : "a070", "0", "0", Ranking(call, which == kToday));
}

void History(Call& call) {
  const Roulette& table = call.world.roulette;
  Json all = Json::array(), own = Json::array();
  for (const Roulette::Round& round : table.past)
    all.push_back({{"p", round.period}, {"n", std::to_string(round.number)}});
  if (const auto found = table.earlier.find(call.player.account); found != table.earlier.end())
    for (const auto& [period, stakes] : found->second) own.push_back({{"p", period}, {"A", StakeJson(stakes)}});
  call.Send("a035", all, own);
}

constexpr Answer kAnswers[] = {
    {"7030", EnterOrLeave}, {"7031", Bet}, {"7032", Withdraw}, {"7033", Ranks}, {"7034", History}};

}  // namespace

const Feature kRoulette{.answers = kAnswers, .every_second = TurnWheel};

void GiveBackStakes(Player& player) {
  player.gold += player.memory.value("stakes", 0);
  player.memory.erase("stakes");
}

}  // namespace server
