// How long the game holds a player, and what gold and diamonds come from and go to. Three kinds of players play all
// maps and then the limited-time resort, which they also try as beginners. All goes by the server's own rules, but
// instead of guests the areas pay what they promise. Takes a minute:
//   bench_career        bench_career evenings for this one alone
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "app/session.h"
#include "rules/building_cost.h"
#include "rules/day_income.h"
#include "server/requests/requests.h"
#include "tests/support/own_process.h"

using server::Json;
using server::Map;
using server::Player;
using server::Row;
using Id = server::Id;

namespace {

constexpr int kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;  // seconds
constexpr int kAct = 4, kWait = 30, kLookAround = 2 * kMinute;        // seconds
constexpr int kMostActs = 100;                                        // on a map that he only looks after
constexpr int kListedTasks = 10;
constexpr int kMostDays = 60, kCastleDays = 3;
constexpr double kExchanges = 1 / 3.8;  // of chips a second, as bench_economy counts them
constexpr const char* kCastle = "101";

// Played and away minutes add up to 24 hours in each habit, 180 and 1260 for "evenings", so one
// run through the list is about a day. PlayDay's tour of the maps comes on top.
struct Habit {
  const char* name;
  bool films;                            // watches one wherever it doubles something
  std::vector<std::pair<int, int>> day;  // minutes played, minutes away
};
const Habit kHabits[] = {
    {"sleepless", false, {{240, 0}, {240, 0}, {240, 0}, {240, 8 * 60}}},
    {"evenings", true, {{30, 4 * 60}, {30, 4 * 60}, {60, 4 * 60}, {60, 9 * 60}}},
    {"breaks", true, {{30, 8 * 60}, {30, 15 * 60}}},
};

bool Has(const Json& list, const Json& one) { return std::ranges::count(list, one) > 0; }

// One player in a server world of his own. What Act tries returns true once the server has
// accepted something. Only Pass and the time away in PlayDay move the clock. The clock and the
// world hold lambdas that capture this, so a Career must stay where it was made.
class Career {
 public:
  explicit Career(const Habit& habit) : habit_(habit) {}

  void PlayMaps() {
    text_ = fmt::format("{}\n", habit_.name);
    for (int day = 0; day < kMostDays && !(MapsDone() && CardsDone()); ++day) PlayDay();
    Print();
  }

  void PlayCastle() {
    text_ = fmt::format("{} in the Night Castle, {} levels of cards\n", habit_.name, CardLevels());
    // Days and hours count afresh from here, while the time, cards, gold and diamonds carry on
    // from PlayMaps if that ran before. look_at_ has to go back along with played_, or LookAround
    // would wait until the new count caught up with the old one.
    begin_ = time_;
    played_ = look_at_ = 0;
    world_.always_open = home_ = kCastle;
    server::PlaceOn(world_, player_, kCastle);
    for (int day = 0; day < kCastleDays; ++day) {
      PlayDay();
      Tell(fmt::format("{:.0f} million earned", static_cast<double>(Here().activity_income) / 1e6));
    }
    Print();
  }

 private:
  Map& Here() { return player_.CurrentMap(); }
  bool InCastle() { return Here().activity != 0; }
  double Earns() { return rules_.IncomePerDay(player_, Here(), clock_.Now()) - rules_.PayPerDay(Here(), clock_.Now()); }
  int CardLevels() const {
    int levels = 0;
    for (const Json& card : player_.cards) levels += card.at("l").get<int>();
    return levels;
  }
  bool CardsDone() const { return CardLevels() == 9 * 9; }
  bool MapsDone() const { return complete_.size() == 5; }

  void Tell(const std::string& what) {
    // 90000 seconds after begin_ are day 2, as 90000 / 86400 gives 1 and the first day has number
    // 1.
    text_ += fmt::format("    day {:2}, {:5.1f} hours played: {:18} levels of cards {:2}, gold {}, diamonds {}\n",
                         static_cast<int>(time_ - begin_) / kDay + 1, 1.0 * played_ / kHour, what, CardLevels(),
                         player_.gold, player_.diamonds);
  }

