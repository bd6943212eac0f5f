/*
 * Plays the game's side of the connection against a scripted server: login, requests, heartbeats,
 * losses and the box that asks the player. Requests leave through link, the server's record shows
 * what arrived, and the messages the game hears show what came of it. Waiting for a message or a
 * condition has to come before the checks that depend on it, since answers travel over a real
 * connection. Calls that empty the log or the heard messages mark where a later check begins.
 */
#include "tests/net/link_test.h"

#include <gmock/gmock.h>

#include <atomic>

#include "engine/outside.h"
#include "net/socket_message.h"

using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

TEST_F(LinkTest, LogsInWithTheStoredAccount) {
  // With no stored account the login sends a blank in its place. The later login sends account-17,
  // so the first answer's account was kept.
  engine::Settings::Delete("UserAcount_Key");
  link->Init();
  link->Connect();
  ASSERT_TRUE(AwaitMessage("Msg_Login(True)"));
  EXPECT_THAT(server.Received(), ElementsAre(Fields{"7000", " "}));
  EXPECT_FALSE(Busy());

  link->SendMsg({"7001", "token-5"});
  link->SendMsg({"700c", "purchase-9"});
  link->Login();
  EXPECT_EQ(server.WaitFor("7001"), (Fields{"7001", "token-5"}));
  EXPECT_EQ(server.WaitFor("700c"), (Fields{"700c", "purchase-9"}));
  // This takes the first login out of the server's record, so that the next WaitFor finds the
  // second.
  server.WaitFor("7000");
  EXPECT_EQ(server.WaitFor("7000"), (Fields{"7000", "account-17"}));
  // The account, the token and the purchase are sent but must not show up in the log.
  EXPECT_THAT(TakeLog(),
              Each(Not(testing::AnyOf(HasSubstr("account-17"), HasSubstr("token-5"), HasSubstr("purchase-9")))));
}

TEST_F(LinkTest, TheOverlayWaitsForTheLastRequest) {
  EnterGame();
  player.LastUpgradeTime = 9;
  link->SendMsg({"7025", "201", "1"});
  EXPECT_FALSE(Busy());
  EXPECT_EQ(player.LastUpgradeTime, 9);
  link->SendMsg({"702b", "1"});
  link->SendMsg({"7022", "201", "20100"});
  EXPECT_EQ(player.LastUpgradeTime, 0);
  // Answers name their request in decimal, here 28715 for 702b. The request 7022 is still open
  // after it, so the overlay stays.
  server.Send("a02b|" + std::to_string(0x702b) + "|300");
  ASSERT_TRUE(AwaitMessage("Msg_ServerReturn(702b)"));
  EXPECT_TRUE(Busy());
  server.Send("a020|" + std::to_string(0x7022));
  ASSERT_TRUE(AwaitMessage("Msg_ServerReturn(7022)"));
  EXPECT_FALSE(Busy());
}

TEST_F(LinkTest, AShortLoginIsRefusedAndTriedAgain) {
  // This answer has too few fields for a login. The link must drop the connection and show the
  // box, without telling the game of a login.
  server.On("7000", {"a002|500000000|0|1"});
  ChangeScene("Loading");
  engine::NewObject("Canvas");
  link->Init();
  link->Connect();
  ASSERT_TRUE(Await(BoxShown));
  EXPECT_FALSE(link->Connected() || link->EnterGame);
  EXPECT_THAT(Heard("Login"), ElementsAre());
  server.On("7000", {LoginLine()});
  Press("Button_ok");
  ASSERT_TRUE(AwaitMessage("Msg_Login(True)"));
  EXPECT_FALSE(BoxShown());
}

TEST_F(LinkTest, ComesBackWithoutASoundAfterALoss) {
  EnterGame();
  player.m_diamondNum = 7;
  // A scale other than 1 shows that a quiet reconnect leaves the game's speed as it was.
  engine::Time::SetScale(2);
  for (int i = 0; i < 3; ++i) {
    server.Close();
    ASSERT_TRUE(AwaitMessage("Msg_Reconnect()"));
    EXPECT_FALSE(BoxShown());
    EXPECT_EQ(engine::Time::Scale(), 2);
  }
  EXPECT_EQ(player.m_diamondNum, 7);
  link->SendMsg({"7025", "201", "1"});
  EXPECT_TRUE(server.WaitFor("7025"));
}

TEST_F(LinkTest, AsksThePlayerWhenTheServerStaysAway) {
  EnterGame();
  // Unlike Close, after which a new connection succeeds, Leave turns new ones away until Return.
  // That is what brings up the box and stops the time.
  server.Leave();
  ASSERT_TRUE(Await(BoxShown));
  EXPECT_EQ(engine::Time::Scale(), 0);
  EXPECT_THAT(Heard("Tips"), ElementsAre());
  Press("Button_ok");
  ASSERT_TRUE(AwaitMessage("Msg_Tips(连接失败)"));
  EXPECT_TRUE(BoxShown());
  link->SendMsg({"7025", "201", "1"});  // goes nowhere and changes nothing
  server.Return();
  Press("Button_ok");
  ASSERT_TRUE(AwaitMessage("Msg_Reconnect()"));
  EXPECT_FALSE(BoxShown());
  EXPECT_EQ(engine::Time::Scale(), 1);

  server.Leave();
  ASSERT_TRUE(Await(BoxShown));
  Press("Button_cancle");
  // Cancelling ends the engine, and the time scale is set back from 0 to 1 all the same.
  EXPECT_FALSE(BoxShown() || engine::Engine::Running());
  EXPECT_EQ(engine::Time::Scale(), 1);
}

