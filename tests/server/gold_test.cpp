#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

#include "server/game_server.h"
#include "tests/server/client.h"
#include "tests/server/toy_tables.h"
#include "tests/support/fresh_folder.h"

namespace server {
namespace {

const std::vector<TableText> kTables = {
    {"Scene", "id\tstar_id\tgold_percent\n2\t1\t1000\n3\t2\t1000\n"},
    {"SceneStar", "id\tstar_id\tlv\tneed_prosperity\n1\t1\t5\t0\n2\t2\t5\t9000\n"},
    {"Shop", "id\tnum\tprice_Chinese\n1\t50\t100\n"},
};

TEST(Gold, IsMadeOfCashAndTakenOnce) {
  const std::filesystem::path folder = FreshFolder();
  WriteTables(folder, kTables);
  GameServer game(Options{.port = 0, .tables = {ToyTables(), folder}, .cheats = true});
  game.Start();
  Client client(game.port());
  client.LogIn();
  const double cash = client.Cash();
  client.Ask({"0000", "AddCash||4321"}, "a020");
  const Client::Fields map = client.Ask({"7027", ""}, "a020");
  const int pieces = static_cast<int>((cash + 4321) / 1000);
  EXPECT_EQ(map.at(8), std::to_string(pieces));
  EXPECT_EQ(std::stod(map.at(3)), cash + 4321 - 1000 * pieces);
  client.Ask({"7027", ""}, "aaaa");  // what is left makes no piece
  const int gold = std::stoi(client.Ask({"0000", "AddGold||1"}, "a010").at(4));
  EXPECT_EQ(client.Ask({"7026", ""}, "a010").at(4), std::to_string(gold + pieces));
  client.Ask({"7026", ""}, "aaaa");

  EXPECT_EQ(client.Ask({"7040", "1"}, "a010").at(4), "0") << "all diamonds of a new player";
  EXPECT_EQ(client.Next("a010").at(4), std::to_string(gold + pieces + 50));
  EXPECT_EQ(client.Ask({"7040", "1"}, "a000").at(1), "NOT_ENOUGH_DIAMONDS");
}

}  // namespace
}  // namespace server