  void Print() {
    // Leaves money_ empty, so the castle after the maps lists just its own sums.
    for (const auto& [what, sum] : std::exchange(money_, {})) text_ += fmt::format("    {:+11} {}\n", sum, what);
    fmt::print("{}", text_);
  }

  // False when it was refused.
  bool Ask(const std::string& what, const std::string& request) {
    const int gold = player_.gold, diamonds = player_.diamonds;
    // The line break in front lets the search find a refusal in the first line of the answer just
    // as in later ones.
    const std::string answer = '\n' + server::AnswerRequest(world_, player_, server::Request(request));
    if (player_.gold != gold) money_["gold: " + what] += player_.gold - gold;
    if (player_.diamonds != diamonds) money_["diamonds: " + what] += player_.diamonds - diamonds;
    return answer.find(fmt::format("\n{}\r", Id::Net_tips)) == answer.npos;
  }
  template <class... T>
  bool Ask(const std::string& what, const char* id, const T&... fields) {
    // Each field follows a carriage return, so 1 and 3 become id\r1\r3. An empty text still adds
    // its carriage return.
    return Ask(what, id + (std::string() + ... + fmt::format("\r{}", fields)));
  }

  void PlayDay() {
    for (const auto& [minutes, away] : habit_.day) {
      TakeWhatIsDaily();
      // A tour of the maps he owns, without the one he stands on when its turn comes, as Go is
      // false there. A stop ends with the first Act that finds nothing to do, or after 100.
      for (const Row& scene : tables_["Scene"].Rows())
        if (!InCastle() && player_.maps.contains(scene.Id()) && Go(scene.Id()))
          for (int i = 0; i < kMostActs && Act(); ++i) continue;
      Go(home_);
      // Counted from the end of the tour, so that doesn't shorten the minutes of the habit. Act
      // passes at least 4 seconds, so the loop ends.
      for (const int end = played_ + minutes * kMinute; played_ < end;) Act();
      time_ += away * kMinute;
      server::WakeUp(world_, player_);
      DoubleAway();
    }
  }

  bool Go(const std::string& map) {
    if (map == player_.map_id || !Ask("", Id::Net_changeMap, map)) return false;
    DoubleAway();
    return true;
  }
  void DoubleAway() {
    if (habit_.films && Here().away_income > 0) Ask("", Id::Net_offlineIncome, 2);
  }

  // One thing; false when there was nothing to do.
  bool Act() {
    // The first success ends the act. Exchanging cash counts as nothing done, so it takes the long
    // wait and ends a stop of PlayDay's tour.
    const bool done = LookAround() || Buy();
    if (!done) ExchangeCash();
    Pass(done ? kAct : kWait);
    return done;
  }

  // All but buying, until there is nothing left, and again some time later.
  bool LookAround() {
    // look_at_ moves only after a look in vain: one at 600 seconds played puts the next at 720.
    // After a success the next act looks again at once.
    if (played_ < look_at_) return false;
    if (Claim() || RaiseCard() || OpenChest() || Hire() || FindMap()) return true;
    look_at_ = played_ + kLookAround;
    return false;
  }

  void Pass(int seconds) {
    time_ += seconds;
    played_ += seconds;
    Map& map = Here();
    map.active_at = clock_.Now();
    // Comes before the income is worked out, so a film that the server accepts can already double
    // the seconds just passed.
    if (habit_.films && map.buff_until <= clock_.Now()) Ask("", Id::Net_getBuffer, 1);
    const server::Request none(Id::Net_command);
    server::Call call(world_, player_, none);
    // Earns() is for a whole game day and can be negative, as wages are taken off. A loss stops at
    // the cash there is: with 50 left and 80 due, 50 go.
    const double amount = Earns() * (map.buff_until > clock_.Now() ? 2 : 1) * seconds / kGameDay;
    call.EarnCash(std::max(amount, -map.cash));
    // The rest is kept for the next time: 4 seconds make 1.05 exchanges, so one is counted and
    // 0.05 stays.
    for (exchanges_ += seconds * kExchanges; exchanges_ >= 1; --exchanges_) call.Count(server::Deed::kExchange);
    call.SendDeeds();
  }

