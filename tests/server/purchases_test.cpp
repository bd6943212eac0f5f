#include <gtest/gtest.h>

#include <fstream>

#include "server/game_server.h"
#include "server/rules.h"
#include "tests/server/client.h"
#include "tests/server/toy_tables.h"
#include "tests/support/fresh_folder.h"

namespace server {
namespace {

class Purchases : public testing::Test {
 protected:
  Purchases() {
    std::ofstream(folder_ / "RechargeGoogle.tsv") << "id\tproductId\ttype\tnum\tmanager\tzuan\tbox\n"
                                                     "1\tdiamonds\t0\t60\t\t\t\n"
                                                     "7\tgifts\t2\t0\t2\t200\t0\n";
  }

  static std::string Refused(Client& client, const Client::Fields& request) {
    client.Send(request);
    const std::string why = client.Next("a000")[1];
    client.Next("aaaa");
    return why;
  }

  const std::filesystem::path folder_ = FreshFolder();
};

TEST_F(Purchases, NeedAServerThatWasToldToBelieveThem) {
  GameServer game(Options{.port = 0, .tables = {ToyTables(), folder_}});
  game.Start();
  Client client(game.port());
  client.LogIn();
  EXPECT_EQ(Refused(client, {"0000", "Recharge||1"}), "NO_PURCHASES_HERE");
  EXPECT_EQ(Refused(client, {"700c", "app", "diamonds", "token"}), "NO_PURCHASES_HERE");
}

TEST_F(Purchases, AreGrantedOnce) {
  GameServer game(Options{.port = 0, .tables = {ToyTables(), folder_}, .till = true});
  game.Start();
  Client client(game.port());
  const std::string account = client.LogIn()[5];
  EXPECT_EQ(client.Ask({"0000", "Recharge||1"}, "a010")[4], "160");
  EXPECT_EQ(client.Ask({"700c", "app", "diamonds", "token"}, "a010")[4], "220") << "diamonds are sold again and again";
  EXPECT_EQ(client.Ask({"0000", "Recharge||7"}, "a010")[4], "420");
  EXPECT_EQ(Refused(client, {"0000", "Recharge||7"}), "BOUGHT_ALREADY");
  EXPECT_EQ(Refused(client, {"0000", "Recharge||8"}), "NO_SUCH_PACK");
  EXPECT_EQ(Refused(client, {"0000", "AddDiamond||5"}), "DEVELOPER_COMMANDS_ARE_OFF");
  const Client::Fields again = Client(game.port()).LogIn(account);
  EXPECT_EQ(again[9], "420");
}

TEST_F(Purchases, AManagerKeepsTheResortGoingForLonger) {
  std::ofstream(folder_ / "GeneralManager.tsv") << "id\tvalue\n3\t3600\n";
  const Tables tables({ToyTables(), folder_});
  const Rules rules(tables);
  Player player;
  const int before = rules.LongestAway(player, Map());
  player.gifts["managers"] = {{"T", "43"}, {"h", {3}}};
  EXPECT_EQ(rules.LongestAway(player, Map()), before + 3600);
}

TEST_F(Purchases, RaiseTheIncomeOfTheLimitedResortToTheDoubleAtMost) {
  std::ofstream(folder_ / "RechargeGoogle.tsv") << "id\tproductId\ttype\tincome\n1\tbig\t3\t100\n2\thalf\t3\t50\n";
  const Tables tables({ToyTables(), folder_});
  const Rules rules(tables);
  Player player;
  Map usual, limited;
  limited.activity = 5;
  const auto owns = [&](const Json& packs) { player.gifts["packs"] = {{"T", "44"}, {"h", packs}}; };
  EXPECT_EQ(rules.Packs(player, limited), 1);
  owns({"2"});
  EXPECT_EQ(rules.Packs(player, limited), 1.5f);
  owns({"1", "2"});
  EXPECT_EQ(rules.Packs(player, limited), 2);
  EXPECT_EQ(rules.Packs(player, usual), 1);
  const Region hall{.id = 202, .facilities = {{20200, 1}}};
  EXPECT_EQ(rules.BarIncome(player, usual, hall, 0), 20);
  EXPECT_EQ(rules.BarIncome(player, limited, hall, 0), 40);
}

}  // namespace
}  // namespace server
