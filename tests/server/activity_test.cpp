/*
 * Plays an activity that lasts three days against a running server: entering it, its tasks, the
 * reserve, and the ranking paid by mail. The fixture writes its tables over the toy ones and hands
 * the server a clock that the tests set, so opening and closing happen by assigning to the time.
 * Clients talk to the server over real sockets. Accounts lie in a file in the fixture's folder,
 * which lets a test restart the server and find its players again.
 */
#include <gmock/gmock.h>

#include <atomic>
#include <filesystem>
#include <fstream>
#include <memory>

#include "server/clock.h"
#include "server/game_server.h"
#include "tests/server/client.h"
#include "tests/server/toy_tables.h"
#include "tests/support/fresh_folder.h"

namespace server {
namespace {

using testing::ElementsAre;

constexpr Seconds kDay = 24 * 60 * 60;
// 365 days lead from the start of 2010 to the start of 2011 and nine more to the 10th, the day in
// the table. The 72 hours of persistent_time then end at kOpens + 3 * kDay.
constexpr Seconds kOpens = 365 * kDay + 9 * kDay;  // 2011-01-10

// Open from the 10th to the 13th of January, for whoever is quickest.
const std::vector<TableText> kTables = {
    {"Scene", "id\tscene_order\tstar_id\tgold_percent\n2\t1\t2\t1000\n101\t9\t1\t1000\n"},
    {"SceneStar", "id\tstar_id\tlv\tneed_prosperity\n1\t1\t5\t0\n"},
    {"ActivityCasino",
     "id\topen_scene\topen_month_time\topen_day_time\tpersistent_time\tshow_time\n7\t101\t1\t10\t72\t1440\n"},
    {"ActivityCasinoScene", "id\tact_proc\tact_rank\n101\t1\t1\n"},
    {"ActivityCasinoTask", "id\tgroup\tprogress\tzuan\tgeneral\tcard\n1\t1\t0\t0\n2\t1\t100\t5\t3\t1#2\n"},
    {"Card", "id\titemid\n1\t101\n"},
    {"ActivityCasinoRank", "id\tgroup\trank_start\trank_end\treward\n1\t1\t1\t1\t6\n2\t1\t2\t9\t7\n"},
    {"Mail", "id\treward\ttitle\tcontent\nranking\t0\tWell#done\tRank#{0}\n"},
};

class ActivityTest : public testing::Test {
 protected:
  // The tables must be on disk first, since the server reads them while it is constructed.
  ActivityTest() {
    WriteTables(folder_, kTables);
    Restart();
  }
  void Restart() {
    // Without this, make_unique would construct the new server while the old one still held the
    // same accounts file.
    game_.reset();
    game_ = std::make_unique<GameServer>(Options{.port = 0,
                                                 .accounts = folder_ / "accounts.json",
                                                 .tables = {ToyTables(), folder_},
                                                 .cheats = true,
                                                 .time = [this] { return static_cast<double>(time_.load()); }});
    game_->Start();
  }
  // Gives the reason in field 1. Ask doesn't compare the request's id for a000, so a refusal left
  // unread from before would be taken for this one.
  static std::string Refused(Client& client, const Client::Fields& request) { return client.Ask(request, "a000")[1]; }

