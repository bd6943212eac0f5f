/*
 * Runs the link to the game server against a scripted server on the same machine and checks
 * logging in, coming back after a loss, repeating requests and asking the player. A test sets with
 * On what the server answers to an id, drives the link, and waits with Await or AwaitMessage, or
 * moves time with Step. Heard and WaitFor use up what they return while Received does not, so
 * tests call Heard or Forget before they count what is new. Answers name their request by its id
 * in decimal, which $echo fills in.
 */
#include "tests/player/link_test.h"

#include <gmock/gmock.h>

#include <atomic>

#include "engine/outside.h"
#include "player/requests.h"
#include "rules/protocol.h"

using testing::_;
using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

TEST_F(LinkTest, LogsInWithTheStoredAccount) {
  engine::Settings::Delete("UserAcount_Key");
  link->Init();
  link->Connect();
  ASSERT_TRUE(AwaitMessage("Msg_Login(True)"));
  EXPECT_THAT(server.Received("7000"), ElementsAre(Fields{"7000", " "}));
  EXPECT_FALSE(Busy());

  link->SendMsg({"7001", "token-5"});
  link->SendMsg({"700c", "purchase-9"});
  link->Login();
  EXPECT_EQ(server.WaitFor("7001"), (Fields{"7001", "token-5"}));
  EXPECT_EQ(server.WaitFor("700c"), (Fields{"700c", "purchase-9"}));
  // The first 7000 that the server kept is the one with the blank account; the next has the
  // account that the login's answer brought.
  server.WaitFor("7000");
  EXPECT_EQ(server.WaitFor("7000"), (Fields{"7000", "account-17"}));
  // Account, token and purchase all went to the server above, yet none may appear in the log.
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
  // Ids go back as decimal numbers, 0x702b as 28715. The overlay stays after this answer because
  // 7022 is still open.
  server.Send("a02b|" + std::to_string(0x702b) + "|300");
  ASSERT_TRUE(AwaitMessage("Msg_ServerReturn(702b)"));
  EXPECT_TRUE(Busy());
  server.Send("a020|" + std::to_string(0x7022));
  ASSERT_TRUE(AwaitMessage("Msg_ServerReturn(7022)"));
  EXPECT_FALSE(Busy());
}

TEST_F(LinkTest, AShortLoginIsRefusedAndTriedAgain) {
  // Four fields are too few for a login: the link drops the connection, announces no login and
  // leaves it to the player to try again.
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
  // Without a scripted answer the link hangs between loss and login, which gives room to change
  // the time scale; the return must keep that scale and not put back an older one.
  server.On("7000", server::ScriptedServer::Lines());
  for (int scale = 2; scale < 5; ++scale) {
    server.Forget();
    server.Close();
    ASSERT_TRUE(Await([this] { return !server.Received("7000").empty(); }));
    engine::Time::SetScale(static_cast<float>(scale));  // somebody changes it meanwhile
    server.Send(LoginLine());
    ASSERT_TRUE(AwaitMessage("Msg_Reconnect()"));
    EXPECT_FALSE(BoxShown());
    EXPECT_EQ(engine::Time::Scale(), scale);
  }
  // A return to the same game takes no diamonds from the login line.
  EXPECT_EQ(player.m_diamondNum, 7);
  link->SendMsg({"7025", "201", "1"});
  EXPECT_TRUE(server.WaitFor("7025"));
}