TEST_F(LinkTest, HeartbeatsNoticeASilentServer) {
  EnterGame();
  // A heartbeat goes out after about 30 seconds and carries a running number: 0, 1, 2. An answer
  // has less than 10 more seconds to come, which is why the last step of 10 brings the reconnect.
  Step(31);
  ASSERT_EQ(server.WaitFor("9998"), (Fields{"9998", "0"}));
  ASSERT_TRUE(AwaitMessage("Msg_ServerReturn(9998)"));
  server.Pause();
  Step(30);
  ASSERT_EQ(server.WaitFor("9998"), (Fields{"9998", "1"}));
  engine::Engine::Pause(true);  // an answer that was missed during a pause is no loss
  engine::Engine::Pause(false);
  Step(30);
  ASSERT_EQ(server.WaitFor("9998"), (Fields{"9998", "2"}));
  EXPECT_TRUE(link->Connected());
  // Emptied here, so that the reconnect found below can only stem from the last 10 seconds.
  TakeLog();
  Step(10);
  EXPECT_THAT(TakeLog(), Contains("Socket----:reconnect"));
  server.Resume();
  ASSERT_TRUE(AwaitMessage("Msg_Reconnect()"));
  EXPECT_FALSE(BoxShown());  // the old connection's end is no second loss
}

TEST_F(LinkTest, ALossWhileAMapChangesIsNoticedAfterwards) {
  EnterGame();
  ChangeScene("ChangeScene");
  // Atomic, since the line may be logged on another thread than the one that waits.
  std::atomic noticed{false};
  engine::SetLogSink([&](engine::LogLevel, std::string_view line) {
    if (line.ends_with("Disconnect")) noticed = true;
  });
  server.Close();
  ASSERT_TRUE(Await([&] { return noticed.load(); }));
  // The sink refers to a local variable and must not outlive it.
  engine::SetLogSink(nullptr);
  ChangeScene("Level3");
  engine::NewObject("Canvas");
  Heard();
  link->SendMsg({"7025", "201", "1"});
  EXPECT_TRUE(AwaitMessage("Msg_Reconnect()"));
}

TEST_F(LinkTest, FastRunsWaitForAnswersButNotForEver) {
  using engine::Outside;
  EnterGame();
  EXPECT_FALSE(Outside::Due());
  server.On("7025", {"a025|$echo|1|1|201|20", "a020|$echo|2|1|1|1|1|1|1"});
  // The held answer keeps the request due for as long as the check needs.
  server.Pause();
  link->SendMsg({"7025", "201", "1"});
  EXPECT_TRUE(Outside::Due());
  server.Resume();
  EXPECT_TRUE(Outside::WaitUntilNothingDue(5000));
  Heard();
  Step(0.05f);
  EXPECT_EQ(Heard("ServerReturn").size(), 2u);

  link->SendMsg({"7021", "201"});
  EXPECT_TRUE(Outside::Due());
  ASSERT_TRUE(Await([] { return !Outside::Due(); }));
  // The first 7021 was waited for in vain, so a second one isn't waited for at all. An answer to
  // another request, 7025 below, makes 7021 count again, and a loss of the connection clears
  // whatever is due.
  link->SendMsg({"7021", "201"});
  EXPECT_FALSE(Outside::Due());
  link->SendMsg({"7025", "201", "1"});
  ASSERT_TRUE(AwaitMessage("Msg_ServerReturn(7025)"));
  link->SendMsg({"7021", "201"});
  EXPECT_TRUE(Outside::Due());
  server.Close();
  ASSERT_TRUE(AwaitMessage("Msg_Reconnect()"));
  EXPECT_FALSE(Outside::Due());
}

TEST_F(LinkTest, RunsWithoutAServerWhenSwitchedOff) {
  link->Enable = false;
  link->Init();
  link->Login();
  link->SendMsg({"7025", "201", "1"});
  link->Disconnect();
  // Switched off, the link still reports a connection and a login, so the game can start; the
  // other calls add no message.
  EXPECT_THAT(Heard(), ElementsAre("Msg_Connection(1)", "Msg_Login(True)"));
  EXPECT_FALSE(BoxShown());
}

TEST_F(LinkTest, TakesOnlyAddresses) {
  // A host and a port are both required, and the port must lie from 1 to 65535.
  for (const char* wrong : {"", "localhost", ":6001", "localhost:", "localhost:0", "localhost:x", "localhost:70000"})
    EXPECT_THROW(SocketManager::UseServer(wrong), std::invalid_argument) << wrong;
}
