// Whether the game holds a player from his first minute to his last card, and what each kind of money is good for on
// the way. Plays all maps on the server's own rules, as three kinds of players; instead of guests it pays what the
// areas promise. Takes a minute or two:
//   bench_career        bench_career evenings for this player alone
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "app/session.h"
#include "rules/gold_exchange.h"
#include "rules/staff_places.h"
#include "server/requests/requests.h"
#include "tests/support/own_process.h"

using server::Call;
using server::Json;
using server::Map;
using server::Player;
using server::Region;
using server::Request;
using server::Row;
using server::Seconds;
using Id = server::Id;

namespace {

constexpr int kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;  // seconds
constexpr int kAct = 4, kLookAround = 10;                             // seconds of play
constexpr int kTour = 2 * kHour;                                      // until his other maps have earned all they can
constexpr int kLongestVisit = 10 * kMinute;
constexpr int kSaving = 3 * kMinute;  // what he waits for a better buy
constexpr int kMostDays = 60, kCastleDays = 3;
constexpr int kListedTasks = 10, kShownTasks = 3;
constexpr double kWelcomed = 1 / 3.8;  // guests a second, as bench_economy counts them
constexpr const char* kCastle = "101";

struct Habit {
  const char* name;
  bool films;                            // watches one wherever it doubles something
  std::vector<std::pair<int, int>> day;  // minutes played, minutes away
};
const Habit kHabits[] = {
    {"sleepless", false, {{16 * 60, 8 * 60}}},
    {"evenings", true, {{30, 4 * 60}, {30, 4 * 60}, {60, 4 * 60}, {60, 9 * 60}}},
    {"breaks", true, {{30, 8 * 60}, {30, 15 * 60}}},
};

// Something that costs money: an area, a level of a facility in it, or one more member of its staff.
struct Offer {
  enum What { Area, Level, Staff } what;
  int area, facility;
  double price, gain;  // cash; a game day
  int oxygen = 0;      // needed; below 0 for what brings it
  bool diamonds = false;

  double Worth() const { return std::max(gain, 1e-9) / std::max(price, 1.0); }
};

bool Has(const Json& list, const Json& one) { return std::ranges::find(list, one) != list.end(); }

class Career {
 public:
  Career(const Habit& habit, bool castle)
      : habit_(habit), player_(accounts_.Add(server::NewPlayer(world_, 5))), castle_(castle) {
    if (castle_) {
      world_.always_open = kCastle;
      server::PlaceOn(world_, player_, kCastle);
    }
    home_ = player_.map_id;
  }

  void Play() {
    text_ = fmt::format("{}{}\n", habit_.name, castle_ ? " in the Night Castle" : "");
    for (int day = 0; day < (castle_ ? kCastleDays : kMostDays) && !(MapsDone() && CardsDone()); ++day)
      for (const auto& [play, away] : habit_.day) {
        Sit(play * kMinute);
        time_ += away * kMinute;
        server::WakeUp(world_, player_);
        ClaimAway();
      }
    if (!castle_)
      text_ += fmt::format("    at most {:.0f} minutes without anything to do before all maps were complete\n",
                           1.0 * idle_ / kMinute);
    for (const auto& [what, sum] : money_) text_ += fmt::format("    {:+11} {}\n", sum, what);
    fmt::print("{}", text_);
  }

 private:
  Map& Here() { return player_.CurrentMap(); }
  Seconds Now() { return world_.clock.Now(); }
  double Earns() { return rules_.IncomePerDay(player_, Here(), Now()) - rules_.PayPerDay(Here(), Now()); }
  bool MapsDone() const { return complete_.size() == (castle_ ? 1 : 5); }
  int CardLevels() const {
    int levels = 0;
    for (const Json& card : player_.cards) levels += card.at("l").get<int>();
    return levels;
  }
  bool CardsDone() const { return CardLevels() == 9 * 9; }

  void Tell(const std::string& what) {
    text_ += fmt::format("    {:4.1f} hours played, day {}: {:18} levels of cards {:2} of 81, gold {}, diamonds {}\n",
                         1.0 * played_ / kHour, static_cast<int>(time_ - kBegin) / kDay + 1, what, CardLevels(),
                         player_.gold, player_.diamonds);
  }