// A login's answer carries the last turn that the server heard of. The same guid with this game's
// own turn, or with the one before it, means that nobody else has played, and the game goes on;
// another turn or guid loads the scene anew.
TEST_F(LinkTest, TellsALossFromAnotherGame) {
  const auto login = [](const std::string& turn, const char* guid) {
    return Lines{LoginLine({{4, guid}, {11, R"({"turn":")" + turn + "\"}"}})};
  };
  // Unanswered heartbeats leave it open whether the server has heard of this game's turn, so both
  // turns must be accepted.
  server.On("9998", Lines());
  server.On("7000", login("earlier", "guid"));
  link->Init();
  link->Connect();
  ASSERT_TRUE(AwaitMessage("Msg_Login(True)"));
  std::string before = "earlier", own = server.WaitFor("9998").value().at(2);
  struct Case {
    const char* name;
    const char* turn;  // that the server knows of; "own" and "before" as seen from here
    const char* guid;
    const char* message;
    bool begins;
  };
  for (const Case& c : {Case{"nothing arrived", "before", "guid", "Reconnect", true},
                        {"the first heartbeat arrived, its answer didn't", "own", "guid", "Reconnect", false},
                        {"nothing arrived since the last return", "before", "guid", "Reconnect", false},
                        {"somebody else has played", "another", "guid", "changeScene", true},
                        {"and once more before this game was heard", "yet another", "guid", "changeScene", true},
                        {"this game was heard", "own", "guid", "Reconnect", false},
                        {"the server has lost the account", "before", "new", "changeScene", true}}) {
    SCOPED_TRACE(c.name);
    const std::string turn = c.turn == std::string("own") ? own : c.turn == std::string("before") ? before : c.turn;
    server.On("7000", login(turn, c.guid));
    Heard();
    server.Close();
    ASSERT_TRUE(AwaitMessage(c.message));
    const Fields heart = server.WaitFor("9998").value();
    // Count 0 announces a turn that the server does not know yet; if it knows the turn, the count
    // goes on.
    EXPECT_EQ(heart.at(1) == "0", c.begins);
    EXPECT_EQ(player.m_userId, c.guid);
    before = turn;
    own = heart.at(2);
  }
  // 39320 is 0x9998. Once a heartbeat is answered, the server is known to have this game's turn,
  // so the earlier turn no longer passes for a mere loss.
  server.Send("a003|39320");
  ASSERT_TRUE(AwaitMessage("Msg_ServerReturn(9998)"));
  server.On("7000", login(before, "new"));
  server.Close();
  EXPECT_TRUE(AwaitMessage("changeScene")) << "the server has older accounts back";
}

TEST_F(LinkTest, WhatGotNoAnswerGoesOutOnceWhenTheLoginIsAnswered) {
  using Id = SocketMessage;
  EnterGame();
  Send({Id::Net_upgrade, "201", "20100"});
  WaitForRequest();
  server.Forget();
  server.On(Id::Net_login, server::ScriptedServer::Lines());
  server.Close();
  ASSERT_TRUE(Await([this] { return !server.Received(Id::Net_login).empty(); }));
  Send({Id::Net_C_SalesPromotion, "1"});  // a film ends
  for (int payment = 0; payment < 2; ++payment) Send({Id::Net_command, "Recharge||1"});
  // Two equal payments are two payments, but an equal exchange that still waits goes out once; the
  // immediate income asked for while offline is dropped.
  for (int impatient = 0; impatient < 2; ++impatient) Send({Id::Net_Exchange, "1"});
  Send({Id::Net_immediateIncome, "201", "1"});
  server.Send(LoginLine());
  ASSERT_TRUE(AwaitMessage("Msg_Reconnect()"));
  ASSERT_TRUE(server.WaitFor(Id::Net_Exchange));
  // One heartbeat for the return and two around each of five requests make 11. The one before a
  // request keeps the number from when it was asked, 1 or 3 to 6; the one after it takes a new
  // one, 8 to 12.
  ASSERT_TRUE(Await([this] { return server.Received(Id::Net_heart).size() == 11; }));
  EXPECT_THAT(server.Received(), ElementsAre(Fields{"7000", "account-17"},  //
                                             ElementsAre("9998", "7", _),   //
                                             Fields{"9998", "1"}, Fields{"7022", "201", "20100"}, Fields{"9998", "8"},
                                             Fields{"9998", "3"}, Fields{"7101", "1"}, Fields{"9998", "9"},  //
                                             Fields{"9998", "4"}, Fields{"0000", "Recharge||1"}, Fields{"9998", "10"},
                                             Fields{"9998", "5"}, Fields{"0000", "Recharge||1"}, Fields{"9998", "11"},
                                             Fields{"9998", "6"}, Fields{"7040", "1"}, Fields{"9998", "12"}));
}

