#include "server/accounts.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <fstream>
#include <iterator>

#include "server/game_server.h"
#include "server/rules.h"
#include "tests/server/client.h"
#include "tests/support/fresh_folder.h"

namespace server {
namespace {

namespace fs = std::filesystem;

Player WithAMap() {
  const Tables tables({});
  Player player;
  player.map_id = "2";
  player.maps.emplace("2", Rules(tables).NewMap("2", 500'000'000));
  return player;
}

class AccountsTest : public testing::Test {
 protected:
  ~AccountsTest() override { fs::remove_all(folder_); }

  static Options With(const fs::path& file) { return {.port = 0, .accounts = file}; }

  // As after a crash: the running server has no chance to write anything more.
  fs::path Copy() const {
    const fs::path copy = folder_ / "copy.json";
    fs::copy_file(file_, copy, fs::copy_options::overwrite_existing);
    return copy;
  }

  const fs::path folder_ = FreshFolder();
  const fs::path file_ = folder_ / "players" / "accounts.json";
};

TEST_F(AccountsTest, PlayersOutliveTheServer) {
  std::string account;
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
    EXPECT_EQ(fs::status(file_).permissions(), fs::perms::owner_read | fs::perms::owner_write);
    EXPECT_THROW(GameServer{With(file_)}, std::runtime_error);

    Client left_behind(port);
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
    EXPECT_EQ(login[1], "500000000");
    account = login[5];
    EXPECT_EQ(client.Ask({"7025", "202", "1"}, "a020")[3], cash);
    game.Stop();
    time -= 6 * 3600;
  }
  Clock clock([&] { return time; }, 1, {});
  const Seconds before = clock.Now();
  time -= 100;
  EXPECT_EQ(clock.Now(), before);
  time += 10;
  EXPECT_EQ(clock.Now(), before + 10);
}

TEST_F(AccountsTest, WhoeverConnectsWithoutAnAccountGetsNobodysElse) {
  std::string account;
  {
    GameServer game(With(file_));
    EXPECT_EQ(game.PlayersAccount(" "), "");
    game.Start();
    account = Client(game.port()).LogIn()[5];
  }
  GameServer game(With(file_));
  EXPECT_EQ(game.PlayersAccount(account), account);
  EXPECT_EQ(game.PlayersAccount("lost"), account);
  game.Start();
  for (const char* unknown : {" ", "lost"}) EXPECT_NE(Client(game.port()).LogIn(unknown)[5], account);
}

TEST_F(AccountsTest, WhatWasAnsweredIsOnTheDisk) {
  GameServer game(With(file_));
  game.Start();
  Client client(game.port());
  const std::string account = client.LogIn()[5];
  client.Ask({"7025", "202", "1"}, "a020");
  Accounts found(Copy());
  ASSERT_TRUE(found.Find(account));
  EXPECT_EQ(found.Find(account)->CurrentMap().cash, 5020);
}

TEST_F(AccountsTest, ChangesOfALargeFileStandBesideIt) {
  Accounts::LargeFile = 0;
  std::string one, other;
  const auto save = [](Accounts& accounts, const std::string& account, int gold) {
    accounts.Find(account)->gold = gold;
    accounts.Changed(*accounts.Find(account));
    ASSERT_TRUE(accounts.Save({.time = 500'000'000.0 + gold}));
  };
  const auto gold = [&](const Accounts& accounts) {
    return std::pair(accounts.All().at(one).gold, accounts.All().at(other).gold);
  };
  {
    Accounts accounts(file_);
    one = accounts.Add(WithAMap()).account;
    for (int i = 0; i < 9; ++i) other = accounts.Add(WithAMap()).account;
    save(accounts, one, 1);
    const auto written = fs::last_write_time(file_);
    save(accounts, one, 2);
    save(accounts, other, 3);
    save(accounts, one, 4);
    EXPECT_EQ(fs::last_write_time(file_), written);
  }
  const fs::path changes = file_.string() + ".changes", old = file_.string() + ".old";
  fs::copy(changes, old);
  std::ofstream(changes, std::ios::app) << R"({"saves":9,"clock":1,"player":{"acc)";  // a crash in the middle
  {
    Accounts accounts(file_);
    EXPECT_EQ(gold(accounts), std::pair(4, 3));
    EXPECT_EQ(accounts.Clock().time, 500'000'004);
    save(accounts, one, 5);
  }
  fs::rename(old, changes);  // as if it had not been removed in time
  EXPECT_EQ(gold(Accounts(file_)), std::pair(5, 3));
}

