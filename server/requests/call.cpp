/*
 * Carries one request from its checked fields to the text of its answer. Helpers read the fields,
 * take or give money and count deeds, and each line sent is appended to one answer that is taken
 * out at the end. Most lines begin with a number that names the request, and their id depends on
 * the map being acted on at the moment of sending, so a switch of map has to come first. Failed
 * checks throw a Refusal, which is told by a notice and the true values.
 */
#include "server/requests/call.h"

#include <algorithm>
#include <limits>

#include "server/requests/requests.h"

namespace server {
namespace {

std::string_view ForActivity(std::string_view id) {
  for (const AnswerTwin& twin : Id::kAnswerTwins)
    if (twin.id == id) return twin.twin;
  return id;
}

constexpr std::chrono::seconds kRankingLasts{5};

}  // namespace

const Json& Ranking(World& world, const std::string& name, const std::function<Json()>& make) {
  const auto now = std::chrono::steady_clock::now();
  // The entry stays in the world's map, so the returned reference outlives the call, but its
  // content is replaced when the ranking is next made. The steady clock is used, so moving the
  // game's clock forward doesn't age it.
  auto& [made_at, ranking] = world.rankings[name];
  if (ranking.is_null() || now > made_at + kRankingLasts) {
    ranking = make();
    made_at = now;
  }
  return ranking;
}

Call::Call(World& world, Player& player, const Request& request)
    : world(world),
      player(player),
      request(request),
      now(world.clock.Now()),
      map_(&player.CurrentMap()),
      echo_(request.Echo()) {}

int Call::Number(std::size_t field, int least, int most) const {
  const std::optional<int> number = request.Int(field);
  if (!number || *number < least || *number > most) throw Refusal("field " + std::to_string(field) + " out of range");
  return *number;
}

Region& Call::OwnRegion(std::size_t field) {
  const auto found = OnMap().regions.find(Number(field, 1, std::numeric_limits<int>::max()));
  if (found == OnMap().regions.end()) throw Refusal("no such area on the map");
  return found->second;
}

Region& Call::BuiltRegion(std::size_t field) {
  Region& region = OwnRegion(field);
  if (!region.Built(now)) throw Refusal("area still being built");
  return region;
}

void Call::PayCash(float price) {
  // In single precision, as the client decides whether the button may be pressed.
  double& cash = OnMap().cash;
  if (static_cast<float>(cash) < price) throw Refusal("not enough cash");
  // Near 16.8 million single precision steps by 1: cash of 16777215.6 counts as 16777216 and can
  // pay that price. The lower bound of 0 keeps the remainder from going negative.
  cash = std::max(0.0, Rounded(cash - price));
}

void Call::PayDiamonds(int price) {
  if (player.diamonds < price) throw Refusal("not enough diamonds");
  player.diamonds -= price;
}

void Call::PayGold(int price) {
  if (player.gold < price) throw Refusal("not enough gold");
  player.gold -= price;
}

void Call::EarnCash(double amount) {
  OnMap().cash = Rounded(OnMap().cash + amount);
  // Income for the ranking grows only while the activity is open, and only by the whole part: 12.9
  // adds 12. Losses lower the cash but not this income.
  if (amount > 0 && OnMap().activity != 0 && IsOpen(world, OnMap()))
    OnMap().activity_income += static_cast<std::int64_t>(amount);
}

int Call::Today(const std::string& key) {
  // The first access on a new day drops all the counters of the day before, even if it only reads
  // one.
  if (!SameDay(player.day_at, now)) player.day = Json::object();
  player.day_at = now;
  return player.day.value(key, 0);
}

void Call::SetToday(const std::string& key, int value) {
  // Called for its reset. Without it the value could be written among yesterday's counters and be
  // wiped by the next read.
  Today(key);
  player.day[key] = value;
  Send(Id::Net_updateDayData, "0", Json{{"t", now}, {"V", {{key, value}}}});
}

void Call::SendList(std::string_view id, const std::vector<std::string>& fields) {
  std::vector<std::string> all = {Field(echo_)};
  all.insert(all.end(), fields.begin(), fields.end());
  Append(id, all);
}

void Call::Append(std::string_view id, const std::vector<std::string>& fields) {
  answer_ += Line(OnMap().activity != 0 ? ForActivity(id) : id, fields);
}

void Call::SendPlain(std::string_view id, std::initializer_list<std::string> fields) { answer_ += Line(id, fields); }

void Call::Reward(Money money, int amount) {
  switch (money) {
    case Money::kCash:
      EarnCash(amount);
      return SendMapValues();
    case Money::kGold:
      // Capped at kMostMoney. A total and an amount of at most a billion each add up to two
      // billion, which still fits an int.
      player.gold = std::min(kMostMoney, player.gold + amount);
      return SendGold();
    case Money::kDiamonds:
      player.diamonds = std::min(kMostMoney, player.diamonds + amount);
      return SendDiamonds();
  }
}

Json& Call::Deeds() {
  // Deeds are kept per map, and the path is created on first use. It must become an object at
  // once, since reading a value by key from null throws.
  Json& deeds = player.achievements["A"][OnMap().id]["V"];
  if (deeds.is_null()) deeds = Json::object();
  return deeds;
}

void Call::Count(Deed deed) {
  const std::string key = std::to_string(static_cast<int>(deed));
  Deeds()[key] = Deeds().value(key, 0) + 1;
  counted_ = true;
}

void Call::SendDeeds() {
  // Areas are finished by the clock, without a request.
  const std::string key = std::to_string(static_cast<int>(Deed::kBuild));
  const int built = world.rules.AreasBuilt(OnMap(), now);
  // The number of finished areas is taken as a total, not added, and a lower one is ignored, so
  // the count can't fall.
  if (built > Done(key)) {
    Deeds()[key] = built;
    counted_ = true;
  }
  if (!counted_) return;
  counted_ = false;
  Send(Id::Net_updateAchieveData, "0", Json{{"V", Deeds()}});
}

// The notice, the true values, and a line that only says that the request is done with: values that name the request
// would look like its success.
void Call::SendRefusal(std::string_view why) {
  std::string notice = Field(why);
  std::transform(notice.begin(), notice.end(), notice.begin(), [](unsigned char c) { return std::toupper(c); });
  SendPlain(Id::Net_tips, {notice});
  // The echo is 0 only while the map values go out, and is put back for the last line, which does
  // name the request.
  const int echo = std::exchange(echo_, 0);
  SendMapValues();
  echo_ = echo;
  Send(Id::Net_updateTempIncome);
}

void Call::SendMapValues() {
  Map& map = OnMap();
  // Counted anew here, so callers needn't do it after a change to the map.
  world.rules.Recount(map, now);
  if (map.activity != 0)
    Send(Id::Net_activityUpdateMapValue, map.id, map.cash, map.oxygen, map.max_oxygen, map.chest_gold,
         map.activity_income);
  else
    Send(Id::Net_updateMapValue, map.id, map.cash, map.oxygen, map.prosperity, map.stars, map.max_oxygen,
         map.chest_gold);
}

void Call::SendDiamonds() { Send(Id::Net_updateGameValue, "0", "zuan", player.diamonds); }
void Call::SendGold() { Send(Id::Net_updateGameValue, "0", "gold", player.gold); }

}  // namespace server