TEST_F(LinkTest, WhatWasAnsweredIsSomethingNewTheNextTime) {
  using Id = SocketMessage;
  EnterGame();
  int bought = 0;
  server.On(Id::Net_Exchange, {"a010|$echo|0|zuan|90", "a010|$echo|0|gold|7"});
  for (int time = 1; time <= 2; ++time) {
    // The callback waits for the whole answer: the gold comes in its second line and must be 7 by
    // then.
    Send({Id::Net_Exchange, "1"}, link, [&](bool granted) { bought += granted && player.m_goldNum == 7; });
    ASSERT_TRUE(Await([&] { return bought == time; }));
  }
  // The second exchange equals the first but gets the numbers 3 and 4, so it is a new request and
  // no repeat.
  EXPECT_THAT(server.Received(Id::Net_heart),
              ElementsAre(Fields{"9998", "1"}, Fields{"9998", "2"}, Fields{"9998", "3"}, Fields{"9998", "4"}));

  server.On(Id::Net_heart, Lines());
  // A refusal ends the request by itself, without an answered heartbeat.
  server.On(Id::Net_Exchange, {"aaaa|$echo"});
  bool refused = false;
  Send({Id::Net_Exchange, "1"}, link, [&](bool granted) { refused = !granted; });
  EXPECT_TRUE(Await([&] { return refused; })) << "nothing can follow";
}

TEST_F(LinkTest, AServerMayAnswerHeartbeatsBeforeTheRequestOrNotAtAll) {
  using Id = SocketMessage;
  EnterGame();
  std::string ends;
  const auto exchange = [&] {
    Send({Id::Net_Exchange, "1"}, link, [&](bool granted) { ends += granted ? "+" : "-"; });
  };
  for (const char* answer : {"a010|28736|0|zuan|90", "aaaa|28736"}) {
    exchange();
    size_t hearts = 0;
    // Both heartbeats of the exchange are answered before the request itself; that alone must not
    // settle it.
    ASSERT_TRUE(Await([&] { return (hearts += Heard("Msg_ServerReturn(9998)").size()) == 2; }));
    server.Send(answer);
    ASSERT_TRUE(AwaitMessage("Msg_ServerReturn(7040)"));
  }
  EXPECT_EQ(ends, "+-");

  server.On(Id::Net_heart, Lines());
  server.On(Id::Net_Exchange, {"a010|$echo|0|zuan|80"});
  exchange();
  ASSERT_TRUE(AwaitMessage("Msg_ServerReturn(7040)"));
  server.On(Id::Net_heart, {"a003"});
  // The third exchange has its answer but neither of its heartbeats'; a later heartbeat that is
  // answered settles it.
  link->SendMsg({Id::Net_heart, "5"});
  ASSERT_TRUE(AwaitMessage("Msg_ServerReturn"));
  EXPECT_EQ(ends, "+-+");
}

