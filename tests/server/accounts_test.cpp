/*
 * Tests how players are kept on disk, both by a GameServer with real clients and by Accounts
 * opened directly on a file. The state lies in an SQLite database, its "-wal" log and a ".last"
 * copy, inside a folder that is new for each test. Most tests save something, bring about a
 * restart, a crash, damage, a full disk or an older format, and open the file again to see what is
 * found. Blocks in braces close one owner of the file before the next opens it; while a server
 * runs, its state is read from a copy.
 */
#include "server/accounts.h"

#include <SQLiteCpp/Database.h>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <fstream>
#include <functional>
#include <iterator>
#include <optional>

#include "server/game_server.h"
#include "server/rules.h"
#include "server/stored_accounts.h"
#include "tests/server/client.h"
#include "tests/server/toy_tables.h"
#include "tests/support/fresh_folder.h"

namespace server {
namespace {

namespace fs = std::filesystem;

// A player whose current map "2" is newly made by the rules for the time 500'000'000, from which
// the clocks in these tests count as well.
Player WithAMap() {
  const Tables tables({ToyTables()});
  Player player;
  player.map_id = "2";
  player.maps.emplace("2", Rules(tables).NewMap("2", 500'000'000));
  return player;
}

class AccountsTest : public testing::Test {
 protected:
  // Port 0 lets the system pick a free port, so clients have to ask the server for it.
  static Options With(const fs::path& file) { return {.port = 0, .accounts = file, .tables = {ToyTables()}}; }

  // As after a crash: the running server has no chance to write anything more.
  fs::path Copy() const {
    const fs::path copy = folder_ / "copy.db";
    // SQLite keeps recent transactions in the log until they are moved into the main file, so a
    // copy without it could lack the newest saves. Overwriting allows several calls in one test.
    for (const char* part : {"", "-wal"})
      fs::copy_file(file_.string() + part, copy.string() + part, fs::copy_options::overwrite_existing);
    return copy;
  }
  // Counts the files that Accounts has put aside as damaged, known by "broken" in the name. The
  // whole path is searched, so the folder's own name must not contain the word.
  static int SetAside(const fs::path& folder) {
    int count = 0;
    for (const auto& entry : fs::directory_iterator(folder))
      count += entry.path().string().find("broken") != std::string::npos;
    return count;
  }