  void TakeWhatIsDaily() {
    for (int i = 0; i < 6; ++i) {
      Ask("wheel", Id::Net_C_RotaryTable, 1, 3);
      Ask("wheel", Id::Net_C_RotaryTable, 1, 1);
      Ask("promotion", Id::Net_C_SalesPromotion, 1);
      Ask("VIP guests", Id::Net_wuNvReward, 1);
      Ask("chests", Id::Net_buyCardBox, 1, 1);
    }
    Ask("promotion", Id::Net_C_SalesPromotion, 2);
    Ask("share", Id::Net_share);
    Ask("people of cards", Id::Net_FreeDiamon);
    Ask("mail", Id::Net_AcceptAllMail);
  }

  bool Claim() {
    const Map& map = Here();
    if (InCastle()) {  // which has neither stars nor achievements
      // Milestones go in order: with two chests taken, the third is asked for.
      const auto milestone = map.activity_chests.size() + 1;
      if (!Ask("milestones", Id::Net_activityGetTaskAward, map.activity, milestone)) return ClaimTask();
      Tell(fmt::format("milestone {}", milestone));
      return true;
    }
    if (ClaimTask() || Ask("stars", Id::Net_StarAward, map.id, map.star_rewards.size() + 1)) return true;
    // Only the first group of this map that is still unclaimed gets tried, its parts before the
    // group itself. The return in the loop makes later groups wait for it.
    for (const Row& group : tables_["AchievementGroup"].Rows()) {
      if (group.Text("scene_id") != map.id || Has(player_.achievements["G"], group.Int("id"))) continue;
      for (std::string_view id : server::Split(group.Text("task_list"), '#'))
        if (Ask("achievements", Id::Net_SubAchieveReward, id)) return true;
      return Ask("achievements", Id::Net_AchieveGroupReward, group.Id());
    }
    return false;
  }
  bool ClaimTask() {
    // Finished tasks and those of other maps don't count, so only the first ten open ones in the
    // order of the table can be claimed.
    int listed = 0;
    for (const Row& task : tables_["TaskData"].Rows()) {
      if (task.Text("map_id") != Here().id || Has(Here().finished_tasks, task.Id())) continue;
      if (Ask("tasks", Id::Net_taskReward, task.Id(), 1)) return true;
      if (++listed == kListedTasks) break;
    }
    return false;
  }

  bool RaiseCard() {
    if (CardsDone()) return false;
    for (const Json& card : player_.cards) {
      const std::string id = card.at("i");
      // Goes on to the next card only when both requests were refused. The loop ends with the
      // first success, so it doesn't run on over cards that a request may have changed.
      if (!Ask("", Id::Net_CardUpgrade, id) && !Ask("", Id::Net_CardStage, id)) continue;
      if (CardsDone()) Tell("cards complete");
      return true;
    }
    return false;
  }

  bool OpenChest() {
    constexpr int kRare = 2, kLegendary = 3;
    return !CardsDone() && (Ask("chests", Id::Net_buyCardBox, 0, kRare) ||
                            (complete_.contains(Here().id) && Ask("chests", Id::Net_buyCardBox, 0, kLegendary)));
  }

  bool Hire() {
    return std::ranges::any_of(Here().regions, [this](const auto& entry) {
      const auto& [id, region] = entry;
      return region.day_staff < rules_.StaffPlaces(region) && Ask("", Id::Net_employ, 0, id);
    });
  }

  struct Offer {
    float price;
    bool diamonds, oxygen;
    std::string request;
  };

  // Areas, and levels of what stands in them, the cheapest first.
  std::vector<Offer> Offers() {
    std::vector<Offer> offers;
    for (const Row& area : tables_["SceneArea"].Rows()) {
      const int id = area.Int("id");
      if (area.Text("scene_id") != Here().id || !server::IsBusiness(area)) continue;
      const auto found = Here().regions.find(id);
      // An area being built gets an infinite price. Buy can't afford that, but since it isn't for
      // diamonds it keeps the map from counting as complete. The facilities of an open area have
      // its id times 100 and up: area 12 has 1200 to 1299.
      if (found == Here().regions.end())
        offers.push_back({area.Float("price"), false, false, fmt::format("{}\r{}", Id::Net_unlockRegion, id)});
      else if (!found->second.Built(clock_.Now()))
        offers.push_back({HUGE_VALF, false, false, ""});  // later
      else
        for (int facility = id * 100; facility < id * 100 + 100; ++facility)
          if (const Row next = rules_.NextLevel(found->second, facility))
            offers.push_back({next.Float("price"), CostsDiamonds(next), next.Int("profit_type") == 2,
                              fmt::format("{}\r{}\r{}", Id::Net_upgrade, id, facility)});
    }
    std::ranges::sort(offers, {}, &Offer::price);
    return offers;
  }

