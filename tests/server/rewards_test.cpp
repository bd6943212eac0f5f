#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <fstream>

#include "server/game_server.h"
#include "tests/server/client.h"
#include "tests/server/toy_tables.h"
#include "tests/support/fresh_folder.h"

namespace server {
namespace {

using Fields = Client::Fields;
using testing::ElementsAre;

const std::vector<TableText> kTables = {
    {"TaskData",
     "id\tmap_id\ttype\ttargetNum\ttargetLevel\tassociat_id\ttask_add\treward\n"
     "1\t2\t1\t0\t2\t1101\t1\t0_2_300\n"
     "2\t2\t2\t1\t0\t203\t0\t0_1_6\n"
     "3\t3\t2\t1\t0\t301\t0\t0_1_6\n"
     "4\t2\t2\t2\t0\t1101\t0\t0_1_6\n"
     "5\t2\t2\t2\t0\t1102\t0\t0_1_6\n"},
    {"AchievementGroup",
     "id\tscene_id\treward\ttask_list\n"
     "1\t2\t3_20#2_10\t1#2\n"
     "2\t2\t3_20\t3\n"},
    {"Achievement",
     "id\ttarget_type\ttarget_value\treward_type\treward_value\n"
     "1\t2\t1\t1\t500\n"
     "2\t3\t1\t2\t5\n"
     "3\t2\t1\t1\t500\n"},
    {"SceneStar",
     "id\tstar_id\tlv\tneed_prosperity\treward_type\treward_value\n"
     "1\t1\t1\t10\t3\t7\n"
     "2\t1\t2\t9000\t3\t7\n"},
    {"Mail", "id\treward\ttitle\tcontent\nwelcome\t1\tHello#you\tCome@in\n"},
    {"EmailReward", "id\tzuan\tgold\tcard\tbox\n1\t20\t5\t1#2\t1\n"},
    {"Card", "id\titemid\tlevel\tstar\teffect\n1\t101\t1\t1\t1\n"},
    {"CardBoxFront", "id\tcard_num\n1\t5\n3\t5\n"},
    {"CardBox", "id\tgold\tzuan\tfree_count\n1\t60\t0\t1\n3\t0\t30\t0\n"},
    {"CardLevel", "id\tgroup\tlevel\tcount\n1\t1\t1\t3\n"},
    {"CardStar", "id\tgroup\tstar\tlvmax\tcount\n1\t1\t1\t2\t4\n2\t1\t2\t3\t-1\n"},
    {"CardEffect", "id\tgroup\tstar\tvalue_list\n1\t1\t1\t1\n2\t1\t2\t2\n"},
    {"CardValue", "id\tgroup\tlevel\tnumber\n1\t1\t1\t500\n2\t1\t2\t900\n3\t2\t2\t300\n"},
    {"DailyRoulette",
     "id\tFree_value\tCharges_value\n1\t9\t90\n2\t9\t90\n3\t9\t90\n4\t9\t90\n5\t9\t90\n6\t9\t90\n7\t9\t90\n8\t9\t90\n"
     "9\t9\t90\n10\t9\t90\n"},
    {"ActivityPromo", "id\tvalue\tDuration\n1\t10\t3600\n2\t50\t3600\n"},
    {"Game", "id\tlevel\n1\tpipes\n"},
    {"GameLevel",
     "id\tgroup\tscene\tlevel\tmoney\tfail\n1\tpipes\t2\t4\t300\t120\n2\tpipes\t2\t3\t600\t240\n3\tpipes\t3\t5\t1\t1"
     "\n"},
    {"Scene",
     "id\tscene_order\tstar_id\tzuan_num\ttime_limit\tdayNum\tgold_percent\tsponsors_time\tPr_diff_limit\n"
     "2\t1\t1\t20\t120\t2\t1000\t240\t1\n"
     "101\t2\t1\t20\t120\t2\t1000\t240\t1\n"},
    {"ActivityCasino", "id\topen_scene\topen_month_time\topen_day_time\tpersistent_time\n7\t101\t1\t1\t8784\n"},
    {"Cost",
     "id\tnumValue\n201\t7200\n801\t1\n802\t1\n803\t1\n303\t20\n3001\t2\n3002\t5\n3003\t1\n3004\t3\n3302\t2\n"
     "3304\t10\n1001\t8\n1002\t2\n1003\t50\n4002\t100\n4008\t10\n3305\t60\n3306\t5\n3307\t2\n4009\t10\n4010\t5\n"},
};

class RewardsTest : public testing::Test {
 protected:
  RewardsTest() {
    WriteTables(folder_, kTables);
    game_ = std::make_unique<GameServer>(
        Options{.port = 0, .tables = {ToyTables(), folder_}, .time = [this] { return time_.load(); }});
    game_->Start();
    client_ = std::make_unique<Client>(game_->port());
    login_ = client_->LogIn();
  }