TEST_F(LinkTest, AnAnswerGoesOnWhereTheLineBroke) {
  using Id = SocketMessage;
  const Lines answer = {"a010|$echo|0|gold|70", "a03a|$echo|[]", "a038|$echo|5|6", "a038|$echo|7|8"};
  const std::string bytes =
      "a010\r28726\r0\rgold\r70\r\r\na03a\r28726\r[]\r\r\na038\r0\r1\r1\r\r\n"  // the last is no part of it
      "a038\r28726\r5\r6\r\r\na038\r28726\r7\r8\r\r\n";
  EnterGame();
  // Breaks the connection after every possible byte. At cut 39 the first two lines, of 23 and 16
  // bytes, have arrived whole, so the repeated answer may add only its two a038 lines.
  for (size_t cut = 0; cut <= bytes.size(); ++cut) {
    SCOPED_TRACE(bytes.substr(0, cut));
    server.Forget();
    server.On(Id::Net_heart, Lines());
    server.On(Id::Net_buyCardBox, Lines());
    int granted = 0;
    Send({Id::Net_buyCardBox, "0", "2"}, link, [&](bool yes) { granted += yes; });
    WaitForRequest();
    server.SendRaw("a003\r\r\n" + bytes.substr(0, cut));
    server.On(Id::Net_heart, {"a003"});
    server.On(Id::Net_buyCardBox, answer);
    Heard();
    server.Close();
    ASSERT_TRUE(Await([&] { return granted > 0; }));
    Lines shown = Heard("Card");
    // Whether the line with id 0 arrived depends on the cut, so it is taken out before comparing.
    std::erase(shown, "Msg_updateSingleCardData(0000,1,1)");
    EXPECT_THAT(shown, ElementsAre("Msg_UpdateCard(7036,[])", "Msg_updateSingleCardData(7036,5,6)",
                                   "Msg_updateSingleCardData(7036,7,8)"));
    EXPECT_EQ(granted, 1);
  }
}

TEST_F(LinkTest, WhatAForgetfulServerDoesOnceMoreIsShownOnceMore) {
  using Id = SocketMessage;
  EnterGame();
  server.On(Id::Net_heart, Lines());
  server.On(Id::Net_buyCardBox, {"a010|$echo|0|gold|70", "a03a|$echo|[1]"});
  int granted = 0;
  Send({Id::Net_buyCardBox, "0", "2"}, link, [&](bool yes) { granted += yes; });
  ASSERT_TRUE(AwaitMessage("Msg_UpdateCard(7036,[1])"));
  WaitForRequest();
  server.On(Id::Net_heart, {"a003"});
  // The repeated answer differs from the lines already shown, so it is shown from its start, while
  // the callback still runs only once.
  server.On(Id::Net_buyCardBox, {"a010|$echo|0|gold|50", "a03a|$echo|[2]"});
  server.Close();
  EXPECT_TRUE(AwaitMessage("Msg_UpdateCard(7036,[2])"));
  EXPECT_TRUE(Await([&] { return granted == 1; }));
  EXPECT_EQ(player.m_goldNum, 50);
}

TEST_F(LinkTest, AsksThePlayerWhenTheServerStaysAway) {
  EnterGame();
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
  // Cancelling stops the engine and still puts the time scale back to 1.
  Press("Button_cancle");
  EXPECT_FALSE(BoxShown() || engine::Engine::Running());
  EXPECT_EQ(engine::Time::Scale(), 1);
}

TEST_F(LinkTest, WhoPressesAgainAndAgainGetsInAllTheSame) {
  EnterGame();
  server.Leave();
  ASSERT_TRUE(Await(BoxShown));
  server.Return();
  // The slow login leaves time for more presses, which must not start a second attempt.
  server.On("7000", [](const Fields&) {
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    return server::ScriptedServer::Lines{LoginLine()};
  });
  EXPECT_TRUE(Await([this] {
    if (BoxShown()) Press("Button_ok");
    return !Heard("Msg_Reconnect()").empty();
  }));
  EXPECT_EQ(server.Received("7000").size(), 1u);
}

TEST_F(LinkTest, AsksBeforeItTakesThePlaceOfAnotherGame) {
  EnterGame();
  // After this line a loss is not mended silently, since that would push the other game out; once
  // the player has agreed, the next loss is an ordinary one again.
  server.Send("a000|PLAYED_ELSEWHERE");
  server.Close();
  ASSERT_TRUE(Await(BoxShown));
  EXPECT_THAT(server.Received("7000"), ElementsAre());
  Press("Button_ok");
  ASSERT_TRUE(AwaitMessage("Msg_Reconnect()"));
  server.Close();
  EXPECT_TRUE(AwaitMessage("Msg_Reconnect()"));
  EXPECT_FALSE(BoxShown());
}