  // False when it was refused.
  bool Ask(const std::string& what, std::initializer_list<std::string> fields) {
    std::string line;
    for (const std::string& field : fields) line += (line.empty() ? "" : "\r") + field;
    const int gold = player_.gold, diamonds = player_.diamonds;
    const std::string answer = server::AnswerRequest(world_, player_, Request(line));
    if (player_.gold != gold) money_["gold: " + what] += player_.gold - gold;
    if (player_.diamonds != diamonds) money_["diamonds: " + what] += player_.diamonds - diamonds;
    return !answer.starts_with(Id::Net_tips);
  }

  void Pass(int seconds) {
    time_ += seconds;
    played_ += seconds;
    Map& map = Here();
    map.active_at = Now();
    if (habit_.films && map.buff_until <= Now()) Ask("", {Id::Net_getBuffer, "1"});
    const Request none(Id::Net_command);
    Call call(world_, player_, none);
    const double amount = Earns() * (map.buff_until > Now() ? 2 : 1) * seconds / kGameDay;
    call.EarnCash(std::max(amount, -map.cash));
    for (welcome_ += seconds * kWelcomed; welcome_ >= 1; --welcome_) call.Count(server::Deed::kWelcome);
    call.SendDeeds();
  }

  void ClaimAway() {
    if (habit_.films && Here().away_income > 0) Ask("", {Id::Net_offlineIncome, "2"});
    offers_.clear();
  }

  void Sit(int seconds) {
    const int end = played_ + seconds;
    acted_ = played_;
    TakeWhatIsDaily();
    for (int tour = played_ - kTour; played_ < end; Act()) {
      if (castle_ || played_ < tour + kTour) continue;
      tour = played_;
      for (const Row& scene : tables_["Scene"].Rows()) {
        if (scene.Id() == home_ || !player_.maps.contains(scene.Id()) || played_ >= end) continue;
        Go(scene.Id());
        for (const int leave = played_ + kLongestVisit; played_ < leave && Act();) continue;
      }
      Go(home_);
    }
  }

  void Go(const std::string& map) {
    if (map == player_.map_id || !Ask("", {Id::Net_changeMap, map})) return;
    looked_ = 0;
    ClaimAway();
  }

  bool Act() {
    const bool done = TakeWhatWaits() || OpenBox() || Spend() || ExchangeCash();
    if (done && !MapsDone()) idle_ = std::max(idle_, played_ - acted_);
    if (done) acted_ = played_;
    Pass(done ? kAct : MapsDone() ? kMinute : kLookAround);
    return done;
  }

  bool TakeWhatWaits() {
    if (played_ < looked_ + kMinute) return false;
    if (ClaimRewards() || RaiseCards() || FindMap()) return true;
    looked_ = played_;
    return false;
  }

  void TakeWhatIsDaily() {
    for (int i = 0; i < 6; ++i) {
      Ask("wheel", {Id::Net_C_RotaryTable, "1", "3"});
      Ask("wheel", {Id::Net_C_RotaryTable, "1", "1"});
      Ask("promotion", {Id::Net_C_SalesPromotion, "1"});
      Ask("VIP guests", {Id::Net_wuNvReward, "1"});
      Ask("boxes", {Id::Net_buyCardBox, "1", "1"});
    }
    Ask("promotion", {Id::Net_C_SalesPromotion, "2"});
    Ask("share", {Id::Net_share});
    Ask("people of cards", {Id::Net_FreeDiamon});
    Ask("mail", {Id::Net_AcceptAllMail});
    Pass(2 * kMinute);
  }

  bool ClaimRewards() {
    const Map& map = Here();
    for (const Row& task : OpenTasks(kListedTasks))
      if (Ask("tasks", {Id::Net_taskReward, task.Id(), "1"})) return true;
    const auto star = map.star_rewards.size() + 1, milestone = map.activity_chests.size() + 1;
    if (std::cmp_less_equal(star, map.stars) && Ask("stars", {Id::Net_StarAward, map.id, std::to_string(star)}))
      return true;
    if (castle_ &&
        Ask("milestones", {Id::Net_activityGetTaskAward, std::to_string(map.activity), std::to_string(milestone)})) {
      Tell(fmt::format("milestone {}", milestone));
      return true;
    }
    for (const Row& group : tables_["AchievementGroup"].Rows()) {
      if (group.Text("scene_id") != map.id || Has(player_.achievements["G"], server::ToInt(group.Id()))) continue;
      for (std::string_view id : server::Split(group.Text("task_list"), '#'))
        if (!Has(player_.achievements["R"], server::ToInt(id)) &&
            Ask("achievements", {Id::Net_SubAchieveReward, std::string(id)}))
          return true;
      return Ask("achievements", {Id::Net_AchieveGroupReward, group.Id()});
    }
    return false;
  }

