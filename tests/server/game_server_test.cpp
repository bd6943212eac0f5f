/*
 * Tests the game server from outside: each test starts one on a free port, logs clients in over
 * real sockets and compares the fields of the answers. The fixture's clock stands still until a
 * test moves it, so income, building times and absences come out as exact numbers. A mutex inside
 * that clock lets a test hold the server up while it sends requests and breaks the line. Tests
 * that need other prices or maps write tables into a folder of their own, which goes behind the
 * toy tables.
 */
#include "server/game_server.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <fstream>
#include <memory>
#include <mutex>

#include "server/session.h"
#include "tests/server/client.h"
#include "tests/server/toy_tables.h"
#include "tests/support/fresh_folder.h"

namespace server {
namespace {

using Fields = Client::Fields;
using testing::ElementsAre;

// A server with a clock that the test moves.
class GameServerTest : public testing::Test {
 protected:
  // Port 0 lets the system choose a free port, which port() then tells. The toy tables go in
  // front, so that a test's own folder is read after them and its rows count. Calling it again
  // replaces the server.
  GameServer& Start(Options options = {}) {
    options.port = 0;
    options.tables.insert(options.tables.begin(), ToyTables());
    // The server comes through here for the time, so a test that holds busy_ stops it there. A
    // test must not wait for an answer while it holds the lock.
    options.time = [this] {
      const std::lock_guard wait(busy_);
      return time_.load();
    };
    game_ = std::make_unique<GameServer>(std::move(options));
    game_->Start();
    return *game_;
  }

  // The player leaves and logs in again after some seconds.
  Fields ComeBack(std::unique_ptr<Client>& client, const std::string& account, int away) {
    client->Cash();  // who has asked for nothing is forgotten
    client.reset();
    Client(game_->port()).LogIn();  // the server notices who left before it answers another one
    // Only now, when the departure has been noticed, may the clock move; otherwise the seconds
    // would not count as time away.
    time_ += away;
    client = std::make_unique<Client>(game_->port());
    return client->LogIn(account);
  }