  const fs::path folder_ = FreshFolder();
  // Built from folder_, which therefore has to be declared before it.
  const fs::path file_ = folder_ / "players" / "accounts.db";
};

TEST_F(AccountsTest, PlayersOutliveTheServer) {
  std::string account;
  // Logs in, as a new player the first time and later with the account noted from field 5, and
  // earns 20. The returned cash shows whether the earlier runs were kept: 5020, 5040, 5060.
  const auto earn = [&](GameServer& game) {
    Client client(game.port());
    account = client.LogIn(account.empty() ? " " : account)[5];
    return client.Ask({"7025", "202", "1"}, "a020")[3];
  };
  {
    GameServer game(With(file_));
    game.Start();
    const int port = game.port();
    EXPECT_EQ(earn(game), "5020");
    for (const auto& entry : fs::directory_iterator(file_.parent_path()))
      EXPECT_EQ(entry.status().permissions(), fs::perms::owner_read | fs::perms::owner_write) << entry.path();
    fs::create_symlink(file_, folder_ / "linked.db");
    for (const fs::path& again : {file_, file_, folder_ / "linked.db"})  // who fails doesn't free it for the next
      EXPECT_THROW(GameServer{With(again)}, std::runtime_error);

    Client left_behind(port);
    // Stopping drops whoever is connected and refuses newcomers; starting the same object again
    // takes the same port and still knows the player.
    game.Stop();
    EXPECT_TRUE(left_behind.Dropped());
    EXPECT_THROW(Client{port}, std::system_error);
    game.Start();
    EXPECT_EQ(game.port(), port);
    EXPECT_EQ(earn(game), "5040");
  }
  GameServer next(With(file_));
  next.Start();
  EXPECT_EQ(earn(next), "5060");
}

// Gives everything that can be counted another value.
void Change(Json& json, int& last) {
  if (json.is_structured())
    for (Json& part : json) Change(part, last);
  else if (json.is_boolean())
    json = !json.get<bool>();
  else if (json.is_number_float())
    json = ++last + 0.25;
  else if (json.is_number())
    json = ++last;
}

TEST(StoredPlayer, ComesBackWhole) {
  Player player = WithAMap();
  Map& map = player.maps.at("2");
  map.activity = 1;
  map.buff_until = 1;
  // An empty container would leave Change() nothing to alter.
  map.regions.at(202).higher[20200] = 1;
  Json stored = ToJson(player);
  int last = 100;
  Change(stored, last);
  // A member that is written but not read back would return with its default value and differ
  // here.
  EXPECT_EQ(ToJson(PlayerFromJson(stored)), stored);
}

TEST_F(AccountsTest, AClockThatIsSetBackHoldsNothingUp) {
  double time = 500'000'000;
  Options options = With(file_);
  options.time = [&] { return time; };
  std::string account = " ";
  for (const std::string cash : {"5020", "5040"}) {
    GameServer game(options);
    game.Start();
    Client client(game.port());
    const Client::Fields login = client.LogIn(account);
    // The second round starts six hours earlier by the system's time, yet the server still reports
    // the time it had reached.
    EXPECT_EQ(login[1], "500000000");
    account = login[5];
    EXPECT_EQ(client.Ask({"7025", "202", "1"}, "a020")[3], cash);
    game.Stop();
    time -= 6 * 3600;
  }
  Clock clock([&] { return time; }, 1, {});
  const Seconds before = clock.Now();
  time -= 100;
  // The clock stands still when its source falls by 100, and then follows the source's progress:
  // 10 more there are 10 more here, although the source is still 90 below its old value.
  EXPECT_EQ(clock.Now(), before);
  time += 10;
  EXPECT_EQ(clock.Now(), before + 10);
}

TEST(ClockTest, AWrongSystemClockLeavesNoLastingMark) {
  const auto now = static_cast<double>(Clock({}, 1, {}).Now());
  // The system's time lies behind the saved one, so the saved lead of 200 still applies. In the
  // next line it has passed the saved time and the lead is dropped. The tolerance of 2 covers a
  // second that turns in between.
  EXPECT_NEAR(Clock({}, 1, {.time = now + 100, .ahead = 200}).Now(), now + 200, 2);
  EXPECT_NEAR(Clock({}, 1, {.time = now - 100, .ahead = 1e9}).Now(), now, 2) << "it was behind at the last start";
  // A source that jumps from 5e8 to 3e9 isn't followed; the saved time stays.
  EXPECT_EQ(Clock([] { return 3e9; }, 1, {.time = 5e8}).Now(), 5e8);
}

TEST_F(AccountsTest, WhoeverConnectsWithoutAnAccountGetsNobodysElse) {
  std::string account;
  {
    GameServer game(With(file_));
    EXPECT_EQ(game.PlayersAccount(" "), "");
    game.Start();
    Client client(game.port());
    account = client.LogIn()[5];
    // A login alone isn't kept, so the client asks for something as well.
    client.Cash();
  }
  GameServer game(With(file_));
  EXPECT_EQ(game.PlayersAccount(account), account);
  // Within the player's own program an unknown name leads to the account that is there. Over the
  // network, below, the same name gets a new one.
  EXPECT_EQ(game.PlayersAccount("lost"), account);
  game.Start();
  for (const char* unknown : {" ", "lost"}) EXPECT_NE(Client(game.port()).LogIn(unknown)[5], account);
}

TEST_F(AccountsTest, WhoAskedForNothingIsForgotten) {
  Client::Fields forgotten;
  {
    GameServer game(With(file_));
    game.Start();
    for (int visitor = 0; visitor < 20; ++visitor) forgotten = Client(game.port()).LogIn();
    Client twice(game.port());
    twice.LogIn();
    // A second login on the same connection ends it.
    twice.Send({"7000", " "});
    EXPECT_TRUE(twice.Dropped());
    // His own game goes on with the account that it was given.
    Client client(game.port());
    const Client::Fields back = client.LogIn(forgotten[5]);
    for (int field : {3, 4, 5, 7}) EXPECT_EQ(back[field], forgotten[field]);
    client.Cash();
  }
  const Accounts accounts(file_);
  // Of the 21 accounts handed out, the one whose owner came back and made a request remains.
  ASSERT_EQ(accounts.All().size(), 1u);
  EXPECT_TRUE(accounts.All().contains(forgotten[5]));
}

TEST_F(AccountsTest, WhatWasAnsweredIsOnTheDisk) {
  GameServer game(With(file_));
  game.Start();
  Client client(game.port());
  const std::string account = client.LogIn()[5];
  client.Ask({"7025", "202", "1"}, "a020");
  // The number 3 marks this request as one to be answered once. Number and fields, joined by "\r",
  // become the key of the stored claim.
  client.AskOnce(3, {"702a", "1"}, "a029");
  Accounts found(Copy());
  ASSERT_TRUE(found.Find(account));
  EXPECT_EQ(found.Find(account)->CurrentMap().cash, 5020);
  ASSERT_EQ(found.Find(account)->claims.size(), 1u);
  EXPECT_EQ(found.Find(account)->claims[0][0], "3\r702a\r1") << "as the versions before and after look for it";

  // Other programs may look meanwhile.
  EXPECT_EQ(SQLite::Database(file_).execAndGet("SELECT account FROM players").getString(), account);
  // Reading is possible beside the running server, writing is refused.
  EXPECT_THROW(SQLite::Database(file_, SQLite::OPEN_READWRITE).exec("DELETE FROM players"), SQLite::Exception);
}

TEST_F(AccountsTest, PlayersOfTheTimeBeforeTheDatabaseAreTakenOver) {
  const fs::path old = fs::path(file_).replace_extension(".json");
  fs::create_directories(old.parent_path());
  std::vector<std::string> lines;
  for (const char* name : {"changed", "kept", "damaged"}) {
    Player player = WithAMap();
    player.account = player.device = name;
    player.id = 1001 + static_cast<int>(lines.size());
    player.gold = 1;
    lines.push_back(ToJson(player).dump());
  }
  const std::string head = R"({"saves":5,"clock":500000000,"clock_ahead":0,)";
  std::string text = head + "\"players\":[\n" + lines[0] + ",\n" + lines[1] + ",\n" + lines[2] + "\n]}\n";
  std::ofstream(old.string() + ".last") << text;
  // The stray quote makes this player's line unreadable in the main file, so he has to come from
  // the ".last" file, which was written before the change.
  text.replace(text.find("damaged"), 7, "dama\"ed");
  std::ofstream(old) << text;
  lines[0].replace(lines[0].find("\"gold\":1"), 8, "\"gold\":7");
  // The main file is at save 5, so the first line here is already contained in it and its clock of
  // 1 must not count. Save 6 brings gold 7 and the clock 500000009. Save 7 breaks off and is
  // ignored.
  std::ofstream(old.string() + ".changes")
      << R"({"saves":5,"clock":1,"clock_ahead":0,"player":)" << lines[1] << "}\n"
      << R"({"saves":6,"clock":500000009,"clock_ahead":0,"player":)" << lines[0] << "}\n"
      << R"({"saves":7,"clock":500000010,"clock_ahead":0,"player":{"acc)";  // a crash in the middle
  // The first start converts the old files, the second finds the players in the database.
  for (int start = 0; start < 2; ++start) {
    Accounts accounts(start == 0 ? old : file_);
    ASSERT_EQ(accounts.All().size(), 3u);
    EXPECT_EQ(accounts.FindDevice("changed")->gold, 7);
    EXPECT_EQ(accounts.FindDevice("kept")->gold, 1);
    EXPECT_EQ(accounts.Clock().time, 500'000'009);
  }
  std::ifstream stream(old);
  // The old file is left as it was, damaged line included.
  EXPECT_EQ(std::string(std::istreambuf_iterator<char>(stream), {}), text);
}

// After a crash one of the files is damaged: whatever can't be read there stands in the others.
TEST_F(AccountsTest, DamageCostsNobodyAnything) {
  constexpr int kPlayers = 100;
  {
    Accounts accounts(file_);
    for (int i = 0; i < kPlayers; ++i) {
      Player player = WithAMap();
      player.account = "player" + std::to_string(i);
      accounts.Add(player);
    }
    ASSERT_TRUE(accounts.Save({.time = 500'000'001}));
  }
  // Kept open to the end of the test, because closing the last connection makes SQLite move the
  // log into the main file and delete it. The copies made below need that log.
  Accounts running(file_);
  Player& player = *running.Find("player0");
  player.gold = 2;
  running.Changed(player);
  ASSERT_TRUE(running.Save({.time = 500'000'002}));

  const fs::path crashed = folder_ / "crashed", file = crashed / "accounts.db", log = file.string() + "-wal";
  const auto size = static_cast<std::streamoff>(fs::file_size(file_));
  const auto damage = [&](std::streamoff from, const std::string& bytes) {
    std::fstream stream(file, std::ios::in | std::ios::out | std::ios::binary);
    stream.seekp(from);
    stream << bytes;
  };
  struct Case {
    const char* name;
    std::function<void()> damage;
    bool set_aside = true;
  };
  // Dividing by 4096 and multiplying again rounds down to the start of a page: a size of 100000
  // gives 50000 and then 49152. An empty file and a lost copy leave nothing damaged to put aside;
  // the other cases do.
  for (const Case& c : std::vector<Case>{
           {"a page in the middle", [&] { damage(size / 2 / 4096 * 4096, std::string(4096, '\x5a')); }},
           {"a page of zeros", [&] { damage(size / 2 / 4096 * 4096, std::string(4096, '\0')); }},
           {"some bytes of a player", [&] { damage(size / 2, std::string(40, '\x5a')); }},
           {"the beginning", [&] { damage(0, std::string(4096, '\x5a')); }},
           {"cut off", [&] { fs::resize_file(file, size / 2 / 4096 * 4096); }},
           {"no database at all", [&] { std::ofstream(file) << "{\"players\":[]}"; }},
           {"nothing", [&] { fs::resize_file(file, 0); }, false},
           {"the log lost", [&] { fs::remove(log); }},
           {"the log cut off", [&] { fs::resize_file(log, 5000); }},
           {"the copy lost", [&] { fs::remove(file.string() + ".last"); }, false},
       }) {
    SCOPED_TRACE(c.name);
    // Each case starts from the intact files, so the damages don't add up.
    fs::remove_all(crashed);
    fs::copy(file_.parent_path(), crashed);
    c.damage();
    // The second start shows that the repair itself was saved.
    for (const char* start : {"first", "second"}) {
      SCOPED_TRACE(start);
      Accounts accounts(file);
      EXPECT_EQ(std::ssize(accounts.All()), kPlayers);
      ASSERT_TRUE(accounts.Find(player.account));
      EXPECT_EQ(accounts.Find(player.account)->gold, 2);
      EXPECT_EQ(accounts.Clock().time, 500'000'002);
    }
    EXPECT_EQ(SetAside(crashed) > 0, c.set_aside);
  }
}

// Every value of one player in turn: nothing that stands there stops the server.
TEST_F(AccountsTest, ADamagedValueIsNoMoreThanThat) {
  const Tables tables({ToyTables()});
  const Rules rules(tables);
  Player player = WithAMap();
  player.account = "somebody";
  player.id = 1001;
  // Gifts and claims are filled so that their inner values get paths of their own below.
  player.gifts = {{"managers", {{"T", "43"}, {"h", {1}}}}};
  player.claims.push_back(Json::array({"1\r7026", "a020"}));
  Json values = ToJson(player).flatten();
  // flatten() lists just the innermost values, so whole members are added by hand. The text
  // assigned doesn't matter, since the loop uses the path alone.
  for (const char* member : {"values", "day", "achievements", "cards", "mails", "claims/0", "maps/0/sr", "maps/0/tf"})
    values["/" + std::string(member)] = "a whole member";
  for (const auto& [path, value] : values.items())
    for (const std::string damage : {"-2147483647", "1e300", "[]"}) {
      SCOPED_TRACE(path + " becomes " + damage);
      Json damaged = ToJson(player);
      damaged[Json::json_pointer(path)] = Json::parse(damage);
      std::optional<Player> found;
      // Either the reading refuses the value, or the player it returns has to get through the
      // calculations below; an exception there is outside the try and fails the test.
      try {
        found = PlayerFromJson(damaged);
      } catch (const std::exception&) {  // refused, and taken from the copy
        continue;
      }
      rules.Recount(found->CurrentMap(), 500'000'000);
      rules.IncomePerDay(*found, found->CurrentMap(), 500'000'000);
      rules.PayPerDay(found->CurrentMap(), 500'000'000);
      EXPECT_NO_THROW(found->day.value("30", 0));
      EXPECT_NO_THROW(found->OwnsManager(ManagerType::buildType));
      for (const Json& claim : found->claims) EXPECT_NO_THROW(claim.at(0));
    }
}

TEST_F(AccountsTest, AFileOfANewerVersionIsLeftAlone) {
  { Accounts accounts(file_); }
  const auto name_another = [](const fs::path& file) {
    SQLite::Database(file, SQLite::OPEN_READWRITE).exec(fmt::format("PRAGMA user_version = {}", kDatabaseVersion + 1));
  };
  // Just the main file gets the higher version while the copy keeps the known one, so this is
  // taken for damage: the file is put aside and the copy used.
  name_another(file_);
  { Accounts accounts(file_); }  // its copy knows better: the head is damaged
  EXPECT_EQ(SetAside(file_.parent_path()), 1);
  for (const fs::path& file : {file_, fs::path(file_.string() + ".last")}) name_another(file);
  // Now both agree on the higher version. Opening fails and nothing more is put aside.
  EXPECT_THROW(Accounts{file_}, std::runtime_error);
  EXPECT_EQ(SetAside(file_.parent_path()), 1);
}

TEST_F(AccountsTest, WhatOlderTablesLackIsKept) {
  WriteTables(folder_,
              {{"Mail", "id\treward\ttitle\tcontent\nwelcome\t1\tHello\tCome\n"},
               {"EmailReward", "id\tzuan\n1\t20\n"},
               {"SceneAreaFacilityLevel",
                "id\tlist_id\tlv\tprice_type\tprice\n1001\t10\t1\t1\t9\n1002\t10\t2\t1\t9\n1003\t10\t3\t1\t9\n"}});
  std::string account = " ";
  // Returns the level as it was at login, before play() runs, and so what the previous run left
  // behind.
  const auto level_at_login = [&](bool newer, const std::function<void(Client&)>& play) {
    Options options = With(file_);
    if (newer) options.tables.push_back(folder_);
    GameServer game(options);
    game.Start();
    Client client(game.port());
    const Client::Fields login = client.LogIn(account);
    account = login[5];
    play(client);
    return Json::parse(login[12])[0]["A"]["201"]["F"]["20100"]["l"].get<int>();
  };
  level_at_login(true, [](Client& client) {
    for (int i = 0; i < 2; ++i) client.Ask({"7022", "201", "20100"}, "a023");
  });
  // The older tables show level 2 for what was raised to 3. The next run with the newer tables
  // finds 3 again, so the lower value was not saved over it.
  EXPECT_EQ(level_at_login(false, [](Client& client) { client.Ask({"7083"}, "a020"); }), 2);
  EXPECT_EQ(level_at_login(true, [](Client& client) { EXPECT_EQ(client.Ask({"7083"}, "a010")[4], "120"); }), 3);
}

TEST_F(AccountsTest, ANameMeansOneFile) {
  EXPECT_THROW(Accounts{folder_ / "shop.1"}, std::runtime_error) << "shop.2 would be the same";
  // The refusal comes before a file is created.
  EXPECT_TRUE(fs::is_empty(folder_));

  fs::create_symlink(folder_ / "disk" / "accounts.db", folder_ / "linked.db");
  EXPECT_THROW(Accounts{folder_ / "linked.db"}, std::runtime_error) << "its disk is away";
  fs::create_directory(folder_ / "disk");
  { Accounts accounts(folder_ / "disk" / "accounts.db"); }
  EXPECT_NO_THROW(Accounts{folder_ / "linked.db"});
  // Saving writes through the link and doesn't put a file in its place.
  EXPECT_TRUE(fs::is_symlink(folder_ / "linked.db"));
}

void AllowFiles(rlim_t bytes) {  // as on a full disk
  // Lowers just the soft limit; the hard one stays unlimited so that the soft one can be raised
  // again. It holds for the whole process, so tests lift it before they go on.
  const rlimit limit{bytes, RLIM_INFINITY};
  ASSERT_EQ(::setrlimit(RLIMIT_FSIZE, &limit), 0);
}

// Whichever was saved last counts, the file or its copy; and damage on a full disk waits for room.
TEST_F(AccountsTest, TheNewestIsKept) {
  const std::string copy = file_.string() + ".last", old = folder_ / "old";
  // One complete run: open, change, save, close. Gold 1 creates the player, later values change
  // the one that is there, and the saved time rises with the gold.
  const auto save = [&](int gold) {
    Accounts accounts(file_);
    Player& player = gold == 1 ? accounts.Add(WithAMap()) : *accounts.Latest();
    player.gold = gold;
    accounts.Changed(player);
    ASSERT_TRUE(accounts.Save({.time = 500'000'000.0 + gold}));
  };
  save(1);
  fs::copy_file(copy, old);
  save(2);
  // The main file falls back to gold 1 while the copy has 2, so the copy has to win.
  fs::copy_file(old, file_, fs::copy_options::overwrite_existing);
  EXPECT_EQ(Accounts(file_).Latest()->gold, 2);

  fs::copy_file(old, copy, fs::copy_options::overwrite_existing);
  // Now the main file is the newer one but damaged, and the copy is older. Without room for a
  // repair, opening has to fail rather than go on with gold 1; with room again, gold 2 is
  // recovered.
  SQLite::Database(file_, SQLite::OPEN_READWRITE).exec("DROP TABLE shared");
  AllowFiles(0);
  EXPECT_THROW(Accounts{file_}, std::runtime_error);
  AllowFiles(RLIM_INFINITY);
  EXPECT_EQ(Accounts(file_).Latest()->gold, 2);

  // The version before numbers no saves.
  SQLite::Database(file_, SQLite::OPEN_READWRITE).exec("UPDATE players SET state = json_remove(state, '$.save')");
  { Accounts accounts(file_); }
  fs::copy_file(copy, old, fs::copy_options::overwrite_existing);
  save(3);
  // The copy goes back to gold 2 while the main file has 3, so here the main file has to win.
  fs::copy_file(old, copy, fs::copy_options::overwrite_existing);
  EXPECT_EQ(Accounts(file_).Latest()->gold, 3);
}

TEST_F(AccountsTest, AFullDiskHasRoomForWhatIsThere) {
  GameServer game(With(file_));
  game.Start();
  Client client(game.port());
  const std::string account = client.LogIn()[5];
  for (int heart = 1; heart <= 300; ++heart) {  // each is saved
    client.Ask({"9998", "1"}, "a003");
    // From here on the log can't grow beyond its size after 20 saves, so the other 280 have to
    // manage with the space already taken.
    if (heart == 20) AllowFiles(fs::file_size(file_.string() + "-wal"));
  }
  client.Ask({"7025", "202", "1"}, "a025");
  AllowFiles(RLIM_INFINITY);
  EXPECT_EQ(Accounts(Copy()).Find(account)->CurrentMap().cash, 5020);
}

TEST_F(AccountsTest, NothingIsPaidWhileItCantBeSaved) {
  GameServer game(With(file_));
  game.Start();
  Client client(game.port());
  const std::string account = client.LogIn()[5];
  client.Ask({"7025", "202", "1"}, "a020");
  // Smaller than the database, so the next save fails.
  AllowFiles(100);
  Client both(game.port());
  both.SendRaw("7000\r \r\n7021\r203\r\n");  // in one packet, before anybody knows
  EXPECT_TRUE(both.Dropped());
  for (int again = 0; again < 2; ++again) {
    // Neither request may change anything: the cash stays at 5020, and the second round gets the
    // same answers as the first.
    client.Send({"7025", "202", "2"});
    client.Send({"7021", "203"});
    EXPECT_EQ(client.Read()[0], "aaaa");
    EXPECT_EQ(client.Read(), (Client::Fields{"a000", "ACCOUNTS_NOT_SAVED"}));
    EXPECT_EQ(client.Read()[3], "5020");
    EXPECT_EQ(client.Read()[0], "aaaa");
  }
  // Signs of life are still answered, but a newcomer is dropped even with a known account.
  client.Ask({"9998", "1"}, "a003");
  Client newcomer(game.port());
  newcomer.Send({"7000", account});
  EXPECT_TRUE(newcomer.Dropped());

  AllowFiles(RLIM_INFINITY);
  // The server takes a moment to find that it can save again, so the request is repeated until it
  // is accepted. The final 3520 is 5020 less 1500, so it was paid once in spite of the repeats.
  for (client.Send({"7021", "203"}); client.Read()[0] != "a022"; client.Send({"7021", "203"}))
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
  EXPECT_EQ(Accounts(Copy()).Find(account)->CurrentMap().cash, 3520);
}

}  // namespace
}  // namespace server