  bool RaiseCards() {
    for (const Json& card : player_.cards) {
      const std::string id = card.at("i");
      if (!Ask("", {Id::Net_CardUpgrade, id}) && !Ask("", {Id::Net_CardStage, id})) continue;
      if (CardsDone()) Tell("cards complete");
      offers_.clear();
      return true;
    }
    return false;
  }

  // For gold the one that gives more for it.
  bool OpenBox() {
    const auto price = [&](int box) {
      const Row front = tables_["CardBoxFront"].Get(box);
      return tables_["CardBox"].Get(box).Float("gold") / (front.Float("card_num") + front.Float("pro_num"));
    };
    if (CardsDone()) return false;
    return Ask("boxes", {Id::Net_buyCardBox, "0", price(2) < price(1) ? "2" : "1"}) ||
           (NothingForDiamonds() && Ask("boxes", {Id::Net_buyCardBox, "0", "3"}));
  }
  bool NothingForDiamonds() const {
    return std::ranges::none_of(offers_,
                                [](const auto& area) { return std::ranges::any_of(area.second, &Offer::diamonds); });
  }

  // The next one as soon as it opens, or an earlier one that isn't complete.
  bool FindMap() {
    if (castle_) return false;
    for (const Row& scene : tables_["Scene"].Rows()) {
      const bool fresh = !player_.maps.contains(scene.Id());
      if (fresh ? !Ask("", {Id::Net_unlockMap, scene.Id()})
                : !complete_.contains(home_) || complete_.contains(scene.Id()))
        continue;
      home_ = scene.Id();
      if (fresh) Tell("map " + home_ + " opens");
      Go(home_);
      return true;
    }
    return false;
  }

  // What the area offers now. Each is tried on the map, to see what it would earn.
  std::vector<Offer> OffersOf(const Row& area) {
    Map& map = Here();
    const int id = server::ToInt(area.Id());
    const double before = Earns();
    const auto found = map.regions.find(id);
    if (found == map.regions.end()) {
      Region region = rules_.NewRegion(area);
      region.day_staff = region.night_staff = std::min(1, rules_.StaffPlaces(region));
      map.regions.emplace(id, region);
      const double gain = Earns() - before;
      map.regions.erase(id);
      const float price = rules_.WithCards(player_, map, id, area.Float("price"), {CardEffect::BuildPrice});
      return {{Offer::Area, id, 0, price, gain, rules_.Oxygen(region)}};
    }
    Region& region = found->second;
    std::vector<Offer> offers;
    if (!region.Built(Now())) return offers;
    const Region now = region;
    int tables = 0;
    for (int facility = id * 100; facility < id * 100 + 100; ++facility) {
      const auto standing = now.facilities.find(facility);
      const Row level = standing == now.facilities.end() ? Row() : rules_.FacilityLevel(id, facility, standing->second);
      tables += IsStaffedTable(level);
      const Row next = rules_.NextLevel(region, facility);
      if (!next) continue;
      int oxygen = next.Int("consume") - level.Int("consume");
      if (next.Int("profit_type") == 2) oxygen -= next.Int("profit") - level.Int("profit");
      region.facilities[facility] = next.Int("lv");
      offers.push_back({Offer::Level, id, facility, rules_.UpgradePrice(player_, map, region, next), Earns() - before,
                        oxygen, next.Int("price_type") == 2});
      region = now;
    }
    if (region.day_staff < StaffWithWork(area, tables)) {
      ++region.day_staff;
      ++region.night_staff;
      const Row kind = tables_["SceneAreaStaffSpecies"].Get(region.staff_kind);
      offers.push_back({Offer::Staff, id, 0, 2 * kind.Float("employ_price"), Earns() - before});
      region = now;
    }
    return offers;
  }

  bool Buy(const Offer& offer) {
    const std::string area = std::to_string(offer.area);
    const bool bought = offer.what == Offer::Area ? Ask("", {Id::Net_unlockRegion, area})
                        : offer.what == Offer::Staff
                            ? Ask("", {Id::Net_employ, "0", area})
                            : Ask("facilities", {Id::Net_upgrade, area, std::to_string(offer.facility)});
    if (!bought) return false;
    if (offer.what == Offer::Level)
      offers_.erase(offer.area);
    else
      offers_.clear();  // all areas share the guests
    return true;
  }