  std::atomic<double> time_ = 500'000'000;
  std::mutex busy_;  // whoever holds it keeps the server from answering
  // Declared last and so destroyed first, while the clock and the mutex that its callback uses
  // still exist.
  std::unique_ptr<GameServer> game_;
};

// Some fields of a login are JSON themselves: 11 holds the player's values, 12 the list of maps. A
// login that is too short throws here instead of reading past its end.
Json Part(const Fields& login, std::size_t field) { return Json::parse(login.at(field)); }

TEST_F(GameServerTest, LoginGivesAResortThatEarns) {
  Client client(Start({.first_lesson = 5}).port());
  const Fields login = client.LogIn();
  ASSERT_EQ(login.size(), 22u);
  for (const Fields::value_type& field : login) EXPECT_EQ(field.find(' '), field.npos) << field;
  EXPECT_EQ(login[1], "500000000");
  EXPECT_EQ(login[8], "2");
  EXPECT_EQ(Part(login, 11)["3"], "5");
  const Json map = Part(login, 12)[0];
  for (const char* key : {"i", "g", "o", "mo", "p", "s", "sr", "gb", "t", "B", "tf", "A"})
    EXPECT_TRUE(map.contains(key));
  for (const char* area : {"201", "202"}) {
    EXPECT_EQ(map["A"][area]["dc"], 1);
    EXPECT_EQ(map["A"][area]["nc"], 1);
    EXPECT_FALSE(map["A"][area]["F"].empty());
  }
  // 28709 is "7025" as a number.
  EXPECT_THAT(client.Ask({"7025", "202", "7"}, "a025"), ElementsAre("a025", "28709", "1", "2", "202", "20", "7"));
  // One request brings two answers, the guest's and the new balance: 5000 + 20 = 5020. The 7 in
  // the request is no factor.
  EXPECT_THAT(client.Read(), ElementsAre("a020", "28709", "2", "5020", "4", "15", "0", "24", "0"));
}

// Constructs the servers directly, because Start would put the toy tables in front. No folder, a
// missing one, and a Scene table with a header but no rows each make the constructor throw.
TEST_F(GameServerTest, NobodyPlaysWithoutTables) {
  const std::filesystem::path folder = FreshFolder();
  WriteTables(folder, {{"Scene", "id\n"}});
  EXPECT_THROW(GameServer({.port = 0}), std::runtime_error);
  EXPECT_THROW(GameServer({.port = 0, .tables = {folder / "missing"}}), std::runtime_error);
  EXPECT_THROW(GameServer({.port = 0, .tables = {ToyTables(), folder}}), std::runtime_error);
}

TEST_F(GameServerTest, EveryRequestThatBlocksTheClientIsAnswered) {
  Client client(Start().port());
  client.LogIn();
  for (const char* id :
       {"7009", "7020", "7021", "7022", "7023", "7026", "7027", "7029", "702a", "702b", "7201", "7090", "7092",
        "702d", "7039", "7040", "7050", "7051", "7054", "7055", "7036", "7037", "7038", "7080", "7081", "7083",
        "7032", "7033", "7034", "7060", "7061", "7062", "7063", "7066", "7068", "7069", "706a", "706b", "706c",
        "706d", "706e", "706f", "7100", "7101", "709b", "7093", "7098", "7099", "700b", "700c", "0000"}) {
    SCOPED_TRACE(id);
    client.Send({id, ""});
    const std::string echo = std::to_string(std::stoi(id, nullptr, 16));
    // Field 1 of an answer carries the request's id in decimal, 28681 for 7009. Other answers are
    // passed over, and Read throws after five silent seconds, so a request without an answer fails
    // the test instead of hanging it.
    while (client.Read().at(1) != echo) {
    }
  }
  EXPECT_THAT(client.Ask({"9998", "3"}, "a003"), ElementsAre("a003"));
}

TEST_F(GameServerTest, BuildingUpgradingAndHiringCostWhatTheTablesSay) {
  Client client(Start().port());
  client.LogIn();

  // Building takes 1500 of the 5000 at once, and bt is the second at which it will be finished, 90
  // from now. The 7051 below finishes it for diamonds, one for each minute begun: 100 - 2 = 98.
  Json region = Json::parse(client.Ask({"7021", "203"}, "a022").back());
  EXPECT_EQ(region["bt"], 500'000'090);
  EXPECT_EQ(region["F"]["20300"]["l"], 1);
  EXPECT_EQ(client.Cash(), 3500);
  region = Json::parse(client.Ask({"7051", "0", "203"}, "a022").back());
  EXPECT_EQ(region["bt"], 0);
  EXPECT_EQ(client.Read().back(), "98");  // two minutes begun

  EXPECT_THAT(client.Ask({"7022", "202", "20200"}, "a023"),
              ElementsAre("a023", "28706", "202", R"({"i":"20200","l":2})"));
  EXPECT_EQ(client.Cash(), 2900);
  // The first upgrade cost 600 in cash, this next one costs ten diamonds, 98 - 10 = 88, and leaves
  // the cash alone.
  client.Ask({"7022", "202", "20200"}, "a023");
  EXPECT_THAT(client.Read(), ElementsAre("a010", "28706", "0", "zuan", "88"));
  EXPECT_EQ(client.Cash(), 2900);

  // Hiring raises both shifts from one to two for 160 together. Dismissing below brings them back
  // to one and refunds nothing.
  EXPECT_THAT(client.Ask({"7023", "0", "202"}, "a024"), ElementsAre("a024", "28707", "0", "202", "0", "2", "2"));
  EXPECT_EQ(client.Cash(), 2740);
  EXPECT_THAT(client.Ask({"7023", "1", "202"}, "a024"), ElementsAre("a024", "28707", "0", "202", "0", "1", "1"));
  EXPECT_EQ(client.Cash(), 2740);
  // Starting from one again, three more hires fill the area at four, and the next is refused.
  for (const char* staff : {"2", "3", "4"}) EXPECT_EQ(client.Ask({"7023", "0", "202"}, "a024")[5], staff);
  EXPECT_EQ(client.Ask({"7023", "0", "202"}, "a000")[1], "NO_PLACE_FOR_MORE_STAFF");
}

// Area 203 uses up the oxygen, after which an upgrade and a new bar are both refused. The oxygen
// room consumes 0, so it can still be built, but it helps only when its 30 seconds are over: the
// bar is refused once more in between.
TEST_F(GameServerTest, NothingIsBuiltWithoutOxygen) {
  const std::filesystem::path folder = FreshFolder();
  WriteTables(folder, {{"SceneArea",
                        "id\tscene_id\tarea_id\topen_type\tconsume\tbuild_time\n"
                        "202\t2\ttexas_poker_1\t0\t1\t0\n"
                        "203\t2\tslot_machine\t1\t30\t0\n"
                        "204\t2\tbar\t1\t1\t0\n"
                        "205\t2\toxygen_room\t1\t0\t30\n"}});
  Client client(Start({.tables = {folder}}).port());
  client.LogIn();
  const Fields upgrade = {"7022", "202", "20200"}, bar = {"7021", "204"};
  const auto expect_refusal = [&](const Fields& request) {
    EXPECT_EQ(client.Ask(request, "a000")[1], "NOT_ENOUGH_OXYGEN") << request[0];
  };
  client.Ask({"7021", "203"}, "a022");  // takes the last of it
  expect_refusal(upgrade);
  expect_refusal(bar);
  client.Ask({"7021", "205"}, "a022");
  expect_refusal(bar);
  time_ += 30;
  client.Ask(upgrade, "a023");
  client.Ask(bar, "a022");
}

TEST_F(GameServerTest, StarsOpenTheNextMapAndTheExchangeOfGold) {
  const std::filesystem::path folder = FreshFolder();
  // Maps 3 and 4 differ only in the stars they ask for, three and four. The star rows lie one
  // point of prosperity apart, so the new player reaches the 15 for three stars but not the 16 for
  // five: map 3 opens, while map 4 and the exchange of gold stay shut.
  WriteTables(folder, {{"Scene",
                        "id\tscene_order\tstar_id\tstar_condition\tgold_percent\n"
                        "2\t1\t1\t0\t1000\n"
                        "3\t2\t1\t3\t1000\n"
                        "4\t2\t1\t4\t1000\n"},
                       {"SceneStar", "id\tstar_id\tlv\tneed_prosperity\n1\t1\t3\t15\n2\t1\t5\t16\n"}});
  Client client(Start({.tables = {folder}}).port());
  client.LogIn();
  EXPECT_EQ(client.Ask({"7027", ""}, "a000")[1], "NOT_ENOUGH_STARS");
  EXPECT_EQ(client.Ask({"7020", "4"}, "a000")[1], "NOT_ENOUGH_STARS");
  client.Ask({"7020", "3"}, "a021");
}

TEST_F(GameServerTest, WhatThePlayerMayNotDoChangesNothing) {
  Client client(Start().port());
  const Fields login = client.LogIn();
  // The whole balance answer serves as the yardstick. The clock stands still, so no income can
  // change it between two requests.
  const Fields before = client.Ask({"7999"}, "a020");
  for (const Fields& request : std::vector<Fields>{
           {"7021", "999"},  // no such area
           {"7021", "301"},  // on another map
           {"7021", "202"},  // built already
           {"7021", "203x"},
           {"7021", "-203"},
           {"7021", "99999999999999999999"},
           {"7022", "202", "20300"},  // another area's facility
           {"7022", "202", "20209"},  // no such facility
           {"7022", "203", "20300"},  // not built
           {"7022", "202"},
           {"7023", "2", "202"},
           {"7023", "0", "205"},
           {"7051", "0", "202"},  // finished
           {"7029", "3"},         // nothing earned while away
           {"7029", "1000000"},
           {"7020", "3"},  // not enough stars
           {"7020", "../3"},
           {"702d", "3"},
           {"706d", "1"},
           {"0000", "AddCash||100000"},
       }) {
    SCOPED_TRACE(testing::PrintToString(request));
    // Reads up to the refusal of this very request, so the balance asked for next is the one after
    // it was handled.
    client.Ask(request, "aaaa");
    EXPECT_EQ(client.Ask({"7999"}, "a020"), before);
  }
  // Somebody on the way has swallowed the answer.
  EXPECT_EQ(Json::parse(client.Ask({"7021", "202"}, "a022")[2])["i"], "202");
  // Finishing what is finished already is answered with the area as it stands, so a client that
  // missed the first answer can go on.
  EXPECT_EQ(Json::parse(client.Ask({"7051", "0", "202"}, "a022")[2])["bt"], 0);
  // Of these the client isn't told why.
  for (const Fields& request : std::vector<Fields>{{"7025", "203", "1"},
                                                   {"7025", "202", "0"},
                                                   {"7025", "202", "100"},
                                                   {"7025"},
                                                   {"7024", "202"},
                                                   {"7028", "202"}})
    client.Send(request);
  // The server takes the lines of a connection in order, so this answer comes after all six have
  // been dealt with.
  EXPECT_EQ(client.Ask({"7999"}, "a020"), before);
  EXPECT_EQ(Part(client.LogIn(login[5]), 12), Part(login, 12));
}

// Two minutes of the game pass in each second: 180 seconds lead from 11:00 to 17:00, when neither
// is due, and 90 more to 20:00. Of the three rounds sent then only one pays, 3000 + 30 - 16 =
// 3014.
TEST_F(GameServerTest, FixedIncomeAndPayComeOnceForEachTimeOfDay) {
  Client client(Start().port());
  client.LogIn();  // at 11:00 of the game
  client.Ask({"7021", "204"}, "a022");
  time_ += 180;
  client.Send({"7024", "204"});
  client.Send({"7028", "202"});
  EXPECT_EQ(client.Cash(), 3000);
  time_ += 90;  // 20:00
  for (int again = 0; again < 3; ++again) {
    client.Send({"7024", "204"});
    client.Send({"7028", "202"});
  }
  EXPECT_THAT(client.Next("a025"), ElementsAre("a025", "28708", "1", "1", "204", "30"));
  EXPECT_EQ(client.Next("a020")[3], "3030");
  EXPECT_THAT(client.Next("a025"), ElementsAre("a025", "28712", "2", "0", "202", "16"));
  EXPECT_EQ(client.Next("a020")[3], "3014");
  EXPECT_EQ(client.Cash(), 3014);
}

// The bar must be finished before 20:00 to be paid then. Row 301 of Cost makes a film worth 20
// seconds, so starting 145 seconds ahead with a film leaves the same 125 as starting 125 ahead
// without one.
TEST_F(GameServerTest, AnAreaIsPaidAtTheFirstTimeOfDayAfterItIsFinished) {
  const std::filesystem::path folder = FreshFolder();
  std::ofstream(folder / "Cost.tsv") << "id\tnumValue\n301\t20\n";
  Start({.tables = {folder}});
  struct Case {
    const char* name;
    int begun;  // seconds before it is 20:00
    Fields faster;
  };
  for (const Case& c : {Case{"by itself", 125, {}}, Case{"20 s sooner by a film", 145, {"7051", "1", "204"}},
                        Case{"at once for diamonds", 5, {"7051", "0", "204"}}}) {
    SCOPED_TRACE(c.name);
    // A new player for each case: his day begins at 11:00 with his login, however far the clock
    // has already run. In the first case 270 - 125 = 145 seconds pass before he builds.
    Client client(game_->port());
    client.LogIn();  // at 11:00 of the game
    time_ += 270 - c.begun;
    client.Ask({"7021", "204"}, "a022");
    if (!c.faster.empty()) client.Ask(c.faster, "a022");
    time_ += c.begun;
    EXPECT_EQ(client.Ask({"7024", "204"}, "a025")[5], "30");
    // The income of this time of day has been taken, so the second request is refused.
    client.Ask({"7024", "204"}, "aaaa");
  }
}

TEST_F(GameServerTest, WhoIsAwayAtThatVeryMinuteGetsTheFixedIncomeAndPaysTheStaff) {
  Start();
  auto client = std::make_unique<Client>(game_->port());
  const std::string account = client->LogIn()[5];  // at 11:00 of the game
  client->Ask({"7021", "204"}, "a022");
  time_ += 250;                                                      // 19:20
  // 20:00 falls into the absence, so the return settles both: a net 4 on top of the 3000 left
  // after building. Asking for either again is refused, as they have been dealt with.
  EXPECT_EQ(Part(ComeBack(client, account, 30), 12)[0]["g"], 3004);  // 20:20
  client->Ask({"7024", "204"}, "aaaa");
  client->Ask({"7028", "202"}, "aaaa");
}

TEST_F(GameServerTest, TimeAwayIsPaidAtTheReturnAndMultipliedOnce) {
  Start();
  auto client = std::make_unique<Client>(game_->port());
  const std::string account = client->LogIn()[5];
  // Guests bring 3900 a game day, the staff costs 52.
  EXPECT_EQ(Part(ComeBack(client, account, 3600), 12)[0]["g"], 5000 + 19240);
  EXPECT_THAT(client->Read(), ElementsAre("a028", "28672", "2", "3600", "19240", "0", "3600"));
  // The return has already paid the sum once, so tripling adds it twice more, and it costs 20 of
  // the 100 diamonds. The offer is then used up: the doubling that follows is refused.
  EXPECT_EQ(client->Ask({"7029", "3"}, "a010")[4], "80");
  EXPECT_EQ(client->Cash(), 5000 + 3 * 19240);
  client->Ask({"7029", "2"}, "aaaa");
  EXPECT_EQ(client->Cash(), 5000 + 3 * 19240);

  ComeBack(client, account, 1'000'000);
  // Field 3 is the time that was paid, the last field the time really spent away.
  const Fields report = client->Read();
  EXPECT_EQ(report[3], "7200");  // no longer than the tables allow
  EXPECT_EQ(report.back(), "1000000");
}

TEST_F(GameServerTest, ALostConnectionTakesNothingOfTheTimeAway) {
  Start();
  auto client = std::make_unique<Client>(game_->port());
  const std::string account = client->LogIn()[5];
  ComeBack(client, account, 3600);
  // A second, short absence must not replace the offer of 19240 with one of its own; the doubling
  // afterwards still refers to the long one.
  ComeBack(client, account, 30);  // while the window with the offer was open
  client->Ask({"7029", "2"}, "a020");
  EXPECT_EQ(client->Cash(), 5000 + 2 * 19240);
  // Who was connected all the time, on a computer that slept.
  game_->Sleep([this] { time_ += 3600; });
  EXPECT_THAT(client->Next("a02a"), ElementsAre("a02a", "0", "500007230"));
  EXPECT_THAT(client->Read(), ElementsAre("a028", "0", "2", "3600", "19240", "0", "3600"));
  EXPECT_EQ(client->Next("a020")[3], std::to_string(5000 + 3 * 19240));
}

TEST_F(GameServerTest, StaffThatNobodyPaysLeavesMeanwhile) {
  const std::filesystem::path folder = FreshFolder();
  std::ofstream(folder / "SceneAreaStaffSpecies.tsv") << "id\temploy_price\tsettlement_price\n1\t50\t5\n2\t80\t9000\n";
  Start({.tables = {folder}});
  auto client = std::make_unique<Client>(game_->port());
  const std::string account = client->LogIn()[5];
  client->Ask({"7023", "0", "202"}, "a024");
  // The client takes those who left off the numbers of the login itself.
  Json map = Part(ComeBack(client, account, 7200), 12)[0];
  EXPECT_EQ(map["A"]["202"]["dc"], 2);
  EXPECT_EQ(map["g"], 0);
  // Hiring left 5000 - 160 = 4840, far below the 9000 asked for one of the staff. The cash goes
  // down to 0 and not below, and the report names area 202 with the one left in each shift.
  EXPECT_THAT(client->Read(), ElementsAre("a028", "28672", "2", "7200", "-4840", "1", "202", "0", "1", "1", "7200"));
  // On this second login nobody has left meanwhile, so the map itself now shows the smaller
  // numbers.
  map = Part(client->LogIn(account), 12)[0];
  EXPECT_EQ(map["A"]["202"]["dc"], 1);
  EXPECT_EQ(map["A"]["202"]["nc"], 1);
}

TEST_F(GameServerTest, OneOfAShiftLeavesWhenTheCashDoesNotPayAll) {
  const std::filesystem::path folder = FreshFolder();
  std::ofstream(folder / "SceneAreaStaffSpecies.tsv") << "id\temploy_price\tsettlement_price\n2\t80\t9000\n";
  Client client(Start({.tables = {folder}}).port());
  client.LogIn();  // at 11:00 of the game
  client.Ask({"7023", "0", "202"}, "a024");
  time_ += 210;  // 18:00
  // What there is gets paid, all 4840, and the counts sent next are one lower than after the
  // hiring.
  EXPECT_THAT(client.Ask({"7028", "202"}, "a025"), ElementsAre("a025", "28712", "2", "0", "202", "4840"));
  EXPECT_THAT(client.Read(), ElementsAre("a024", "28712", "1", "202", "0", "1", "1"));
  EXPECT_EQ(client.Cash(), 0);
}

TEST_F(GameServerTest, ARewardWhoseAnswerWasLostIsPaidOnce) {
  const std::filesystem::path folder = FreshFolder();
  std::ofstream(folder / "Cost.tsv") << "id\tnumValue\n201\t7200\n301\t20\n";
  Start({.tables = {folder}});
  const Fields by_ad = {"7051", "1", "203"};
  // Seconds from the start of the test until the area is finished. It begins at 90, and each film
  // paid takes off 20.
  const auto built_at = [](const Fields& answer) { return Json::parse(answer.back())["bt"].get<int>() - 500'000'000; };

  auto client = std::make_unique<Client>(game_->port());
  const std::string account = client->LogIn()[5];
  const auto connect_again = [&] {
    client = std::make_unique<Client>(game_->port());
    client->LogIn(account);
  };
  client->Ask({"7021", "203"}, "a022");
  EXPECT_EQ(built_at(client->AskOnce(1, by_ad, "a022")), 70);
  connect_again();
  EXPECT_EQ(built_at(client->AskOnce(2, by_ad, "a022")), 50);  // the first answer had arrived: this is another ad
  {
    // While the lock is held the server can't answer, and the client is gone before it is
    // released. So the requests arrive, but their answers reach nobody.
    const std::lock_guard wait(busy_);
    client->Send({"7025", "202", "1"});
    client->SendOnce(3, by_ad);
    client.reset();
  }
  connect_again();
  time_ += 1;
  client->Ask({"7025", "202", "2"}, "a025");
  // Number 3 has been paid already, 50 - 20 = 30, so both repetitions give the same 30. The
  // balance is today's, not the one of the lost answer: 3500 and 20 for each of the two guests.
  for (int often = 0; often < 2; ++often) {
    EXPECT_EQ(built_at(client->AskOnce(3, by_ad, "a022")), 30);
    EXPECT_EQ(client->Read()[3], "3540");  // with what came in meanwhile
  }
  EXPECT_EQ(Part(client->LogIn(account), 12)[0]["A"]["203"]["bt"], 500'000'030);
  // A heartbeat of 0 makes the server forget the numbers, so the same 3 now counts as new: 30 - 20
  // = 10.
  client->Ask({"9998", "0"}, "a003");  // another game, which counts from the beginning
  EXPECT_EQ(built_at(client->AskOnce(3, by_ad, "a022")), 10);
}

TEST_F(GameServerTest, WhatWasBoughtBeforeTheLineBrokeIsNotPaidTwice) {
  Start();
  auto client = std::make_unique<Client>(game_->port());
  const std::string account = client->LogIn()[5];
  const std::vector<std::pair<Fields, const char*>> bought = {
      {{"7022", "202", "20200"}, "a023"}, {{"7023", "0", "202"}, "a024"}, {{"7021", "203"}, "a022"}};
  int number = 0;
  for (const auto& [request, answer] : bought) {
    SCOPED_TRACE(request[0]);
    const double cash = client->Cash();
    {
      // The purchase is made but its answer is lost, because the client closes the line before the
      // server may go on. The smaller cash at the next login proves that it went through.
      const std::lock_guard wait(busy_);
      client->SendOnce(++number, request);
      client.reset();
    }
    client = std::make_unique<Client>(game_->port());
    const Json map = Part(client->LogIn(account), 12)[0];
    EXPECT_LT(map["g"].get<double>(), cash);
    // The same number marks this as a repetition: it gets the answer it waited for and the cash
    // stays as it was.
    client->AskOnce(number, request, answer);
    EXPECT_EQ(client->Cash(), map["g"].get<double>());
  }
}

TEST_F(GameServerTest, ABarIsPaidForEveryGuestThereCanHaveBeenAndNoMore) {
  Client client(Start().port());
  client.LogIn();
  // Each guest brings 20, so the difference divided by 20 is how many of the 5000 requests were
  // paid. Cash reads past their answers until its own comes.
  const auto ask_often = [&] {
    const double before = client.Cash();
    for (int i = 0; i < 5000; ++i) client.Send({"7025", "202", "1"});
    return (client.Cash() - before) / 20;
  };
  const double at_once = ask_often();
  EXPECT_GT(at_once, 20);
  EXPECT_LT(at_once, 200);
  // The clock hasn't moved, so no new guest can have come; ten seconds later there are some again.
  EXPECT_EQ(ask_often(), 0);
  time_ += 10;
  const double later = ask_often();
  EXPECT_GT(later, 10);
  EXPECT_LT(later, 100);
}

// 400 connections that never log in must neither push out the player who did nor keep the next one
// from logging in.
TEST_F(GameServerTest, SilentConnectionsKeepNobodyOut) {
  Start();
  std::vector<std::unique_ptr<Client>> silent;
  Client player(game_->port());
  player.LogIn();
  for (int i = 0; i < 400; ++i) silent.push_back(std::make_unique<Client>(game_->port()));
  Client newcomer(game_->port());
  EXPECT_EQ(newcomer.LogIn().size(), 22u);
  EXPECT_EQ(player.Cash(), 5000);
}

TEST_F(GameServerTest, PlayersWhoFellSilentMakeRoom) {
  constexpr int kMost = 8;
  Start({.most_connections = kMost});
  std::vector<std::unique_ptr<Client>> silent;
  for (int i = 0; i < kMost; ++i) {
    silent.push_back(std::make_unique<Client>(game_->port()));
    silent.back()->LogIn();
  }
  // All eight places belong to one machine, so its ninth connection is turned away. One from
  // another address gets in, at the cost of the first of the eight.
  EXPECT_TRUE(Client(game_->port()).Dropped());
  Client elsewhere(game_->port(), false, "127.0.0.2");
  EXPECT_EQ(elsewhere.LogIn().size(), 22u) << "one machine keeps no other out";
  EXPECT_TRUE(silent[0]->Dropped());
  // The limit is static and so holds for the sessions already open as well: they now count as
  // silent, and the next of them makes room even for the same machine.
  Session::LongestSilence = std::chrono::seconds(0);
  EXPECT_EQ(Client(game_->port()).LogIn().size(), 22u);
  EXPECT_TRUE(silent[1]->Dropped());
}

TEST_F(GameServerTest, PlayersWhoFellSilentAreAway) {
  Session::LongestSilence = std::chrono::seconds(0);
  // A server of its own with the default clock instead of the fixture's. With no silence allowed
  // it drops the player without anyone else asking for the place.
  GameServer game({.port = 0, .tables = {ToyTables()}});
  game.Start();
  Client client(game.port());
  client.LogIn();
  EXPECT_TRUE(client.Dropped());
}

TEST_F(GameServerTest, OneMachineBringsNoEndOfNewPlayers) {
  Start();
  // Each login without an account makes a new player. After a hundred of them this address gets no
  // more, while another address still does.
  for (int i = 0; i < 100; ++i) Client(game_->port()).LogIn();
  Client more(game_->port());
  more.Send({"7000", " "});
  EXPECT_TRUE(more.Dropped());
  EXPECT_EQ(Client(game_->port(), false, "127.0.0.2").LogIn().size(), 22u);
}

TEST_F(GameServerTest, ALoginTellsWhoseTurnItWas) {
  Client client(Start().port());
  const std::string account = client.LogIn()[5];
  // Logs in again on the same line and reads the name from the player's values, or an empty string
  // if there is none.
  const auto turn = [&] { return Part(client.LogIn(account), 11).value("turn", ""); };
  client.Ask({"9998", "0", "first"}, "a003");
  // A heartbeat without a name leaves the last one in force. Number 0 begins another game, which
  // gets a name of its own if it brings none.
  client.Ask({"9998", "1"}, "a003");
  EXPECT_EQ(turn(), "first");
  client.Ask({"9998", "2", "back again"}, "a003");
  EXPECT_EQ(turn(), "back again");
  client.Ask({"9998", "0"}, "a003");
  const std::string nameless = turn();  // as older games are
  EXPECT_TRUE(!nameless.empty() && nameless != "back again");
}

TEST_F(GameServerTest, WhoeverIsDisplacedHearsWhy) {
  Client first(Start().port());
  const std::string account = first.LogIn()[5];
  Client second(game_->port());
  second.LogIn(account);
  // The reason comes before the line is closed, so the old client can still show it.
  EXPECT_EQ(first.Next("a000").at(1), "PLAYED_ELSEWHERE");
  EXPECT_TRUE(first.Dropped());
}

TEST_F(GameServerTest, TheMapOfAnActivityHasItsOwnRequests) {
  const std::filesystem::path folder = FreshFolder();
  WriteTables(folder, {{"ActivityCasino",
                        "id\topen_scene\topen_month_time\topen_day_time\tpersistent_time\n7\t101\t1\t1\t8784\n"},
                       {"ActivityCasinoScene", "id\tact_proc\n101\t1\n"},
                       {"ActivityCasinoTask", "id\tgroup\tprogress\tzuan\n1\t1\t20\t5\n2\t1\t50\t5\n"},
                       {"Scene", "id\tscene_order\n2\t1\n101\t9\n"},
                       {"SceneArea", "id\tscene_id\tarea_id\n202\t101\tchip_room\n"}});
  Client client(Start({.tables = {folder}}).port());
  client.LogIn();
  const Json map = Json::parse(client.Ask({"706d", "7"}, "a060").back());
  for (const char* key : {"a", "ut", "ot", "te", "br"}) EXPECT_TRUE(map.contains(key));
  EXPECT_THAT(client.Ask({"7065", "7", "202", "5"}, "a065"), ElementsAre("a065", "28773", "1", "2", "202", "20", "5"));
  EXPECT_THAT(client.Read(), ElementsAre("a061", "28773", "101", "5020", "1", "21", "0", "20"));
  EXPECT_THAT(client.Ask({"7062", "2", "7", "202", "20200"}, "a063"),
              ElementsAre("a063", "28770", "202", "20200", "2"));
  // The upgrade took 600 of the 5020.
  EXPECT_EQ(client.Ask({"7062", "2", "8", "202", "20200"}, "a061")[3], "4420");

  EXPECT_EQ(client.Ask({"706e", "7", "1"}, "a010")[4], "105");
  EXPECT_EQ(client.Next("a06b").back(), "[1]");
  // Task 1 has been claimed, task 2 asks for 50 where only 20 were earned, and there is no task 3.
  for (const char* refused : {"1", "2", "3"}) client.Ask({"706e", "7", refused}, "a000");
  // The ranking counts what was earned, so the 600 spent on the upgrade take nothing from the 20.
  EXPECT_EQ(Json::parse(client.Ask({"706f", "7"}, "a06c")[2])["v"], "20");
}

TEST_F(GameServerTest, PlayersArriveOnTheMapAskedFor) {
  Client client(Start({.map = "3"}).port());
  const Fields login = client.LogIn();
  EXPECT_EQ(login[8], "3");
  ASSERT_EQ(Part(login, 12).size(), 2u);
  EXPECT_EQ(client.Ask({"7025", "301", "1"}, "a020")[2], "3");
  EXPECT_THAT(client.Ask({"702d", "2"}, "a010"), ElementsAre("a010", "28717", "0", "scene", "2"));
  // The balance follows the player to the map he is on now. That choice is kept with the account
  // and outweighs the map in the options at the next login.
  EXPECT_EQ(client.Ask({"7025", "202", "1"}, "a020")[2], "2");
  EXPECT_EQ(Client(game_->port()).LogIn(login[5])[8], "2") << "after a lost connection";
}

TEST_F(GameServerTest, DeveloperCommandsWorkWhenAllowed) {
  Client client(Start({.cheats = true}).port());
  client.LogIn();
  EXPECT_EQ(client.Ask({"0000", "AddCash||100000"}, "a020")[3], "105000");
  // A negative sum takes nothing away: the balance stays at 105000.
  EXPECT_EQ(client.Ask({"0000", "AddCash||-5"}, "a020")[3], "105000");
  EXPECT_EQ(client.Ask({"0000", "AddDiamond||5"}, "a010")[4], "105");
  client.Ask({"0000", "Recharge||7"}, "a000");  // these tables have no store
}

TEST_F(GameServerTest, LessonsAndTheAvatarAreKept) {
  Client client(Start({.first_lesson = 3}).port());  // the report of the fourth lesson was lost
  const std::string account = client.LogIn()[5];
  for (const Fields& request :
       std::vector<Fields>{{"7053", "2", "3"}, {"7053", "4", "9"}, {"7053", "4", "5"}, {"700A", "x"}})
    client.Send(request);
  // Answers come in order, so had the avatar "x" been accepted, its a011 would be returned here
  // instead of this one.
  EXPECT_THAT(client.Ask({"700A", "3"}, "a011"), ElementsAre("a011", "28682", "0", "0", "3"));
  const Json values = Part(client.LogIn(account), 11);
  EXPECT_EQ(values["3"], "5");
  EXPECT_EQ(values["0"], "3");
}

// 203 takes 90 seconds to build, which at speed 60 is one and a half of the clock. After one
// second only 60 have passed and a guest there pays nothing; after the other half he does.
TEST_F(GameServerTest, TheClockRunsAtTheClientsSpeed) {
  Client client(Start({.speed = 60}).port());
  client.LogIn();
  client.Ask({"7021", "203"}, "a022");
  time_ += 1;
  client.Send({"7025", "203", "1"});
  EXPECT_EQ(client.Cash(), 3500);
  time_ += 0.5;
  EXPECT_EQ(client.Ask({"7025", "203", "2"}, "a025")[6], "2");
}

TEST_F(GameServerTest, HostileClientsHurtOnlyThemselves) {
  Client good(Start().port());
  good.LogIn();
  for (const std::string& bytes :
       std::vector<std::string>{"\r\n\r\n\r\n", "\r\r\r\r\r\n", "7025\r202\r1\r\n", std::string(5000, '\0') + "\r\n",
                                "7000", "zzzz\r\n", "GET / HTTP/1.1\r\nHost: x\r\n\r\n",
                                "7000\r\xff\xfe\r\n7022\r\xc3\r\x80\r\n0000\r\xff||\xff\r\n", "7001\rguess\r\n"}) {
    Client bad(game_->port());
    bad.SendRaw(bytes);
    // An answer within Read's five seconds shows that the server still runs after these bytes,
    // among them broken UTF-8, zeros and a line without an end.
    EXPECT_GE(good.Cash(), 5000);
  }

  Client endless(game_->port());
  // A line may not grow without limit: 20,000 bytes with no end to it cost the sender the
  // connection.
  endless.SendRaw(std::string(20'000, '7'));
  EXPECT_TRUE(endless.Dropped());

  Client greedy(game_->port(), true);
  const std::string account = greedy.LogIn()[5];
  std::string logins;
  // Each short login asks for a long answer, and a thousand go out at a time while nobody reads.
  // The server must close the line rather than keep piling up answers, and then writing throws
  // here.
  for (int i = 0; i < 1000; ++i) logins += "7000\r" + account + "\r\n";
  const auto ask_without_reading = [&] {
    for (int i = 0; i < 2000; ++i) greedy.SendRaw(logins);
  };
  EXPECT_THROW(ask_without_reading(), std::system_error);
  EXPECT_EQ(good.Cash(), 5000);
}

}  // namespace
}  // namespace server