  // The reason that the player is shown.
  std::string Refused(const Fields& request) {
    client_->Send(request);
    const std::string why = client_->Next("a000")[1];
    client_->Next("aaaa");
    return why;
  }
  std::string Money(const Fields& request) { return client_->Ask(request, "a010")[4]; }

  const std::filesystem::path folder_ = FreshFolder();
  std::atomic<double> time_ = 500'000'000;
  std::unique_ptr<GameServer> game_;
  std::unique_ptr<Client> client_;
  Fields login_;
};

TEST_F(RewardsTest, TasksPayOnceWhatWasReached) {
  EXPECT_EQ(Refused({"702c", "1", "1"}), "TASK_NOT_FINISH");
  EXPECT_EQ(Refused({"702c", "3", "1"}), "TASK_NOT_FINISH");  // of another map
  client_->Ask({"7022", "202", "20200"}, "a023");
  const double before = client_->Cash();
  EXPECT_EQ(client_->Ask({"702c", "1", "2"}, "a020")[3], Field(before + 600));
  EXPECT_EQ(client_->Next("a027").back(), R"(["1"])");
  EXPECT_EQ(Refused({"702c", "1", "1"}), "TASK_HAVE_OVER");

  client_->Ask({"7021", "203"}, "a022");
  for (const char* task : {"2", "4"}) EXPECT_EQ(Refused({"702c", task, "1"}), "TASK_NOT_FINISH");  // still being built
  time_ = time_ + 90;
  Refused({"702c", "2", "2"});  // this one is never doubled
  EXPECT_EQ(Money({"702c", "2", "1"}), "106");
  EXPECT_EQ(client_->Next("a027").back(), R"(["1","2"])");
  EXPECT_EQ(Refused({"702c", "5", "1"}), "TASK_NOT_FINISH");  // one of its two tables is at a lower level
  EXPECT_EQ(Money({"702c", "4", "1"}), "112");
}

TEST_F(RewardsTest, AchievementsOpenGroupByGroup) {
  Refused({"7055", "1"});
  client_->Ask({"7022", "202", "20200"}, "a023");
  EXPECT_EQ(client_->Next("a056").back(), R"({"V":{"2":1}})");
  client_->Send({"7025", "201", "1"});
  EXPECT_EQ(client_->Next("a056").back(), R"({"V":{"2":1,"4":1}})");
  Refused({"7055", "3"});  // reached, but in a later group
  const double before = client_->Cash();
  EXPECT_EQ(client_->Ask({"7055", "1"}, "a020")[3], Field(before + 500));
  EXPECT_EQ(client_->Next("a055").back(), "[1]");
  Refused({"7055", "1"});
  Refused({"7054", "1"});
  client_->Ask({"7023", "0", "202"}, "a024");
  client_->Ask({"7055", "2"}, "a055");
  EXPECT_EQ(Money({"7054", "1"}), "120");
  EXPECT_EQ(client_->Next("a054").back(), "[1]");
  client_->Ask({"7055", "3"}, "a055");
}

TEST_F(RewardsTest, StarsPayOnceEach) {
  Refused({"7050", "2", "2"});
  EXPECT_EQ(Money({"7050", "2", "1"}), "107");
  EXPECT_EQ(client_->Next("a050").back(), "[1]");
  Refused({"7050", "2", "1"});
  Refused({"7050", "3", "1"});
}

TEST_F(RewardsTest, TheWelcomeMailGivesItsGiftOnce) {
  const Json mail = Json::parse(login_[21])[0];
  EXPECT_EQ(mail["s"], 1);
  EXPECT_EQ(Json::parse(client_->Next("a082")[1]), mail) << "a game that was away reads no more of the login than this";
  const std::string id = mail["i"];
  EXPECT_EQ(Json::parse(client_->Ask({"7080", id}, "a080").back())["s"], 2);
  client_->Send({"7084", " "});  // keeps what has a gift
  EXPECT_EQ(Money({"7083", " "}), "120");
  EXPECT_EQ(client_->Next("a010")[4], "105");
  EXPECT_EQ(client_->Next("a039").back(), R"({"101":7})");
  EXPECT_EQ(Json::parse(client_->Next("a080").back())["s"], 3);
  EXPECT_EQ(client_->Next("a03a").back(), R"({"101":5})") << "of the card box";
  EXPECT_EQ(Json::parse(client_->Ask({"7081", id}, "a080").back())["s"], 3) << "and no second gift";
  client_->Send({"7084", " "});
  EXPECT_EQ(client_->LogIn(login_[5])[21], "[]");
}

TEST_F(RewardsTest, VisitorsGiveNoMoreThanADayHolds) {
  EXPECT_EQ(Refused({"702b", "1"}), "NO_SPONSOR_WAITS");
  const std::string offer = client_->Ask({"702b", "0"}, "a02b")[2];
  EXPECT_EQ(client_->Ask({"702b", "1"}, "a020")[3], Field(5000 + std::stod(offer)));
  Refused({"702b", "1"});
  for (int waiting = 0; waiting < 4; ++waiting) {
    client_->Ask({"702b", "0"}, "a02b");
    client_->Ask({"702b", "1"}, "a020");
  }
  EXPECT_EQ(client_->Ask({"702b", "0"}, "a02b")[2], "0");

  EXPECT_THAT(client_->Ask({"7090", "0"}, "a02f"), ElementsAre("a02f", "28816", "1", "5", "0"));
  EXPECT_EQ(Money({"7090", "1"}), "105");
  EXPECT_EQ(Money({"7090", "1"}), "111");
  Refused({"7090", "1"});

  EXPECT_EQ(Money({"7039", " "}), "114");
  Refused({"7039", " "});
  time_ += 24 * 60 * 60;
  EXPECT_EQ(Money({"7039", " "}), "117");

  EXPECT_EQ(Money({"7052", "1", "0"}), "117");  // nobody is there to be paid for
  client_->Ask({"702b", "0"}, "a02b");
  client_->Send({"7052", "1", "0"});
  EXPECT_EQ(client_->Next("a010")[4], "97");
  EXPECT_EQ(client_->Next("a052").back(), "0");
}

TEST_F(RewardsTest, TheHornCallsGuestsUntilItIsEmpty) {
  EXPECT_EQ(client_->Ask({"709b", "1"}, "a08b")[2], "1");
  EXPECT_EQ(client_->Ask({"709b", "1"}, "a08b")[2], "2");
  Refused({"709b", "1"});
  EXPECT_EQ(client_->Ask({"709b", "3"}, "a011")[4], "1");
  client_->Ask({"709b", "3"}, "aaaa");  // too early
  time_ += 10;
  EXPECT_EQ(client_->Ask({"709b", "3"}, "a08b")[2], "0");

  EXPECT_EQ(Money({"709b", "2"}), "90");
  EXPECT_EQ(client_->Next("a08b")[2], "500000010");
  client_->Ask({"709b", "1"}, "a08b");
  time_ += 5;  // it refills faster now
  EXPECT_EQ(client_->Ask({"709b", "3"}, "a08b")[2], "0");
  EXPECT_EQ(Money({"709b", "2"}), "75");
  Refused({"709b", "2"});
}

TEST_F(RewardsTest, ALostAnswerComesAgainLineByLine) {
  const auto ask = [this](const Fields& request) {
    client_->SendOnce(1, request);
    client_->Send({"9998", "2"});
    client_->Next("a003");
    std::vector<std::string> lines;
    for (Fields line; (line = client_->Read())[0] != "a003";) lines.push_back(line[0]);
    return lines;
  };
  for (const Fields& request : std::vector<Fields>{{"7036", "1", "1"}, {"7083"}, {"7021", "203"}}) {
    const std::vector<std::string> lines = ask(request);
    EXPECT_GT(lines.size(), 1u);
    EXPECT_EQ(ask(request), lines);
  }
}

TEST_F(RewardsTest, CardsComeFromBoxesAndGrow) {
  EXPECT_EQ(client_->Ask({"7036", "1", "1"}, "a014").back().substr(0, 22), R"({"T":"42","c":{"1":1},)");
  EXPECT_EQ(client_->Next("a03b").back(), R"({"i":"1","l":1,"s":1})");
  EXPECT_THAT(client_->Next("a03c"), ElementsAre("a03c", "28726", "11", "500"));
  EXPECT_EQ(client_->Next("a03a").back(), R"({"101":5})");
  Refused({"7036", "1", "1"});
  EXPECT_EQ(Money({"7036", "0", "1"}), "40");

  Refused({"7038", "1"});
  EXPECT_EQ(client_->Ask({"7037", "1"}, "a038")[3], "7");
  EXPECT_EQ(client_->Next("a03c")[3], "900");
  Refused({"7037", "1"});  // this star ends here
  EXPECT_EQ(client_->Ask({"7038", "1"}, "a038")[3], "3");
  EXPECT_EQ(client_->Next("a03b").back(), R"({"i":"1","l":2,"s":2})");
  Refused({"7037", "2"});

  EXPECT_EQ(Money({"7036", "0", "3"}), "70");  // diamonds
  time_ += 24 * 60 * 60;
  client_->Ask({"7036", "1", "1"}, "a014");
}

TEST_F(RewardsTest, AnUpdateOfTheTablesReachesWhatPlayersOwn) {
  const auto start = [this](const std::string& account) {
    client_.reset();
    game_.reset();
    game_ = std::make_unique<GameServer>(
        Options{.port = 0, .accounts = folder_ / "accounts.db", .tables = {ToyTables(), folder_}, .time = [this] {
                  return time_.load();
                }});
    game_->Start();
    client_ = std::make_unique<Client>(game_->port());
    return client_->LogIn(account);
  };
  const std::string account = start(" ")[5];
  for (int level = 2; level <= 3; ++level) client_->Ask({"7022", "202", "20200"}, "a023");
  client_->Ask({"7036", "1", "1"}, "a014");

  std::string levels;
  for (const auto& [name, text] : kToyTables)
    if (name == std::string_view("SceneAreaFacilityLevel")) levels = text;
  const std::size_t last = levels.find("1103\t");
  levels.erase(last, levels.find('\n', last) + 1 - last);
  WriteTables(folder_,
              {{"SceneAreaFacilityLevel", levels.c_str()}, {"CardValue", "id\tgroup\tlevel\tnumber\n1\t1\t1\t700\n"}});
  const Fields login = start(account);
  EXPECT_EQ(Json::parse(login[12])[0]["A"]["202"]["F"]["20200"]["l"], 2) << "the last level there is now";
  EXPECT_EQ(Json::parse(login[20]), (Json{{"11", 700}}));

  WriteTables(folder_, {{"Scene", "id\tscene_order\tstar_id\n3\t1\t1\n"}});
  EXPECT_EQ(start(account)[8], "3") << "his map is gone";
}

TEST_F(RewardsTest, WheelBoostAndSharingHaveTheirLimits) {
  for (int spin = 0; spin < 2; ++spin) {
    EXPECT_EQ(Refused({"7100", "1", "1"}), "NO_SPIN_READY");  // each wants a film of its own
    client_->Ask({"7100", "1", "3"}, "a019");
    client_->Ask({"7100", "1", "1"}, "a100");
  }
  client_->Ask({"7100", "1", "3"}, "a019");
  EXPECT_EQ(Refused({"7100", "1", "1"}), "NO_MORE_SPINS_TODAY");

  const double cash = client_->Cash();
  const double diamonds_left = std::stod(Money({"7100", "1", "2"}));
  client_->Next("a100");
  const Fields won = client_->Read();
  EXPECT_EQ(won[0] == "a020" ? std::stod(won[3]) - cash : std::stod(won[4]) - diamonds_left, 90);

  EXPECT_EQ(client_->Ask({"7025", "202", "1"}, "a025")[5], "20");
  client_->Ask({"7101", "1"}, "a101");
  EXPECT_EQ(client_->Ask({"7101", "1"}, "a101")[2], "2");
  EXPECT_EQ(client_->Ask({"7025", "202", "1"}, "a025")[5], "30");
  time_ += 3600;
  EXPECT_EQ(client_->Ask({"7025", "202", "1"}, "a025")[5], "20");
  client_->Ask({"702a", "1"}, "a029");  // a VIP guest doubles it for half an hour
  EXPECT_EQ(client_->Ask({"7025", "202", "1"}, "a025")[5], "40");
  time_ += 1800;
  EXPECT_EQ(client_->Ask({"7025", "202", "1"}, "a025")[5], "20");

  Refused({"7101", "2"});
  for (int film = 3; film <= 6; ++film) client_->Ask({"7101", "1"}, "a101");
  client_->Ask({"7101", "2"}, "a101");
  Refused({"7101", "2"});

  const int diamonds = std::stoi(Money({"7009", " "}));
  EXPECT_EQ(Money({"7009", " "}), std::to_string(diamonds));
}

TEST_F(RewardsTest, AMiniGameIsSettledOnce) {
  EXPECT_THAT(client_->Ask({"7093", "0", "1"}, "a084"), ElementsAre("a084", "28819", "1", "4", "300"));
  Refused({"7098", "1", "1", "3"});
  EXPECT_EQ(client_->Ask({"7098", "1", "1", "4"}, "a020")[3], "4900");
  EXPECT_EQ(client_->Ask({"7099", "2", "1", "4"}, "a020")[3], "5500");
  EXPECT_EQ(Refused({"7099", "2", "1", "4"}), "NO_SUCH_GAME");
  EXPECT_EQ(client_->Ask({"7093", "0", "1"}, "a084")[3], "3");
  EXPECT_EQ(client_->Ask({"7099", "1", "1", "3"}, "a020")[3], "5740");
  Refused({"7093", "0", "1"});
}

TEST_F(RewardsTest, TheNextLevelOfAMiniGameComesWhenOneIsSolved) {
  const auto play = [&](const char* how) {
    const std::string level = client_->Ask({"7093", "0", "1"}, "a084")[3];
    client_->Ask({"7099", how, "1", level}, "a020");
    return level;
  };
  EXPECT_EQ(play("1"), "4");
  EXPECT_EQ(play("2"), "4");
  time_ += 86400;
  EXPECT_EQ(play("2"), "3");
  EXPECT_EQ(play("2"), "4");
}

TEST_F(RewardsTest, AMiniGameSolvedForDiamondsIsPaidAlsoToWhoLeftBefore) {
  client_->Ask({"7093", "0", "1"}, "a084");
  client_->Ask({"7098", "2", "1", "4"}, "a088");
  const double before = client_->Cash();
  EXPECT_EQ(client_->Ask({"7093", "0", "1"}, "a084")[3], "3") << "the next one";
  EXPECT_EQ(client_->Cash(), before + 600);
}

TEST_F(RewardsTest, WhatWasMissingIsPaidThoughSomeWasEarnedDuringTheFilm) {
  EXPECT_EQ(Refused({"7092", "1", "2", "202", "20201"}), "NOTHING_IS_MISSING");
  for (const char* area : {"203", "204", "205"}) client_->Ask({"7021", area}, "a022");
  client_->Ask({"7022", "202", "20200"}, "a023");
  ASSERT_EQ(client_->Cash(), 100);
  client_->Send({"7092", "0", "2", "202", "20201"});  // costs 300
  client_->Ask({"7025", "202", "1"}, "a025");
  const double earned = client_->Cash();
  EXPECT_GT(earned, 100);
  client_->Ask({"7092", "1", "2", "202", "20201"}, "a020");
  EXPECT_EQ(client_->Cash(), earned + 200);
  EXPECT_EQ(Refused({"7092", "1", "2", "202", "20201"}), "NO_MORE_HELP_TODAY");
}

TEST_F(RewardsTest, AMiniGameCountsOnTheMapWhereItWasOffered) {
  for (int game = 0; game < 2; ++game) {
    const std::string level = client_->Ask({"7093", "0", "1"}, "a084")[3];
    client_->Send({"7060", "7"});
    client_->Send({"7099", "2", "1", level});
    client_->Send({"702d", "2"});
  }
  EXPECT_EQ(Refused({"7093", "0", "1"}), "NO_MORE_GAMES_TODAY");
}

}  // namespace
}  // namespace server