TEST_F(LinkTest, HeartbeatsNoticeASilentServer) {
  EnterGame();
  // Heartbeats go out 30 seconds apart, and one that stays unanswered for 10 counts as a loss.
  Step(31);
  ASSERT_EQ(server.WaitFor("9998"), (Fields{"9998", "1"}));
  ASSERT_TRUE(AwaitMessage("Msg_ServerReturn(9998)"));
  server.Pause();
  Step(30);
  ASSERT_EQ(server.WaitFor("9998"), (Fields{"9998", "2"}));
  engine::Engine::Pause(true);  // an answer that was missed during a pause is no loss
  engine::Engine::Pause(false);
  Step(30);
  ASSERT_EQ(server.WaitFor("9998"), (Fields{"9998", "3"}));
  EXPECT_TRUE(link->Connected());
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
  // The sink may be called from another thread, so the flag is atomic; the sink also refers to
  // this local, so it is taken off before the test goes on.
  std::atomic noticed{false};
  engine::SetLogSink([&](engine::LogLevel, std::string_view line) {
    if (line.ends_with("Disconnect")) noticed = true;
  });
  server.Close();
  ASSERT_TRUE(Await([&] { return noticed.load(); }));
  engine::SetLogSink(nullptr);
  ChangeScene("Level3");
  engine::NewObject("Canvas");
  Heard();
  // The loss during the change started nothing; the first request on the new map finds it.
  link->SendMsg({"7025", "201", "1"});
  EXPECT_TRUE(AwaitMessage("Msg_Reconnect()"));
}

TEST_F(LinkTest, TheQuestionGoesWithItsMapAndTheGameGoesOn) {
  EnterGame();
  server.Leave();
  ASSERT_TRUE(Await(BoxShown));
  link->Connect();
  EXPECT_FALSE(Busy());  // nothing covers it
  ChangeScene("ChangeScene");
  // The time scale returns to 1 although nobody answered the question, or the next map would stand
  // still.
  engine::Engine::Frame(0.01f);
  EXPECT_EQ(engine::Time::Scale(), 1);
  ChangeScene("Level3");
  engine::NewObject("Canvas");
  link->Disconnect();  // as the new map does when it finds no connection
  ASSERT_TRUE(Await(BoxShown));
  EXPECT_EQ(engine::Time::Scale(), 0);
  server.Return();
  Press("Button_ok");
  ASSERT_TRUE(AwaitMessage("Msg_Reconnect()"));
  EXPECT_EQ(engine::Time::Scale(), 1);
}

TEST_F(LinkTest, AServerThatLetsNobodyInLeavesTheChoiceToThePlayer) {
  server.On("7000", server::ScriptedServer::Lines());
  ChangeScene("Loading");
  engine::NewObject("Canvas");
  link->Init();
  link->Connect();
  ASSERT_TRUE(Await([this] { return !server.Received("7000").empty(); }));
  Step(11);
  EXPECT_FALSE(BoxShown());
  SocketManager::LoginPatience = {};
  Step(11);
  EXPECT_TRUE(BoxShown());
}

TEST_F(LinkTest, NorIsAnybodyLeftWaitingWhoComesBack) {
  SocketManager::LoginPatience = {};
  EnterGame();
  server.On("7000", server::ScriptedServer::Lines());
  server.Close();
  ASSERT_TRUE(Await([this] { return !server.Received("7000").empty(); }));
  EXPECT_FALSE(BoxShown());
  Step(41);  // it may have sent a heartbeat just before
  EXPECT_TRUE(BoxShown());
}

