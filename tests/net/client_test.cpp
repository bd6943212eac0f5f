/*
 * Drives a Client over loopback sockets and checks the texts it hands to MessageHandler. The
 * handler stores them under a lock; Take waits for a number of them and empties the store, so an
 * exact match also shows that nothing extra came. A connection opens with "0\r1", or "0\r0" when
 * nobody listens, and its loss gives a text starting with "error\r". Connect takes the opening
 * text away, so that a test's next Take begins with its own lines.
 */
#include "net/client.h"

#include <gmock/gmock.h>

#include <asio.hpp>
#include <chrono>
#include <condition_variable>
#include <mutex>

#include "tests/support/scripted_server.h"

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::StartsWith;
using TestStub::Common::Client;

namespace {

class ClientTest : public testing::Test {
 protected:
  ClientTest() {
    client.MessageHandler = [this](const std::string& text, int) {
      std::lock_guard hold(lock_);
      texts_.push_back(text);
      came_.notify_all();
    };
  }
  // The lock, the condition variable and the texts are declared after client and so destroyed
  // before it. The handler uses them, so the client has to be closed here.
  ~ClientTest() override { client.Close(); }

  void Connect() {
    client.BeginConnect("127.0.0.1", server.port());
    ASSERT_THAT(Take(1), ElementsAre("0\r1"));
    ASSERT_TRUE(server.WaitForClient());
  }
  // The next texts; fewer when they don't come.
  std::vector<std::string> Take(size_t count) {
    std::unique_lock hold(lock_);
    came_.wait_for(hold, 10s, [&] { return texts_.size() >= count; });
    return std::exchange(texts_, {});
  }

  server::ScriptedServer server;
  Client client;

 private:
  std::mutex lock_;
  std::condition_variable came_;
  std::vector<std::string> texts_;
};

}  // namespace

TEST_F(ClientTest, LinesArriveWholeWhereverTheyAreCut) {
  Connect();
  // A line ends with \r\r\n and a single \r parts its fields. These 20 bytes allow 19 cuts: 5 and
  // 6 fall inside the first line end, 15 and 16 inside the three bytes of 钱.
  const std::string bytes = "a003\r\r\na025\r1\r钱\r\r\n";
  for (size_t cut = 1; cut < bytes.size(); ++cut) {
    server.SendRaw(bytes.substr(0, cut));
    // Without the pause both pieces could arrive in one read, and the cut would test nothing.
    std::this_thread::sleep_for(1ms);
    server.SendRaw(bytes.substr(cut));
    EXPECT_THAT(Take(2), ElementsAre("a003", "a025\r1\r钱")) << cut;
  }
}

TEST_F(ClientTest, ManyLinesInOnePacketAndOneLineInMany) {
  Connect();
  std::string packet;
  for (int i = 0; i < 20; ++i) packet += "a003\r" + std::to_string(i) + "\r\r\n";
  server.SendRaw(packet);
  const auto lines = Take(20);
  ASSERT_EQ(lines.size(), 20u);
  for (int i = 0; i < 20; ++i) EXPECT_EQ(lines[i], "a003\r" + std::to_string(i));

  const std::string large = "a021\r" + std::string(200000, 'x');
  server.SendRaw(large + "\r\r\na003\r\r\n");
  EXPECT_THAT(Take(2), ElementsAre(large, "a003"));
}

TEST_F(ClientTest, OddBytesHarmNoOtherLine) {
  struct Case {
    const char* name;
    std::string bytes, line;
  };
  Connect();
  // One character before \r\n is dropped, so abc\r\n gives ab. \r\r\n gives an empty text, a bare
  // \r\n none at all. The a010 behind them shows that reading goes on.
  for (const Case& c : {Case{"no separator before the end", "abc\r\n", "ab"}, Case{"nothing in it", "\r\r\n", ""},
                        Case{"a bare line end", "\r\na003\r\r\n", "a003"},
                        Case{"broken characters", "a\xff\xe9\x92\xed\xa0\x80z\r\r\n", "a\ufffd\ufffd\ufffd\ufffdz"}}) {
    server.SendRaw(c.bytes + "a010\r\r\n");
    EXPECT_THAT(Take(2), ElementsAre(c.line, "a010")) << c.name;
  }
}

TEST_F(ClientTest, EveryEndIsToldOnce) {
  client.Send({"7000", "nobody listens"});
  client.BeginConnect("127.0.0.1", server.port());
  EXPECT_THAT(Take(1), ElementsAre("0\r1"));
  EXPECT_TRUE(client.Connected());
  // Half a line is never handed on; the loss alone is told.
  server.SendRaw("a0");
  server.Leave();
  EXPECT_THAT(Take(1), ElementsAre(StartsWith("error\r")));
  EXPECT_FALSE(client.Connected());
  client.BeginConnect("127.0.0.1", server.port());
  EXPECT_THAT(Take(1), ElementsAre("0\r0"));
  EXPECT_FALSE(client.Connected());

  server.Return();
  Connect();  // what was left of the old connection is gone
  server.SendRaw("a003\r\r\n");
  EXPECT_THAT(Take(1), ElementsAre("a003"));
  client.Send({"7000", " "});
  EXPECT_EQ(server.WaitFor("7000"), (server::ScriptedServer::Fields{"7000", " "}));
  client.Close();
  client.Close();
  // Take(0) doesn't wait, so a stray text gets its time here.
  std::this_thread::sleep_for(20ms);
  EXPECT_THAT(Take(0), ElementsAre());
}

TEST_F(ClientTest, ALineWithoutAnEndEndsTheConnection) {
  Connect();
  const std::string piece(1 << 20, 'x');
  for (int i = 0; i < 17; ++i) server.SendRaw(piece);
  EXPECT_THAT(Take(1), ElementsAre(StartsWith("error\r")));
  EXPECT_FALSE(client.Connected());
}

TEST_F(ClientTest, AServerThatReadsNothingHoldsNobodyUp) {
  asio::io_context io;
  // Nobody calls accept, yet the system completes the connection from the listening queue.
  const asio::ip::tcp::acceptor silent(io, {asio::ip::address_v4::loopback(), 0});
  client.BeginConnect("127.0.0.1", silent.local_endpoint().port());
  EXPECT_THAT(Take(1), ElementsAre("0\r1"));
  const std::string field(1000, 'x');
  for (int i = 0; i < 20'000 && client.Connected(); ++i) client.Send({"7022", field});
  EXPECT_FALSE(client.Connected());
  EXPECT_THAT(Take(1), ElementsAre(StartsWith("error\r")));
}

// Where no name server answers, the look-up itself takes many seconds.
TEST(Client, EndsAtOnceWhileItLooksUpAName) {
  const auto start = std::chrono::steady_clock::now();
  {
    Client client;
    client.BeginConnect("nobody.example.invalid", 6001);
    // The look-up is under way when the block ends, and the client's destructor falls within the
    // measured time.
    std::this_thread::sleep_for(50ms);
  }
  EXPECT_LT(std::chrono::steady_clock::now() - start, 2s);
}