  // What the open tasks ask for goes first, then what pays back soonest.
  bool Spend() {
    Map& map = Here();
    const auto built = std::ranges::count_if(map.regions, [&](const auto& one) { return one.second.Built(Now()); });
    if (std::exchange(built_, built) != built) offers_.clear();
    std::vector<Offer> all;
    for (const Row& area : tables_["SceneArea"].Rows()) {
      if (area.Text("scene_id") != map.id || area.Text("showInUI") == "0") continue;
      const auto [offers, fresh] = offers_.try_emplace(server::ToInt(area.Id()));
      if (fresh) offers->second = OffersOf(area);
      std::ranges::copy(offers->second, std::back_inserter(all));
    }
    for (const Offer& offer : all)
      if (offer.diamonds && offer.price <= player_.diamonds) return Buy(offer);
    std::erase_if(all, &Offer::diamonds);
    if (all.empty() && std::cmp_equal(built, map.regions.size()) && complete_.insert(map.id).second)
      Tell("map " + map.id + " complete");

    const double within_reach = map.cash + std::max(0.0, Earns()) / kGameDay * kSaving;
    std::erase_if(all, [&](const Offer& offer) { return offer.price > within_reach; });
    if (all.empty()) return false;
    Offer best = *std::ranges::max_element(all, {}, &Offer::Worth);
    for (const Row& task : OpenTasks(kShownTasks))
      if (const auto asked = std::ranges::find_if(all, [&](const Offer& offer) { return IsAskedFor(offer, task); });
          asked != all.end())
        best = *asked;
    rules_.Recount(map, Now());
    if (best.oxygen > 0 && map.oxygen + best.oxygen > map.max_oxygen)
      best = *std::ranges::min_element(all, {},
                                       [](const Offer& offer) { return offer.oxygen / std::max(offer.price, 1.0); });
    return best.price <= map.cash && Buy(best);
  }

  std::vector<Row> OpenTasks(size_t most) {
    std::vector<Row> tasks;
    for (const Row& task : tables_["TaskData"].Rows())
      if (tasks.size() < most && task.Text("map_id") == Here().id && !Has(Here().finished_tasks, task.Id()))
        tasks.push_back(task);
    return tasks;
  }
  bool IsAskedFor(const Offer& offer, const Row& task) {
    constexpr int kBuild = 2;
    const std::string& wanted = task.Text("associat_id");
    if (task.Int("type") == kBuild) return offer.what == Offer::Area && wanted == std::to_string(offer.area);
    const auto family = [&](const Row& level) { return level.Text("list_id"); };
    return offer.what == Offer::Level && family(tables_["SceneAreaFacilityLevel"].Get(wanted)) ==
                                             family(rules_.FacilityLevel(offer.area, offer.facility, 1));
  }

  // Where it can buy nothing else.
  bool ExchangeCash() {
    if (complete_.contains(Here().id) && Ask("", {Id::Net_exchangeGold, ""}))
      Ask("cash of map " + Here().id, {Id::Net_gainChestGold, ""});
    return false;  // nothing that holds a player
  }

  static constexpr double kBegin = 536'457'600;  // 2027-01-01

  const Habit& habit_;
  double time_ = kBegin;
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
  Player& player_;
  const bool castle_;

  std::string text_;                           // what is told at the end, as others play at the same time
  std::string home_;                           // where he plays when he isn't on a tour
  int played_ = 0, acted_ = 0, looked_ = 0;    // seconds of play; when he last did something, and looked for rewards
  int idle_ = 0;                               // the longest time with nothing to do
  double welcome_ = 0;                         // guests
  std::ptrdiff_t built_ = 0;                   // areas, when the offers were made
  std::map<int, std::vector<Offer>> offers_;   // by area of the current map
  std::set<std::string> complete_;             // maps
  std::map<std::string, std::int64_t> money_;  // gold and diamonds by what they came from or went to
};

}  // namespace

int main(int argc, char** argv) {
  for (const Habit& habit : kHabits) {
    if (argc > 1 && std::string(argv[1]) != habit.name) continue;
    for (const bool castle : {false, true}) support::InAProcess([&] { Career(habit, castle).Play(); });
  }
  support::WaitForAll();
}