TEST_F(LinkTest, EachServerHasItsOwnAccount) {
  server::ScriptedServer other;
  other.On("7000", {LoginLine({{5, "account-elsewhere"}})});
  EnterGame();
  const auto visit = [&](server::ScriptedServer& where) {
    where.Forget();
    SocketManager::UseServer("127.0.0.1:" + std::to_string(where.port()));
    link->Connect();
    Await([&] { return !where.Received("7000").empty(); });
    // Going on before the login is answered could leave the new account unstored, and the later
    // visits depend on it.
    AwaitMessage("Msg_Login");
    return where.Received("7000").at(0).at(1);
  };
  EXPECT_EQ(visit(other), " ");
  EXPECT_EQ(visit(server), "account-17");
  EXPECT_EQ(visit(other), "account-elsewhere");
}

TEST_F(LinkTest, FastRunsWaitForAnswersButNotForEver) {
  using engine::Outside;
  EnterGame();
  EXPECT_TRUE(Outside::WaitUntilNothingDue(5000));
  server.On("7025", {"a025|$echo|1|1|201|20", "a020|$echo|2|1|1|1|1|1|1"});
  server.Pause();
  link->SendMsg({"7025", "201", "1"});
  EXPECT_TRUE(Outside::Due());
  server.Resume();
  EXPECT_TRUE(Outside::WaitUntilNothingDue(5000));
  Heard();
  // Waiting only sees to it that the answer has come; its messages are heard after the next step.
  Step(0.05f);
  EXPECT_EQ(Heard("ServerReturn").size(), 2u);

  server.On("7025", [](const Fields&) {  // each of two equal requests has an answer of its own
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    return server::ScriptedServer::Lines{"a025|$echo|1|1|201|20", "a020|$echo|2|1|1|1|1|1|1"};
  });
  for (const char* region : {"201", "202"}) link->SendMsg({"7025", region, "1"});
  EXPECT_TRUE(Outside::WaitUntilNothingDue(5000));
  Heard();
  Step(0.05f);
  // One answer has two lines; a third shows that the wait went on to the second answer, whose last
  // line may still be under way.
  EXPECT_GE(Heard("ServerReturn").size(), 3u);

  link->SendMsg({"7021", "201"});
  EXPECT_TRUE(Outside::Due());
  ASSERT_TRUE(Await([] { return !Outside::Due(); }));
  // 7021 got no answer the first time, so it is not waited for again until another request has
  // been answered.
  link->SendMsg({"7021", "201"});
  EXPECT_FALSE(Outside::Due());
  link->SendMsg({"7025", "201", "1"});
  ASSERT_TRUE(AwaitMessage("Msg_ServerReturn(7025)"));
  link->SendMsg({"7021", "201"});
  EXPECT_TRUE(Outside::Due());
  server.Close();
  ASSERT_TRUE(AwaitMessage("Msg_Reconnect()"));
  EXPECT_TRUE(Outside::WaitUntilNothingDue(5000));
}

// Switched off, the link reports a login at once and swallows requests, so the game can run alone.
TEST_F(LinkTest, RunsWithoutAServerWhenSwitchedOff) {
  link->Enable = false;
  link->Init();
  link->Login();
  link->SendMsg({"7025", "201", "1"});
  link->Disconnect();
  EXPECT_THAT(Heard(), ElementsAre("Msg_Connection(1)", "Msg_Login(True)"));
  EXPECT_FALSE(BoxShown());
}

TEST_F(LinkTest, TakesOnlyAddresses) {
  // An address needs a host, a colon and a numeric port; 0 and 70000 lie outside the range of
  // ports.
  for (const char* wrong : {"", "localhost", ":6001", "localhost:", "localhost:0", "localhost:x", "localhost:70000"})
    EXPECT_THROW(SocketManager::UseServer(wrong), std::invalid_argument) << wrong;
}
