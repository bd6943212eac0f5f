/*
 * Plays roulette against a running GameServer over its port and checks the gold it reports after
 * bets, rounds, restarts and failed saves. Guest keeps its own count of gold and stakes beside the
 * server's, and the fixture owns the server, its accounts folder and a clock that moves only when
 * a test moves it. A round ends by moving time_ and then calling Second(). Where a request gets no
 * reply, a test asks for something that does before it ticks, so that the server has dealt with
 * the first.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <atomic>
#include <random>

#include "rules/roulette_table.h"
#include "server/game_server.h"
#include "tests/server/client.h"
#include "tests/server/toy_tables.h"
#include "tests/support/fresh_folder.h"

namespace server {
namespace {

using Fields = Client::Fields;
using Stakes = std::map<int, int>;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

// In these cases a number from 1 up has the key 14 higher, so 24 gives 38, next to the keys of its
// fields. 0 and 37 win with one key and no field.
TEST(RouletteTable, NumbersWinWithTheirFields) {
  using roulette::WinningKeys;
  EXPECT_THAT(WinningKeys(0), ElementsAre(13));
  EXPECT_THAT(WinningKeys(37), ElementsAre(14));
  EXPECT_THAT(WinningKeys(1), UnorderedElementsAre(15, 1, 4, 5, 7, 10));
  EXPECT_THAT(WinningKeys(19), UnorderedElementsAre(33, 1, 4, 6, 8, 10));
  EXPECT_THAT(WinningKeys(24), UnorderedElementsAre(38, 2, 3, 6, 8, 12));
}

// Somebody at the table, and what the gold should be.
struct Guest {
  explicit Guest(GameServer& game, const std::string& account = " ") : client(game.port()) {
    const Fields login = client.LogIn(account);
    this->account = login[5];
    gold = std::stoi(login[10]);
  }
  Json Sit() { return Json::parse(client.Ask({"7030", "0"}, "a030").back()); }
  // Waits for the server's a031 before counting the stake, so it suits bets that are taken. Those
  // that should be refused go through client.Send.
  void Bet(int key, int stake) {
    client.Ask({"7031", std::to_string(key), std::to_string(stake)}, "a031");
    stakes[key] += stake;
    gold -= stake;
  }
  // Takes back what lies on the table. The server's word on the gold.
  int TakeBack() {
    // The exchange empties stakes while the loop runs over the old map, so nothing is added twice.
    // Without stakes the method just asks for the balance.
    for (const auto& [key, stake] : std::exchange(stakes, {})) gold += stake;
    return std::stoi(client.Ask({"7032", ""}, "a010")[4]);
  }

  Client client;
  std::string account;
  int gold = 0;
  Stakes stakes;
};

class RouletteTest : public testing::Test {
 protected:
  RouletteTest() { Start(); }

  void Start() {
    // The old server must be gone before the new one is built on the same accounts file.
    // Assignment alone would build the new one first.
    game_.reset();
    game_ = std::make_unique<GameServer>(
        Options{.port = 0, .accounts = folder_ / "accounts.json", .tables = {ToyTables()}, .time = [this] {
                  return time_.load();
                }});
    game_->Start();
  }
  // However many seconds pass, the server gets a single tick at the end of them.
  void Pass(int seconds) {
    time_ = time_ + seconds;
    game_->Second();
  }
  // Ends the round; every guest must be told the same number. What it paid is counted.
  int Turn(const std::vector<Guest*>& guests) {
    // The list must hold at least one guest, since the number returned is the first of those
    // collected.
    Pass(roulette::kRoundSeconds);
    std::set<int> numbers;
    for (Guest* guest : guests) {
      const Json won = Json::parse(guest->client.Next("a033")[2]);
      const int number = std::stoi(Json::parse(guest->client.Next("a030").back())["n"].get<std::string>());
      Stakes paid;
      for (const Json& entry : won) paid[entry["i"]] = entry["g"];
      // Each winning key must be in the server's list even if this guest has nothing on it: at()
      // throws when it is missing, and stakes[key] then makes a 0 to compare with.
      for (const int key : roulette::WinningKeys(number)) {
        // A stake of 5 on a key from kZeroKey up comes back as 180. Bet has already taken the 5
        // off, so the whole 180 is added.
        const int times = key >= roulette::kZeroKey ? 36 : key > roulette::kHigh ? 3 : 2;  // with the stake
        EXPECT_EQ(paid.at(key), guest->stakes[key] * times);
        guest->gold += paid[key];
      }
      guest->stakes.clear();
      numbers.insert(number);
    }
    EXPECT_EQ(numbers.size(), 1u);
    // Lets the wheel come to rest, so that the next bets are taken when Turn returns.
    Pass(roulette::kRoundSeconds - roulette::kBettingSeconds);
    return *numbers.begin();
  }

  const std::filesystem::path folder_ = FreshFolder();
  std::atomic<double> time_ = 500'000'000;
  // Declared last and so destroyed first: the server's time callback reads time_ through the
  // fixture.
  std::unique_ptr<GameServer> game_;
};

TEST_F(RouletteTest, AnEveningLeavesTheGoldThatItPaid) {
  Guest one(*game_), other(*game_);
  one.Sit();
  EXPECT_EQ(other.Sit()["c"], 2);
  std::mt19937 random(7);
  std::set<int> drawn;
  for (int round = 0; round < 60; ++round) {
    // Keys run from 1 to kLastKey and stakes are 1, 2, 4 or 8, cut to the gold that is left. A
    // guest without gold sits the round out.
    for (Guest* guest : {&one, &other})
      for (int bet = 0; bet < 3 && guest->gold > 0; ++bet)
        guest->Bet(static_cast<int>(random() % roulette::kLastKey) + 1, std::min(guest->gold, 1 << random() % 4));
    drawn.insert(Turn({&one, &other}));
  }
  EXPECT_GT(drawn.size(), 10u);
  for (Guest* guest : {&one, &other}) EXPECT_EQ(guest->TakeBack(), guest->gold);
  const Fields history = one.client.Ask({"7034", ""}, "a035");
  EXPECT_EQ(Json::parse(history[2]).size(), 20u);
}

TEST_F(RouletteTest, EverybodySeesWhatLiesOnTheTable) {
  Guest one(*game_), other(*game_);
  one.Sit();
  one.Bet(1, 30);
  // A tick with the clock standing still sends out the table's news without ending the round.
  game_->Second();
  EXPECT_EQ(Json::parse(one.client.Next("a030").back())["t"], 12) << "who is alone needn't wait";
  EXPECT_EQ(other.Sit()["G"], Json::parse(R"({"1":{"i":1,"g":30}})"));
  other.Bet(1, 5);
  game_->Second();
  EXPECT_EQ(Json::parse(one.client.Next("a030").back())["c"], 2);
  // The last field is the sum on the key, 30 + 5, not the latest bet. Once the 30 is taken back it
  // falls to 5.
  EXPECT_EQ(one.client.Next("a032"), (Fields{"a032", "0", "1", "35"}));
  EXPECT_EQ(one.TakeBack(), 100);
  game_->Second();
  EXPECT_EQ(other.client.Next("a032"), (Fields{"a032", "0", "1", "35"}));
  EXPECT_EQ(other.client.Next("a032"), (Fields{"a032", "0", "1", "5"}));
  Turn({&one, &other});
}

TEST_F(RouletteTest, ABetThatComesTooLateOrHasNoCoverIsNone) {
  Guest guest(*game_);
  guest.client.Send({"7031", "1", "10"});  // stands beside the table
  guest.Sit();
  // Leaves 40 of the 100, so the 41 below is one too many. The other bets try keys outside the
  // table, a negative stake and the largest int, which would overflow if added to a stake.
  guest.Bet(2, 60);
  for (const Fields& bet : std::vector<Fields>{{"7031", "1", "41"},
                                               {"7031", "0", "1"},
                                               {"7031", "51", "1"},
                                               {"7031", "1", "-5"},
                                               {"7031", "1", "2147483647"}})
    guest.client.Send(bet);
  // Pass would tick as well. Here the clock alone moves, so that a bet can arrive between the
  // deadline and the throw.
  time_ = time_ + roulette::kBettingSeconds;
  guest.client.Send({"7031", "1", "10"});  // the round is over, the ball not yet thrown
  guest.client.Ask({"9998", "1"}, "a003");
  game_->Second();
  const Json won = Json::parse(guest.client.Next("a033")[2]);
  guest.client.Next("a030");
  guest.client.Send({"7031", "1", "10"});
  EXPECT_TRUE(guest.Sit()["G"].empty()) << "a bet while the wheel turns";
  // The 60 has been settled through won, so TakeBack must not count it as returned.
  guest.stakes.clear();
  for (const Json& entry : won) guest.gold += entry["g"].get<int>();
  EXPECT_EQ(guest.TakeBack(), guest.gold);
}

TEST_F(RouletteTest, WhoLeavesHearsOfTheResultAndWhoComesBackFindsHisChips) {
  Guest guest(*game_);
  guest.Sit();
  guest.Bet(1, 10);
  Guest again(*game_, guest.account);  // after a lost connection
  again.Sit();
  EXPECT_EQ(again.client.Next("a031")[2], R"([{"i":1,"g":10}])");
  // With 1 in place of 0 the request leaves the table. The question after it makes sure that this
  // has happened before the round ends.
  again.client.Send({"7030", "1"});
  again.client.Ask({"9998", "1"}, "a003");
  Pass(roulette::kBettingSeconds);
  // The result is net of the stake: 10 on key 1 brings 20 or nothing, hence 110 or 90 in the
  // account.
  const int result = std::stoi(again.client.Next("a036")[2]);
  EXPECT_EQ(std::abs(result), 10);
  EXPECT_EQ(again.client.Next("a010")[4], std::to_string(100 + result));

  again.Sit();
  Pass(roulette::kRoundSeconds - roulette::kBettingSeconds);
  again.Bet(1, 10);
  Start();  // the round will never end
  // The last bet of 10 was on the table when the server went down, and it must be back in the
  // account.
  EXPECT_EQ(Guest(*game_, guest.account).gold, 100 + result);
}

TEST_F(RouletteTest, TheHistoryOutlastsTheServer) {
  std::string account;
  Json before;
  {
    Guest guest(*game_);
    account = guest.account;
    guest.Sit();
    guest.Bet(1, 10);
    Turn({&guest});
    const Fields history = guest.client.Ask({"7034", ""}, "a035");
    before = {Json::parse(history[2]), Json::parse(history[3])};
    EXPECT_EQ(before[0].back()["p"], 21) << "after those of a table that has been played at before";
    EXPECT_EQ(before[1], Json::parse(R"([{"p":21,"A":{"1":{"i":1,"g":10}}}])"));
    guest.client.Ask({"9998", "1"}, "a003");
  }
  Start();
  Guest guest(*game_, account);
  guest.Sit();
  const Fields history = guest.client.Ask({"7034", ""}, "a035");
  EXPECT_EQ(Json({Json::parse(history[2]), Json::parse(history[3])}), before);
}

TEST_F(RouletteTest, AGuestWhoComesAndGoesWithoutEndThrowsNobodyOff) {
  Guest quiet(*game_), loud(*game_);
  quiet.Sit();
  std::string requests;
  // Each turn sits down, bets 1, takes it back and leaves, which makes 80,000 requests.
  for (int i = 0; i < 20'000; ++i) requests += "7030\r0\r\n7031\r1\r1\r\n7032\r\r\n7030\r1\r\n";
  std::thread sends([&] {
    try {
      loud.client.SendRaw(requests);
    } catch (const std::system_error&) {  // dropped, as it reads nothing
    }
  });
  for (int i = 0; i < 20; ++i) {
    const auto begin = std::chrono::steady_clock::now();
    quiet.client.Ask({"7033", "0"}, "a070");
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(1));
  }
  // The thread uses loud and requests by reference, so it has to end before they do.
  sends.join();
  game_->Second();
  EXPECT_EQ(quiet.TakeBack(), 100);
}

TEST_F(RouletteTest, TheWinOfTheScriptedRoundIsPaidOnce) {
  Guest guest(*game_);
  // The win lifts the first 100 to 380. The second request gets an aaaa instead, and the balance
  // stays.
  EXPECT_EQ(guest.client.Ask({"7035", "0"}, "a010")[4], "380");
  guest.client.Ask({"7035", "0"}, "aaaa");
  EXPECT_EQ(guest.TakeBack(), 380);
}

// A limit of the file's size stands for the full disk.
TEST_F(RouletteTest, WhatCantBeSavedIsNotPlayedFor) {
  // Only the soft limit changes; the hard one stays unlimited, so the soft one can be raised
  // again. It holds for the whole process, later tests included, and must therefore be lifted
  // before this test ends.
  const auto allow = [](rlim_t bytes) {
    const rlimit limit{bytes, RLIM_INFINITY};
    ASSERT_EQ(::setrlimit(RLIMIT_FSIZE, &limit), 0);
  };
  Guest guest(*game_);
  guest.Sit();
  guest.Bet(1, 10);
  guest.Bet(2, 10);
  allow(100);
  // These bypass Bet because they should be refused. The guest's count keeps the two stakes of 10,
  // and a chip taken without being saved would show up as a difference in gold.
  for (int key = 1; key <= roulette::kLastKey; ++key) guest.client.Send({"7031", std::to_string(key), "1"});
  guest.client.Ask({"9998", "1"}, "a003");
  Pass(roulette::kBettingSeconds);  // the result can't be saved either
  allow(RLIM_INFINITY);
  game_->Second();
  Turn({&guest});
  EXPECT_EQ(guest.TakeBack(), guest.gold);
}

TEST(RouletteSeed, OnlyTheSameSeedDrawsTheSameNumbers) {
  const auto numbers = [](std::optional<std::uint64_t> seed) {
    GameServer game({.port = 0, .tables = {ToyTables()}, .seed = seed});
    game.Start();
    // The lambda returns a copy of the list, so it outlives both the guest and the server.
    return Guest(game).Sit()["N"];
  };
  EXPECT_EQ(numbers(5), numbers(5));
  EXPECT_NE(numbers({}), numbers({}));
}

}  // namespace
}  // namespace server