  // What was refused needs more oxygen: then only what brings some will do.
  bool Buy() {
    const std::vector<Offer> offers = Offers();
    // Complete means that nothing is left to buy for cash, which an empty list fulfils too. insert
    // is true only the first time, so this is told once.
    if (std::ranges::all_of(offers, &Offer::diamonds) && complete_.insert(Here().id).second)
      Tell("map " + Here().id + " complete");
    // If offers of 100, 200 and 300 are affordable and only the second brings oxygen, a refusal of
    // the first leads to the second, and the third is left out.
    bool short_of_oxygen = false;
    for (const Offer& offer : offers) {
      const bool affordable = offer.price <= (offer.diamonds ? player_.diamonds : Here().cash);
      if (!affordable || (short_of_oxygen && !offer.oxygen)) continue;
      if (Ask("facilities", offer.request)) return true;
      short_of_oxygen = true;
    }
    return false;
  }

  // The next one as soon as it opens, or else one that isn't complete.
  bool FindMap() {
    if (InCastle()) return false;
    for (const Row& scene : tables_["Scene"].Rows()) {
      const bool fresh = !player_.maps.contains(scene.Id());
      // A map he doesn't own is taken whenever the server allows it. One he owns is chosen only if
      // home_ is complete and that one isn't.
      if (fresh ? !Ask("", Id::Net_unlockMap, scene.Id())
                : !complete_.contains(home_) || complete_.contains(scene.Id()))
        continue;
      home_ = scene.Id();
      if (fresh) Tell("map " + home_ + " opens");
      return Go(home_);
    }
    return false;
  }

  // Where it can buy nothing else.
  void ExchangeCash() {
    // The cash is collected only after the exchange was accepted, and booked by map.
    if (!InCastle() && complete_.contains(Here().id) && Ask("", Id::Net_exchangeGold, ""))
      Ask("cash of map " + Here().id, Id::Net_gainChestGold, "");
  }

  const Habit& habit_;
  // The order of these members matters, as each is set up from earlier ones: begin_ from time_,
  // rules_ from tables_, world_ from the four before it, player_ from world_, home_ from player_.
  double time_ = 536'457'600, begin_ = time_;  // 2027-01-01
  const server::Tables tables_{{app::DataFolder() + "/tables"}};
  const server::Rules rules_{tables_};
  server::Accounts accounts_{{}};
  server::Clock clock_{[this] { return time_; }, 1, {}};
  server::World world_{.tables = tables_,
                       .rules = rules_,
                       .accounts = accounts_,
                       .clock = clock_,
                       .random = server::Chance(1),
                       .online = [this] { return std::vector<Player*>{&player_}; },
                       .push = [](const Player& /*player*/, const std::string& /*line*/) {}};
  Player& player_ = accounts_.Add(server::NewPlayer(world_, 5));

  std::string text_;                   // printed at the end, as others play at the same time
  std::string home_ = player_.map_id;  // where he plays when he doesn't look after other maps
  int played_ = 0, look_at_ = 0;       // seconds
  double exchanges_ = 0;               // of chips
  std::set<std::string> complete_;     // maps
  std::map<std::string, int> money_;   // gold and diamonds by what they came from or went to
};

}  // namespace

int main(int argc, char** argv) {
  for (const Habit& habit : kHabits) {
    if (argc > 1 && std::string(argv[1]) != habit.name) continue;
    // Here a beginner enters the resort. Below, one Career does both, so the cards and gold from
    // the maps come along.
    support::InAProcess([&] { Career(habit).PlayCastle(); });
    support::InAProcess([&] {
      Career career(habit);
      career.PlayMaps();
      career.PlayCastle();
    });
  }
  support::WaitForAll();
}
