/*
 * Buys in the shop and checks that goods appear only with the server's answer, and that each
 * request goes out as often as it should. The fixtures differ in whether films are on: without
 * them the shop has packs for money, with them boxes are paid for by a film. Both open the page
 * and empty the list of requests, so Sent shows only what the test did. Two kinds of tests make
 * their own Game because they need the real server or another map.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/assets/settings.h"
#include "engine/names.h"
#include "frame/sound/audio_mannager.h"
#include "player/card_collection.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/requests.h"
#include "tests/support/game.h"
#include "ui/page.h"
#include "ui/page_frame.h"
#include "ui/platform/ad_manager.h"

using support::Game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr const char* kRefused = "aaaa|$echo";

// Without films, and so with packs for real money.
class Till : public testing::Test {
 protected:
  Till() : game({.ads = false}, Game::Scripted) {
    game.EnterMap();
    EXPECT_TRUE(Page::Open("Shop"));
    game.Step(1);
    game.Sent();
  }
  // Gets as far as the tap on the last button; the answer is left to the script of the test.
  void Pay() {
    game.Tap("Aditem/buyButton");
    game.Step(1);
    game.Tap("payButton");
  }
  Game game;
};

TEST_F(Till, SellsNothingUntilTheServerSaysSo) {
  game.Tap("Aditem/buyButton");
  game.Step(1);
  game.Tap("Till/Panel/closeBtn");
  game.Step(1);
  // Opening the till and closing it again must not reach the server.
  EXPECT_THAT(game.Sent(), IsEmpty());

  game.script().On("0000", {"a000|NO_PURCHASES_HERE", kRefused});
  Pay();
  ASSERT_TRUE(game.Await([] { return !Awaiting("0000"); }));
  game.Step(1);
  EXPECT_THAT(game.Sent(), ElementsAre("0000 Recharge||7"));
  EXPECT_FALSE(Find("BuyedImage")) << "it was refused";

  // An empty list of lines leaves the request without an answer.
  game.script().On("0000", server::ScriptedServer::Lines());
  Pay();
  game.script().Close();  // the answer is lost
  // Set after the connection was closed, so it can only answer a request that is sent again.
  game.script().On("0000", {R"(a014|$echo|0|{"T":"44","h":["7"]})", "a010|$echo|0|zuan|300"});
  ASSERT_TRUE(game.Await([] { return Player().m_diamondNum == 300; }));
  game.Step(1);
  EXPECT_TRUE(Find("BuyedImage"));
  // The list was emptied after the refusal, so the two are this payment and its repetition.
  EXPECT_EQ(std::ranges::count(game.Sent(), "0000 Recharge||7"), 2) << "once more after the loss, and no more";
}

TEST(VipPack, DoublesTheIncomeOfTheLimitedMap) {
  Game game({.map = "101", .ads = false});
  game.EnterMap();
  game.Step(2);
  const float before = Player().GetCurMapData()->TotalIncome;
  // Without this the last check would also pass for an income of 0, as twice 0 is 0.
  ASSERT_GT(before, 0);
  game.Tap("VipButton");
  game.Step(1);
  game.Tap("buyButton");
  game.Step(1);
  game.Tap("payButton");
  // Find gives null while the widget isn't there, so that is asked first.
  ASSERT_TRUE(game.Await([] { return Find("notBuyRt") && Find("notBuyRt")->ActiveInScene(); }));
  EXPECT_FLOAT_EQ(Player().GetCurMapData()->TotalIncome, 2 * before);
}

TEST_F(Till, MayBePaidAgainWhenNoAnswerCame) {
  game.script().On("0000", server::ScriptedServer::Lines());
  Pay();
  // Long enough for the game to stop waiting, so that it lets the player pay again.
  game.Step(25);
  const std::vector<std::string> bought = {R"(a014|$echo|0|{"T":"44","h":["7"]})", "a010|$echo|0|zuan|300"};
  game.script().On("0000", bought);
  Pay();
  ASSERT_TRUE(game.Await([] { return Player().m_diamondNum == 300; }));
  game.script().Send(R"(a014|0|0|{"T":"44","h":["7"]})");  // the first one's, late
  game.script().Send("a010|0|0|zuan|300");
  game.Step(2);
  // One for each Pay: the game must not have repeated the first by itself in the 25 seconds.
  EXPECT_EQ(std::ranges::count(game.Sent(), "0000 Recharge||7"), 2);
  EXPECT_TRUE(Find("BuyedImage"));
}

// With films.
class Shop : public testing::Test {
 protected:
  Shop() : game({}, Game::Scripted) {
    game.EnterMap();
    EXPECT_TRUE(Page::Open("Shop"));
    game.Step(1);
    game.Sent();
  }
  Game game;
};

TEST_F(Shop, TakesDiamondsForGoldOnce) {
  game.script().On("7040", {"a010|$echo|0|zuan|80", "a010|$echo|0|gold|70"});
  game.Tap("GoldPacks#1/buyButton");
  ASSERT_TRUE(game.Await([] { return Player().m_goldNum == 70; }));
  // A single tap is a single request, though the answer comes in two lines.
  EXPECT_THAT(game.Sent(), ElementsAre("7040 1"));
}

TEST_F(Shop, FirstBoxIsFreeAndTheNextCostsAFilm) {
  const std::string box = "CardBoxes#1/buyButton";
  game.script().On("7036", {"a000|NO_MORE_FREE_BOXES_TODAY", kRefused});
  game.Tap(box);
  ASSERT_TRUE(game.Await([] { return !Awaiting("7036"); }));
  game.Step(1);
  EXPECT_THAT(game.Sent(), ElementsAre("7036 1 1"));
  // The box has to count as opened now, so the server's time is taken just before the answer is
  // written.
  const std::string now = std::to_string(Player().GetCurServerTimeStamp());
  game.script().On("7036", {R"(a014|$echo|0|{"T":"42","c":{"1":1},"t":)" + now + "}"});
  game.Tap(box);
  ASSERT_TRUE(game.Await([] { return Player().Cards->CardGiftList != nullptr; }));
  game.Step(1);
  EXPECT_THAT(game.Sent(), ElementsAre("7036 1 1")) << "nothing was opened before: this is still the first";

  // Kept to compare with later: the film silences the music, and closing it has to bring back the
  // same volume.
  const float music = AudioMannager::GetMusicVolume();
  game.Tap(box);
  game.Step(1);
  EXPECT_EQ(AudioMannager::GetMusicVolume(), 0);
  game.Tap("Film/closeBtn");
  game.Step(4);
  EXPECT_EQ(AudioMannager::GetMusicVolume(), music);
  EXPECT_THAT(game.Sent(), IsEmpty()) << "it wasn't watched to its end";
  game.Tap(box);
  // Left alone this time, the film runs to its end within the 4 seconds and the request goes out.
  game.Step(4);
  EXPECT_THAT(game.Sent(), ElementsAre("7036 1 1"));
}

// The player buys the pack that is offered in place of the film for a free box.
TEST(CardBoxes, EachIsSeenAsWhatItIs) {
  Game game({.ads = false});
  game.EnterMap();
  // With these two values set before the page opens, the button of the box leads to the offer of a
  // pack instead of straight to the film.
  engine::Settings::SetInt("FreeCardBox", 1);
  Player().Today->ShowAdTimes = 4;
  Page::Open("BoxParticulars", {1});
  // In turn the button of the box, that of the offered pack and that of the till, each a second
  // after the one before so its page can open.
  for (const char* button : {"buyButton", "Button_buy", "payButton"}) {
    game.Step(1);
    game.Tap(button);
  }
  // The box of the pack is shown first, then the free one. Exactly one of the three looks may be
  // active each time.
  for (const char* box : {"2", "1"}) {
    ASSERT_TRUE(game.Await([] { return Page::IsOpen("OpenBoxParent"); }, 20));
    game.Step(1);
    const Ref<Object> page = PageFrame::Find("OpenBoxParent")->object();  // the first, if there are more
    for (const std::string look : {"1", "2", "3"})
      EXPECT_EQ(page->Find("Box/" + look)->Active(), look == box) << look << " in place of " << box;
    // Must be closed, or the next wait would find the same page still open.
    Page::Close("OpenBoxParent");
    game.Step(0.1f);
  }
}

TEST(CardBoxes, WhoDeclinesThePackSeesTheFilm) {
  Game game({.ads = false});
  game.EnterMap();
  engine::Settings::SetInt("FreeCardBox", 1);
  Player().Today->ShowAdTimes = 4;
  Page::Open("BoxParticulars", {1});
  game.Step(1);
  game.Tap("buyButton");
  game.Step(1);
  // Closing the offer isn't closing the box: the film follows, and then the box opens.
  game.Tap("AdGiftBagWindow/Panel/closeBtn");
  EXPECT_TRUE(game.Await([] { return Page::IsOpen("OpenBoxParent"); }, 20));
}

TEST_F(Shop, SharingIsRewardedWhenTheServerSaysSo) {
  std::string copied;
  // Takes the place of the platform's copying, so the test can see that a text was handed over.
  AdManager::Copy = [&copied](const std::string& text) { copied = text; };
  game.script().On("7009", {"a010|$echo|0|zuan|120"});
  AdManager::Share();
  ASSERT_TRUE(game.Await([] { return Player().m_diamondNum == 120; }));
  EXPECT_FALSE(copied.empty());
  Player().Today->ShareTimes = 1;
  // Drops the first request, so an empty list below speaks of the second sharing alone.
  game.Sent();
  AdManager::Share();
  game.Step(1);
  EXPECT_THAT(game.Sent(), IsEmpty());
}

}  // namespace
