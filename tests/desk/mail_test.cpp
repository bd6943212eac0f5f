/*
 * Takes two mails through the mail pages against scripted replies: the plain one is read, the gift
 * is refused once and then accepted, and the list is emptied. Sent() hands over the requests since
 * its last call, so calling it without a check discards what came before.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/json.h"
#include "player/global_data_manater.h"
#include "player/mail_box.h"
#include "player/mail_data.h"
#include "tests/support/game.h"
#include "ui/page.h"

using support::Game;

using testing::ElementsAre;

namespace {

// A # in title or content is shown as a space: "A#gift" appears as "A gift".
constexpr const char* kMails = R"([
  {"i":"5","r":"1","title":"A#gift","content":"For#you","s":1,"t":100},
  {"i":"6","r":"0","title":"News","content":"A#text@of#seventeen","s":1,"t":100}])";

TEST(Mail, IsReadTakenAndDeleted) {
  Game game({}, Game::Scripted);
  game.EnterMap();
  auto& mails = GlobalDataManater::Instance().Mail->MailList;
  mails.clear();
  for (const engine::Json& mail : engine::Json::parse(kMails)) mails.push_back(std::make_shared<MailData>(mail));
  // Sent one day ago, 86400 s, which the list below shows as 2days left.
  mails[0]->SendTime = Player().GetCurServerTimeStamp() - 86400;
  game.script().On("7081", {"a000|NOT_NOW", "aaaa|$echo"});
  game.script().On("7080", {"aaaa|$echo"});
  game.Sent();
  Page::Open("UIMailContent", {"6"});
  game.Step(1);
  game.Tap("UIMailContent/Panel/closeBtn");
  game.Step(1);
  EXPECT_THAT(game.Sent(), ElementsAre("7080 6"));
  ASSERT_TRUE(Page::Open("UIMail"));
  game.Step(1);
  EXPECT_EQ(Game::Text("UIMail/Panel/Inside/Mails/List/View/Content#1/titleText"), "A gift");
  EXPECT_EQ(Game::Text("UIMail/Panel/Inside/Mails/List/View/Content#1/CountDownTxt"), "2days");
  game.Tap("UIMailGrid");
  game.Step(1);
  EXPECT_EQ(Game::Text("UIMailContent/Panel/Inside/Letter/View/contentTxt"), "A gift\nFor you");
  game.Sent();
  game.Tap("comfirmBtn");
  game.Step(1);
  EXPECT_TRUE(Find("comfirmBtn")) << "it was refused";
  // The same request now brings the gift's record back with s raised from 1 to 3.
  game.script().On("7081", {R"(a080|$echo|{"i":"5","r":"1","title":"A#gift","content":"For#you","s":3,"t":100})"});
  game.Tap("comfirmBtn");
  ASSERT_TRUE(game.Await([] { return !Find("comfirmBtn"); }, 5));
  EXPECT_EQ(mails[1]->State, MailState::Accepted);  // now last
  EXPECT_TRUE(game.Await([] { return static_cast<bool>(Find("EFF_shouyi_zuanshi_lujing(Clone)")); }, 1))
      << "no diamonds fly";
  game.Tap("UIMailContent/Panel/closeBtn");
  game.Step(1);
  EXPECT_FALSE(Find("UIMailContent"));
  game.Tap("MailDeleteBtn");
  EXPECT_THAT(mails, ElementsAre());
  EXPECT_TRUE(Find("noMailTips"));
  // The refused tap and the accepted one each sent 7081, and the deletion sent 7084.
  EXPECT_THAT(game.Sent(), ElementsAre("7081 5", "7081 5", "7084  "));
}

}  // namespace