TEST_F(AccountsTest, ABrokenFileIsSetAside) {
  for (const std::string text : {"{\"clock_ahead\":0,\"players\":[{\"account\":\"a", "", "[]", "{\"players\":7}"}) {
    SCOPED_TRACE(text);
    fs::remove_all(folder_);
    fs::create_directories(file_.parent_path());
    std::ofstream(file_) << text;
    {
      Accounts accounts(file_);
      accounts.Add(Player{});
      EXPECT_TRUE(accounts.Save({}));
    }
    int kept = 0;
    for (const auto& entry : fs::directory_iterator(file_.parent_path())) {
      if (entry.path().filename().string().find("broken") == std::string::npos) continue;
      std::ifstream stream(entry.path());
      EXPECT_EQ(std::string(std::istreambuf_iterator<char>(stream), {}), text);
      ++kept;
    }
    EXPECT_EQ(kept, 1);
  }
}

// Every value of one player in turn: whatever can't be read is taken from the last good file, and the others stay.
TEST_F(AccountsTest, ADamagedValueCostsNobodyAnything) {
  const Tables tables({});
  const Rules rules(tables);
  const Player player = WithAMap();
  std::string first, second;
  {
    Accounts accounts(file_);
    first = accounts.Add(player).account;
    second = accounts.Add(player).account;
    ASSERT_TRUE(accounts.Save({}));
    accounts.Changed(*accounts.Find(first));
    ASSERT_TRUE(accounts.Save({}));
  }
  std::ifstream stream(file_);
  const std::string good{std::istreambuf_iterator<char>(stream), {}};
  Json values = Json::parse(good).flatten();
  for (const char* member : {"values", "day", "achievements", "cards", "mails", "maps/0/sr", "maps/0/tf"})
    values["/players/0/" + std::string(member)] = "a whole member";
  for (const auto& [path, value] : values.items())
    for (const std::string damage : {"7x", "-2147483647", "1e300", "[]"}) {
      SCOPED_TRACE(path + " becomes " + damage);
      Json damaged = Json::parse(good);
      damaged[Json::json_pointer(path)] = "HERE";
      std::string text = damaged.dump();
      text.replace(text.find("\"HERE\""), 6, damage);
      std::size_t entry = 0;  // a player a line, as the server writes them
      while ((entry = text.find("{\"account\"", entry)) != text.npos) text.insert(entry, "\n"), entry += 2;
      text.insert(text.rfind("]}"), "\n");
      std::ofstream(file_, std::ios::trunc) << text;
      {
        Accounts accounts(file_);
        for (const std::string& account : {first, second}) {
          Player* found = accounts.Find(account);
          if (!found && path.ends_with("/account")) continue;  // that text is a name like any other
          ASSERT_TRUE(found);
          rules.Recount(found->CurrentMap(), 500'000'000);
          rules.IncomePerDay(*found, found->CurrentMap(), 500'000'000);
          rules.PayPerDay(found->CurrentMap(), 500'000'000);
          EXPECT_NO_THROW(found->day.value("30", 0));
        }
      }
      for (const auto& left : fs::directory_iterator(file_.parent_path()))
        if (left.path().string().find("broken") != std::string::npos) fs::remove(left);
    }
}

// A limit of the file's size stands for the full disk.
TEST_F(AccountsTest, NothingIsPaidWhileItCantBeSaved) {
  GameServer game(With(file_));
  game.Start();
  Client client(game.port());
  const std::string account = client.LogIn()[5];
  client.Ask({"7025", "202", "1"}, "a020");
  const auto allow = [](rlim_t bytes) {
    const rlimit limit{bytes, RLIM_INFINITY};
    ASSERT_EQ(::setrlimit(RLIMIT_FSIZE, &limit), 0);
  };
  allow(100);
  for (int again = 0; again < 2; ++again) {
    client.Send({"7025", "202", "2"});
    client.Send({"7021", "203"});
    EXPECT_EQ(client.Read()[0], "aaaa");
    EXPECT_EQ(client.Read(), (Client::Fields{"a000", "ACCOUNTS_NOT_SAVED"}));
    EXPECT_EQ(client.Read()[3], "5020");
    EXPECT_EQ(client.Read()[0], "aaaa");
  }
  client.Ask({"9998", "1"}, "a003");
  Client newcomer(game.port());
  newcomer.Send({"7000", account});
  EXPECT_TRUE(newcomer.Dropped());

  allow(RLIM_INFINITY);
  for (client.Send({"7021", "203"}); client.Read()[0] != "a022"; client.Send({"7021", "203"}))
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
  EXPECT_EQ(Accounts(Copy()).Find(account)->CurrentMap().cash, 3520);
}

}  // namespace
}  // namespace server