  const std::filesystem::path folder_ = FreshFolder();
  std::atomic<Seconds> time_ = kOpens - 1;
  // Declared last and so destroyed first: the server's clock reads time_ through this.
  std::unique_ptr<GameServer> game_;
};

TEST_F(ActivityTest, IsPlayedWhileItIsOpen) {
  Client client(game_->port());
  client.LogIn();
  EXPECT_EQ(Refused(client, {"7060", "7"}), "ACTIVITY_NOT_OPEN_YET");
  time_ = kOpens;
  client.Ask({"7060", "7"}, "a060");
  EXPECT_EQ(Refused(client, {"706e", "7", "2"}), "NOT_ACHIEVED_YET");
  client.Ask({"0000", "AddCash||200"}, "a061");
  EXPECT_EQ(client.Ask({"706e", "7", "2"}, "a010")[4], "105");
  EXPECT_EQ(client.Next("a014").back(), R"({"T":"43","h":[3]})") << "a manager";
  EXPECT_EQ(client.Next("a039").back(), R"({"101":2})") << "and pieces of a card";
  // Sent without Ask, which would read past the a06b in search of the a000.
  client.Send({"706e", "7", "2"});
  EXPECT_EQ(client.Next("a06b").back(), "[2]") << "is told what it missed";
  EXPECT_EQ(client.Next("a000")[1], "CLAIMED_ALREADY");

  client.Ask({"702d", "2"}, "a010");
  EXPECT_EQ(Refused(client, {"7069", "7", "1"}), "NO_SUCH_ACTIVITY") << "only who is there";
  client.Ask({"7060", "7"}, "a060");

  time_ = kOpens + 3 * kDay;
  for (const Client::Fields& late :
       {Client::Fields{"7060", "7"}, {"706e", "7", "1"}, {"7061", "7", "203"}, {"706f", "8"}})
    EXPECT_EQ(Refused(client, late), "NO_SUCH_ACTIVITY");
  // The 1000 arrive after the close, so the total stays at the 200 earned before it.
  client.Ask({"0000", "AddCash||1000"}, "a061");
  EXPECT_EQ(Json::parse(client.Ask({"706f", "7"}, "a06c")[2])["v"], "200") << "what comes later doesn't count";
}

TEST_F(ActivityTest, TheReserveIsPaidWhenItCloses) {
  time_ = kOpens;
  Client there(game_->port());
  auto away = std::make_unique<Client>(game_->port());
  const std::string account = away->LogIn()[5];
  there.LogIn();
  for (Client* client : {&there, away.get()}) {
    client->Ask({"7060", "7"}, "a060");
    client->Ask({"0000", "AddCash||50000"}, "a061");
    client->Ask({"7066", "2", "7"}, "a061");
  }
  // Leaves before the close, so this player can find the payment only at the next login. Both go
  // from 100 diamonds to 155.
  away.reset();
  time_ = kOpens + 3 * kDay;
  EXPECT_EQ(there.Next("a010")[4], "155");
  EXPECT_EQ(Client(game_->port()).LogIn(account)[10], "155");
}

TEST_F(ActivityTest, PaysItsRankingOnceAlsoToThoseWhoWereAway) {
  time_ = kOpens;
  Client first(game_->port());
  const std::string absent = first.LogIn()[5];
  first.Ask({"7060", "7"}, "a060");
  first.Ask({"0000", "AddCash||300"}, "a061");
  auto second = std::make_unique<Client>(game_->port());
  const std::string present = second->LogIn()[5];
  second->Ask({"7060", "7"}, "a060");
  second->Ask({"0000", "AddCash||200"}, "a061");
  for (auto [client, place] : {std::pair{&first, 1}, {second.get(), 2}})
    EXPECT_EQ(Json::parse(client->Ask({"706f", "7"}, "a06c")[2])["r"], place) << "each is told his own";

  Restart();  // in the middle
  second = std::make_unique<Client>(game_->port());
  EXPECT_EQ(second->LogIn(present)[8], "101");
  time_ = kOpens + 3 * kDay;
  const Json mail = Json::parse(second->Next("a082")[1]);
  EXPECT_EQ(mail["content"], "Rank#2");
  EXPECT_EQ(mail["r"], "7");
  // More ticks after the payment, and then a restart, are the chances for a second mail to the
  // absent player.
  for (int second = 0; second < 2; ++second) game_->Second();

  Restart();
  Client later(game_->port());
  const Client::Fields login = later.LogIn(absent);
  EXPECT_EQ(login[8], "2") << "back from the closed map";
  const Json mails = Json::parse(login[21]);
  ASSERT_EQ(mails.size(), 1u);
  EXPECT_EQ(mails[0]["content"], "Rank#1");

  // 2011 has 365 days, so this is the 10th of January 2012, when the same table row opens again.
  time_ = kOpens + 365 * kDay;  // the next one begins with nothing
  EXPECT_EQ(Json::parse(later.Ask({"7060", "7"}, "a060").back())["te"], 0);
}

}  // namespace
}  // namespace server
