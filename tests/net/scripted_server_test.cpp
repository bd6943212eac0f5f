/*
 * Checks the scripted server that other tests rely on, with a plain client at the other end. One
 * long test walks through scripted answers, cut packets, the record of requests, pausing and
 * leaving. Its steps build on each other: the counts and the record depend on what was sent
 * before.
 */
#include "tests/support/scripted_server.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "tests/server/client.h"

namespace server {
namespace {

using testing::ElementsAre;
using namespace std::chrono_literals;

TEST(ScriptedServer, AnswersRecordsAndInterrupts) {
  ScriptedServer script;
  script.On("700A", {"a011|$echo|0|0|3", "a02a|0|77"});
  script.On("7025", [](const ScriptedServer::Fields& request) {
    return ScriptedServer::Lines{"a025|$echo|1|2|" + request.at(1) + "|20|" + request.at(2)};
  });
  auto client = std::make_unique<Client>(script.port());
  ASSERT_TRUE(script.WaitForClient());
  client->Send({"700A", "3"});
  // $echo turns into the request's number in decimal: hexadecimal 700A is 28682.
  EXPECT_THAT(client->Read(), ElementsAre("a011", "28682", "0", "0", "3"));
  EXPECT_THAT(client->Read(), ElementsAre("a02a", "0", "77"));

  // Wherever an answer is cut, it arrives whole and in order.
  for (std::size_t cut = 1; cut < 8; ++cut) {
    script.CutAfter(cut);
    client->Send({"7025", "202", std::to_string(cut)});
    // A second request behind the first shows that a cut answer doesn't run into the next.
    client->Send({"7025", "202", "50"});
    EXPECT_EQ(client->Read().back(), std::to_string(cut));
    EXPECT_EQ(client->Read().back(), "50");
  }
  script.CutAfter(0);

  // Seven cuts with two requests each. WaitFor ignores upper and lower case and hands out a
  // request once, so asking again times out.
  EXPECT_EQ(script.Received("7025").size(), 14u);
  EXPECT_THAT(*script.WaitFor("700a"), ElementsAre("700A", "3"));
  EXPECT_FALSE(script.WaitFor("700a", 20ms));

  // Without this, WaitFor below would find one of the 14 old requests.
  script.Forget();
  script.Pause();
  client->Send({"7025", "202", "9"});
  EXPECT_TRUE(script.WaitFor("7025"));
  // Sent during the pause, it must still come after the answer to the earlier request.
  script.Send("a003");
  script.Resume();
  EXPECT_EQ(client->Read().back(), "9");
  EXPECT_THAT(client->Read(), ElementsAre("a003"));

  script.Leave();
  EXPECT_TRUE(client->Dropped());
  EXPECT_THROW(Client{script.port()}, std::system_error);
  script.Return();
  client = std::make_unique<Client>(script.port());
  client->Send({"7025", "202", "1"});
  EXPECT_EQ(client->Read().back(), "1");
}

}  // namespace
}  // namespace server
