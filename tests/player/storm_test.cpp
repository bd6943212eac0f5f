#include <signal.h>

#include <filesystem>
#include <fstream>
#include <random>

#include "player/requests.h"
#include "rules/protocol.h"
#include "server/game_server.h"
#include "tests/player/link_test.h"
#include "tests/server/client.h"
#include "tests/server/toy_tables.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/own_process.h"

namespace {

using Id = SocketMessage;

// A real server in a process of its own, which can be killed at any moment.
class Storm : public LinkTest {
 protected:
  Storm() {
    std::ofstream(folder_ / "RechargeGoogle.tsv") << "id\tproductId\ttype\tnum\n1\tdiamonds\t0\t60\n";
    std::ofstream(folder_ / "Shop.tsv") << "id\tnum\tprice_Chinese\n1\t7\t10\n";
    server.Leave();
    Serve();
    SocketManager::UseServer("127.0.0.1:" + std::to_string(server.port()));
    engine::Settings::SetText("UserAcount_Key", " ");
  }
  ~Storm() override {
    Kill();
    std::filesystem::remove_all(folder_);
  }

  void Serve() {
    process_ = support::InAProcess([this] {
      server::GameServer game({.port = server.port(),
                               .accounts = folder_ / "accounts.json",
                               .tables = {server::ToyTables(), folder_},
                               .till = true});
      game.Start();
      ::pause();
    });
  }
  void Kill() {
    ::kill(process_, SIGKILL);
    support::WaitFor(process_);
  }

  const std::filesystem::path folder_ = FreshFolder();
  pid_t process_ = 0;
};

TEST_F(Storm, PaysEachRequestOnceWhateverBreaks) {
  constexpr int kRounds = 150;
  std::mt19937 random(7);
  const auto chance = [&random](int of) { return std::uniform_int_distribution(1, of)(random) == 1; };
  int bought = 0, exchanged = 0;
  const auto wait = [&](const std::function<bool()>& test) {
    return Await([&] {
      for (const std::string& bus : Heard("Msg_GetActivityShopData")) (void)bus, AnswerCame(Id::Net_command);
      if (BoxShown() && !link->Connected()) Press("Button_ok");
      return test();
    });
  };
  link->Init();
  ASSERT_TRUE(Await([this] {
    if (!link->Connected()) link->Connect();
    return link->EnterGame;
  }));
  for (int round = 1; round <= kRounds; ++round) {
    Send({Id::Net_command, "Recharge||1"}, link, [&](bool granted) { bought += granted; });
    Send({Id::Net_Exchange, "1"}, link, [&](bool granted) { exchanged += granted; });
    for (int frames = 0; !chance(4); ++frames) engine::Engine::Frame(0.0001f);
    if (chance(10)) {
      Kill();
      Serve();
    } else if (chance(2)) {
      link->Disconnect();
    }
    ASSERT_TRUE(wait([&] { return bought == round && exchanged == round; })) << round << bought << exchanged;
  }
  const Client::Fields account = Client(server.port()).LogIn(player.m_userAcount);
  EXPECT_EQ(std::stoi(account[9]), 100 + 50 * kRounds);
  EXPECT_EQ(std::stoi(account[10]), 100 + 7 * kRounds);
}

}  // namespace
