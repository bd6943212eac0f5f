/*
 * Checks how a server line is turned into bus messages, one row per line with the messages it must
 * cause. The first field chooses the handling and the second is, for most commands, the number of
 * the answered request in decimal, which reaches the bus as four hex digits. Rows share one player
 * that has not logged in, so what they leave behind is looked at after the loop.
 */
#include <gmock/gmock.h>

#include "engine/assets/settings.h"
#include "player/horn_data.h"
#include "rules/protocol.h"
#include "tests/player/player_test.h"

using testing::ElementsAre;
using testing::ElementsAreArray;

// The id of an answered request as the server writes it.
#define ANSWERED(id) std::to_string(0x##id)

TEST_F(PlayerTest, RepliesBecomeMessages) {
  struct Case {
    std::string line;
    Lines heard;
  };
  // The same command can end in different messages: a025 is an immediate income when it answers
  // 7025. Otherwise its fourth field decides: 1 passes the reason on as a third argument, 3 leaves
  // it out, and 4 is silent.
  const Case cases[] = {
      {"a025|" + ANSWERED(7025) + "|1|2|custom_3|150.5|7", {"Msg_immediaIncomeSuccess(custom_3,150.5,7)"}},
      {"a065|" + ANSWERED(7065) + "|1|2|custom_3|150.5", {"Msg_immediaIncomeSuccess(custom_3,150.5,0)"}},
      {"a025|0|1|1|201|20", {"Msg_incomeOrPaySuccess(201,20,1)"}},
      {"a025|0|1|3|201|20", {"Msg_incomeOrPaySuccess(201,20)"}},
      {"a025|0|1|4|201|20", {}},
      {"a025|0|6|1|201|-20", {"Msg_incomeOrPaySuccess(201,-20,6)"}},
      {"a025|0|1|2|201", {}},
      {"a02b|" + ANSWERED(702b) + "|300", {"Msg_sponsorIncomeSuccess(300)"}},
      {"a068|0|300", {"Msg_sponsorIncomeSuccess(300)"}},
      {"a02f|0|1|2|3", {"Msg_sponsorIncomeSuccess(2,1,3)"}},
      {"a160|0|1|2", {"Msg_sponsorIncomeSuccess(2,1)"}},
      {"a026|0|5|6", {"Msg_upgradeGoldIncome(5,6)"}},
      {"a000|TASK_NOT_FINISH", {"Msg_TaskRewardError()"}},
      {"a000|OTHER", {}},
      {"a000|NOT_ENOUGH_CASH", {"Msg_Tips(现金不足)"}},
      {"a020|" + ANSWERED(7029) + "|9|1|1|1|1|1|1", {"Msg_updateMapValue(7029)"}},
      {"a038|0|5|6", {"Msg_updateSingleCardData(0000,5,6)"}},
      {"a039|0|{}", {"Msg_updateCardTatolData({})"}},
      {"a03a|" + ANSWERED(7036) + "|[]", {"Msg_UpdateCard(7036,[])"}},
      {"a052|0|4", {"Msg_AdDoneCallback(0,1)"}},
      {"a036|0|-12.5", {"Msg_incomeOrPaySuccess(-1,-12.5,0)"}},
      {"a084|0|1|2|3", {"Msg_SmallGame(1,2,3)"}},
      {"a088|" + ANSWERED(7098) + "|2", {"Msg_SmallGame_RepairPipesGame_Hint(7098,2)"}},
      {"a08b|0|25", {"Msg_AddGuestsByClick(25)"}},
      {"a08b|0|7", {"Msg_AddGuestsByClick(7)"}},
      {"A100|0|4", {"Msg_RotaryTable(4)"}},
      {"a101|0|1|500", {}},
      {"aaaa|0", {}},
      {"a999|0|x||y", {"Msg_ServerData(a999,0000,x,,y)"}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.line);
    Heard();
    Handle(c.line);
    EXPECT_THAT(Heard(), ElementsAreArray(c.heard));
  }
  // The two a08b rows send the same message but fill different fields: 25 goes to the first, 7 to
  // the second.
  EXPECT_EQ(player.Horn->HornADTime, 25);
  EXPECT_EQ(player.Horn->HornClickCount, 7);
  EXPECT_TRUE(player.IsOpenSmallGame);
  EXPECT_EQ(engine::Settings::Text("myAllBets"), "0");
}

// Even an empty or damaged line gives exactly one ServerReturn. 28706 is 0x7022; a number that
// cannot be read gives "0000". The id stays empty when the line has no second field, and for a000,
// whose second field is an error name.
TEST_F(PlayerTest, EveryLineEndsWithTheAnsweredRequest) {
  for (const auto& [line, id] : std::vector<std::pair<std::string, std::string>>{{"a010|28706|0|gold|1", "7022"},
                                                                                 {"a003|39320", "9998"},
                                                                                 {"a010|x", "0000"},
                                                                                 {"a999", ""},
                                                                                 {"a000|28706", ""},
                                                                                 {"", ""}}) {
    SCOPED_TRACE(line);
    Heard();
    Handle(line);
    EXPECT_EQ(Heard("ServerReturn"), Lines{"Msg_ServerReturn(" + id + ")"});
  }
}

TEST(SocketMessage, KnowsItsIds) {
  // Letter case counts: 700A is known only in capitals, 702c is written small.
  EXPECT_TRUE(SocketMessage::IsAutoSendMsg("700A"));
  EXPECT_FALSE(SocketMessage::IsAutoSendMsg("700a"));
  EXPECT_TRUE(SocketMessage::IsAutoSendMsg("702c") && SocketMessage::IsSaveTempMsg("702c"));
  EXPECT_FALSE(SocketMessage::IsAutoSendMsg("7022") || SocketMessage::IsSaveTempMsg("7022"));
}
