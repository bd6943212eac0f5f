#include "server/accounts.h"

#include <gtest/gtest.h>

#include <fstream>
#include <iterator>

#include "server/game_server.h"
#include "tests/server/client.h"
#include "tests/server/fresh_folder.h"

namespace server {
namespace {

namespace fs = std::filesystem;

class AccountsTest : public testing::Test {
 protected:
  ~AccountsTest() override { fs::remove_all(folder_); }

  static Options With(const fs::path& file) { return {.port = 0, .accounts = file}; }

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

TEST_F(AccountsTest, WhatWasAnsweredIsOnTheDisk) {
  GameServer game(With(file_));
  game.Start();
  Client client(game.port());
  const std::string account = client.LogIn()[5];
  client.Ask({"7025", "202", "1"}, "a020");
  // As after a crash: the running server has no chance to write anything more.
  const fs::path copy = folder_ / "copy.json";
  fs::copy_file(file_, copy);
  Accounts found(copy);
  ASSERT_TRUE(found.Find(account));
  EXPECT_EQ(found.Find(account)->CurrentMap().cash, 5020);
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
      EXPECT_TRUE(accounts.Save(0));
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

}  // namespace
}  // namespace server
