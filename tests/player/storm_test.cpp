/*
 * Plays a client against a real server process while the link is cut and the server killed at
 * random, to show that each purchase is paid exactly once. Serve starts the process on a port and
 * an account file that outlive it, and Kill ends it. Each round sends two requests, breaks
 * something or nothing, and goes on only when both are granted; a fresh client reads the account
 * at the end.
 */
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>

#include <asio.hpp>
#include <filesystem>
#include <fstream>
#include <random>
#include <stdexcept>
#include <string>
#include <vector>

#include "player/requests.h"
#include "rules/protocol.h"
#include "tests/player/link_test.h"
#include "tests/server/client.h"
#include "tests/server/toy_tables.h"
#include "tests/support/fresh_folder.h"

namespace {

using Id = SocketMessage;

// A real server in a process of its own, which can be killed at any moment.
class Storm : public LinkTest {
 protected:
  Storm() {
    std::ofstream(folder_ / "RechargeGoogle.tsv") << "id\tproductId\ttype\tnum\n1\tdiamonds\t0\t60\n";
    std::ofstream(folder_ / "Shop.tsv") << "id\tnum\tprice_Chinese\n1\t7\t10\n";
    // Port 0 lets the system choose. The option has to be set before the bind, as it allows a
    // second socket on the same port.
    kept_.set_option(asio::socket_base::reuse_address(true));
    kept_.bind({asio::ip::address_v4::loopback(), 0});
    port_ = kept_.local_endpoint().port();
    Serve();
    SocketManager::UseServer("127.0.0.1:" + std::to_string(port_));
    engine::Settings::SetText("UserAcount_Key", " ");
  }
  ~Storm() override { Kill(); }

  void Serve() {
    const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "resort-server";
    std::vector<std::string> words = {program,
                                      "--till",
                                      "--log=warn",
                                      fmt::format("--port={}", port_),
                                      fmt::format("--accounts={}/accounts.db", folder_.string()),
                                      fmt::format("--tables={}", server::ToyTables().string()),
                                      fmt::format("--tables={}", folder_.string())};
    std::vector<char*> line;
    // The pointers lead into words, which must stay unchanged until the process is spawned.
    for (std::string& word : words) line.push_back(word.data());
    line.push_back(nullptr);
    if (::posix_spawn(&process_, program.c_str(), nullptr, nullptr, line.data(), environ) != 0)
      throw std::runtime_error("no " + program);
  }
  // SIGKILL leaves the server no time to tidy up. Waiting for its end frees the port and the
  // account file before the next Serve.
  void Kill() {
    ::kill(process_, SIGKILL);
    ::waitpid(process_, nullptr, 0);
  }

  const std::filesystem::path folder_ = FreshFolder();
  asio::io_context io_;
  // Bound, but not listening: nobody else gets the server's port while it is down.
  asio::ip::tcp::acceptor kept_{io_, asio::ip::tcp::v4()};
  int port_ = 0;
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
    // A spawned server may not listen yet, so connecting is tried again on each frame.
    if (!link->Connected()) link->Reconnect();
    return link->EnterGame;
  }));
  for (int round = 1; round <= kRounds; ++round) {
    Send({Id::Net_command, "Recharge||1"}, link, [&](bool granted) { bought += granted; });
    Send({Id::Net_Exchange, "1"}, link, [&](bool granted) { exchanged += granted; });
    while (!chance(4)) engine::Engine::Frame(0.0001f);
    // One round in ten kills the server, and about half of the others cut the link.
    if (chance(10)) {
      Kill();
      Serve();
    } else if (chance(2)) {
      link->Disconnect();
    }
    // A second grant would overshoot the round, the test would never hold, and Await would give
    // up.
    ASSERT_TRUE(wait([&] { return bought == round && exchanged == round; }))
        << round << " " << bought << " " << exchanged;
  }
  const Client::Fields account = Client(port_).LogIn(player.m_userAcount);
  // Each round brings 60 diamonds and costs 10 in the shop, which gives 7 of the next field.
  EXPECT_EQ(std::stoi(account[9]), 100 + 50 * kRounds);
  EXPECT_EQ(std::stoi(account[10]), 100 + 7 * kRounds);
}

}  // namespace
