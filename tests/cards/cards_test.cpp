/*
 * Buys card boxes in a running game, raises the cards and compares what a card's texts promise
 * with what the rules compute and the server charges or pays. Requests go out through Send, whose
 * callback sets a flag, and Await runs the game until the flag or the player's record has changed.
 * A Card is a snapshot of that record, so the tests build a new one after each step. Typed
 * commands supply the gold and cash, which works because the fixture starts its game with cheats.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "cards/card.h"
#include "cards/people/card_director.h"
#include "engine/names.h"
#include "engine/ui.h"
#include "facilities/area.h"
#include "facilities/facility_level.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/row.h"
#include "player/card_collection.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/region_data.h"
#include "player/requests.h"
#include "rules/card_effect.h"
#include "tests/support/game.h"
#include "tests/support/nobody_comes.h"
#include "ui/page.h"
#include "ui/page_frame.h"

namespace {

// What the game asks the cards for, and what a card says about it.
struct Kind {
  // A key for UIText, whose result is compared with the caption on the card.
  const char* caption;
  // Both are passed to GetCardValue together. Only income has two different ones; the other kinds
  // name the same effect twice.
  CardEffect effect, and_effect;
};
constexpr Kind kKinds[] = {{"CardIncome", CardEffect::Income, CardEffect::AreaIncome},
                           {"CardUpgradePrice", CardEffect::UpgradePrice, CardEffect::UpgradePrice},
                           {"CardBuildPrice", CardEffect::BuildPrice, CardEffect::BuildPrice},
                           {"CardBuildTime", CardEffect::BuildTime, CardEffect::BuildTime},
                           {"CardTimeAway", CardEffect::TimeAway, CardEffect::TimeAway}};

// A player whose server takes typed commands.
class Cards : public testing::Test {
 protected:
  Cards() {
    game.EnterMap();
    support::NobodyComes();
  }

  // Twelve pieces each.
  void GetBoxes(int boxes) {
    constexpr int kPrice = 300;  // gold
    // All the gold comes first, so that no purchase fails for lack of it: 150 boxes need 150 * 300
    // = 45000.
    Send({"0000", "AddGold||" + std::to_string(boxes * kPrice)});
    for (; boxes > 0; --boxes) {
      // A flag for each box: the next one is not asked for until the server has granted this one.
      bool done = false;
      Send({"7036", "0", "2"}, Canvas(), [&](bool granted) { done = granted; });
      ASSERT_TRUE(game.Await([&] { return done; }));
    }
    for (const Ref<PageFrame>& shown : engine::FindAll<PageFrame>()) Destroy(shown->object());  // the cards turn over
  }
  // A step is either a new star, request 7038, or a new level, request 7037. The card passed in is
  // not changed by it.
  void TakeStep(const Card& card) {
    bool granted = false;
    Send({card.next == Card::Step::Star ? "7038" : "7037", card.id}, Canvas(), [&](bool yes) { granted = yes; });
    ASSERT_TRUE(game.Await([&] { return granted; })) << card.id << " at level " << card.level;
  }
  static Ref<Component> Canvas() { return engine::Find("Canvas")->Get<engine::Canvas>(); }

  // What this gift alone makes of 100 in an area; "": in the whole resort.
  static int Of100(const Card& card, const Gift& gift, const std::string& area, const Kind& kind) {
    // A reference to the player's own effects, which are cut down in place to the one gift. Keys
    // are the card's id followed by the star, so star 2 of card 1 is "12".
    auto& owned = Player().Cards->CardValueDatas;
    const auto all = owned;
    std::erase_if(owned, [&](const auto& effect) { return effect.first != card.id + std::to_string(gift.star); });
    const float value = Player().Cards->GetCardValue(area, 100, {kind.effect, kind.and_effect});
    // Puts the other effects back, or the next gift would be measured against an empty list.
    owned = all;
    // Rounds away the float's error, so that 104.99999 counts as 105. With 100 as the base, the
    // difference from 100 is the percentage itself.
    return static_cast<int>(std::lround(value));
  }

  // Goes through each gift with each kind and area, including the pairs where nothing may change.
  // A gift that works where the card does not mention it fails as surely as one that does nothing.
  static void ExpectToDoWhatItSays(const Card& card) {
    for (const Gift& gift : card.gifts) {
      const bool everywhere = gift.areas == UIText("CardEverywhere");
      for (const Kind& kind : kKinds) {
        // Zero for a star not yet reached or a caption of another kind. stoi reads "+5%" as 5,
        // keeping the sign and stopping at the percent sign.
        const int number = gift.star <= card.star && gift.caption == UIText(kind.caption) ? std::stoi(gift.number) : 0;
        // Without an area, only a gift for the whole resort may count.
        EXPECT_EQ(Of100(card, gift, "", kind), 100 + (everywhere ? number : 0))
            << card.name << " star " << gift.star << " " << kind.caption;
        for (const AreaKind& area : AreaKinds()) {
          // Separators on both sides make the title match as a whole: "Bar" is not found in " ·
          // Barber · ", but is in " · Hotel · Bar · ".
          const bool named = (" · " + gift.areas + " · ").find(" · " + area.Title() + " · ") != std::string::npos;
          EXPECT_EQ(Of100(card, gift, std::to_string(AreaOf(area.areas[0]).id), kind),
                    100 + (everywhere || named ? number : 0))
              << card.name << " star " << gift.star << " " << kind.caption << " in " << area.name;
        }
      }
    }
  }

  support::Game game{{.cheats = true}};
};

}  // namespace

TEST_F(Cards, DoWhatTheySay) {
  // At twelve pieces a box this makes 1800, meant to carry each card to its last step.
  GetBoxes(150);
  for (const Card& first : Card::All()) {
    // Reads the card anew after each step, until none is left or its pieces run out.
    for (Card card = first; card.next != Card::Step::None; card = Card(card.id)) {
      ExpectToDoWhatItSays(card);
      if (!card.Ready()) break;
      // Taken before the step, as the promise that the real card is then held to.
      const Card promised = card.AfterStep();
      TakeStep(card);
      const Card now(card.id);
      EXPECT_EQ(now.level, promised.level);
      EXPECT_EQ(now.star, promised.star);
      EXPECT_EQ(now.pieces, card.pieces - card.needed);
      for (size_t i = 0; i < now.gifts.size(); ++i) EXPECT_EQ(now.gifts[i].number, promised.gifts[i].number);
    }
    // The loop ends before it checks a card without a next step, so the final state is checked
    // here. A card that ran out of pieces fails on the line after.
    ExpectToDoWhatItSays(Card(first.id));
    EXPECT_EQ(Card(first.id).next, Card::Step::None) << first.name << " has " << Card(first.id).pieces << " pieces";
  }
}

TEST_F(Cards, WhatABoxHoldsIsLevelledUpInTheCollection) {
  GetBoxes(3);
  const std::vector<Card> cards = Card::All();
  const auto ready = std::ranges::find_if(cards, &Card::Ready);
  // Stops the test here if no card is ready, because the iterator is dereferenced below.
  ASSERT_NE(ready, cards.end());
  // Tiles are counted from 1: the card at index 0 is "Cards#1".
  const std::string tile = "Cards#" + std::to_string(ready - cards.begin() + 1);
  game.Step(3);
  game.Tap("CardButton");
  game.Step(1);
  for (size_t i = 0; i < cards.size(); ++i) {
    const Ref<Object> shown = engine::Find("Cards")->Child(static_cast<int>(i));
    EXPECT_EQ(shown->Find("New")->Active(), cards[i].star > 0) << cards[i].name;
    EXPECT_EQ(support::Game::Text(tile + "/Face/level"), "LV.1");
  }
  // Clears the list, so that the one tap must account for the one request found below.
  game.Sent();
  game.Tap(tile + "/Step/LvButton");
  ASSERT_TRUE(game.Await([&] { return Card(ready->id).level == 2; }));
  EXPECT_EQ(support::Game::Text(tile + "/Face/level"), "LV.2");
  EXPECT_THAT(game.Sent(), testing::ElementsAre("7037 " + ready->id));

  // The client believes in pieces that aren't there: the server's word counts.
  while (Card(ready->id).Ready()) TakeStep(Card(ready->id));
  const int level = Card(ready->id).level;
  // Raises the pieces in the client's record alone. The button then offers a step that the server
  // refuses, so the level must stay and the page remain open.
  Player().Cards->CardData["10" + ready->id] = 1000;
  game.Tap(tile);
  game.Step(1);
  game.Tap("CardParticulars/Panel/Inside/Step/LvButton");
  game.Step(1);
  EXPECT_EQ(Card(ready->id).level, level);
  EXPECT_TRUE(Page::IsOpen("CardParticulars"));
  game.Tap("CardParticulars/Panel/Inside/Step/LvButton");
  Page::Close("CardParticulars");  // nobody waits for the answer any more
  Page::Close("CardView");
  game.Step(1);
  game.Tap("CardButton");
  game.Step(1);
  EXPECT_FALSE(engine::Find("Cards")->Child(0)->Find("New")->Active()) << "seen";
  EXPECT_EQ(engine::Find("Cards")->Child(8)->Find("New")->Active(), cards[8].star > 0) << "he never scrolled to it";
}

TEST_F(Cards, TheFirstFreeBoxBringsSomebodyToANewResort) {
  // The free box differs from the bought ones in its numbers, and no gold is added for it.
  bool granted = false;
  Send({"7036", "1", "1"}, Canvas(), [&](bool yes) { granted = yes; });
  ASSERT_TRUE(game.Await([&] { return granted; }));
  game.Step(1);
  // The table names the card that the first box holds. One box must be enough both for a step and
  // for the person to appear on the map.
  const std::string emir = Row("CardBox", 1).Text("first_card");
  EXPECT_TRUE(Card(emir).Ready());
  EXPECT_TRUE(engine::Find("NPCManager")->Get<CardDirector>()->Cards().contains(emir));
}

TEST_F(Cards, TheIncomeThatACardPromisesComes) {
  GetBoxes(15);
  // Has the server pay for one visit and returns by how much the cash grew. Waiting for any change
  // works only while nothing else moves the cash.
  const auto bar = [this] {  // of a guest in the chip hall
    const float before = Player().GetCurMapData()->CashNum;
    Send({"7025", "201", "1"});
    EXPECT_TRUE(game.Await([&] { return Player().GetCurMapData()->CashNum != before; }));
    return Player().GetCurMapData()->CashNum - before;
  };
  const Card amy("1");
  // The ratio below rests on this starting value, so another one ends the test.
  ASSERT_EQ(amy.gifts[0].number, "+5%");
  const float before = bar(), a_day = Player().GetCurMapData()->GambleIncome;
  TakeStep(amy);
  // Both visits share the same base, which cancels out: from 5 to 10 percent is 1.10 / 1.05, about
  // 1.048.
  EXPECT_NEAR(bar() / before, 1.10 / 1.05, 0.001);
  EXPECT_GT(Player().GetCurMapData()->GambleIncome, a_day) << "and the main screen tells it";
}

// Nor more time, with the manager for building besides.
TEST_F(Cards, NobodyPaysMoreThanThePagesShow) {
  GetBoxes(15);
  // A reference and not a copy, so CashNum shows each payment as it arrives.
  const MapData& map = *Player().GetCurMapData();
  for (const char* command : {"Recharge||8", "AddOxygen||100", "AddCash||20000"}) Send({"0000", command});
  // The cash must be there before the first payment, or its arrival would be taken for the change
  // that pay waits for.
  ASSERT_TRUE(game.Await([&] { return map.CashNum > 20000; }));
  const auto pay = [&](const std::vector<std::string>& request) {
    const float before = map.CashNum;
    Send(request);
    EXPECT_TRUE(game.Await([&] { return map.CashNum != before; }));
    return before - map.CashNum;
  };
  const FacilityLevel table = NextLevel(FacilitiesOf("black_jack")[0]);
  // Shows that cards do lower the price. Without this, equal sums would prove nothing about them.
  EXPECT_LT(table.upPrice, Row("SceneAreaFacilityLevel", table.itemId).Float("price"));
  EXPECT_NEAR(pay({"7022", "205", "20500"}), table.upPrice, 0.01f);

  const AreaEmployeeAttribute room = AreaOf("nroom_1");
  EXPECT_LT(room.buildPrice, Row("SceneArea", room.id).Float("price"));
  EXPECT_LT(room.buildTotalTime, Row("SceneArea", room.id).Int("build_time") * 0.8f);
  EXPECT_NEAR(pay({"7021", std::to_string(room.id)}), room.buildPrice, 0.01f);
  // The remaining time may already be running when it is read, hence the tolerance of 2.
  EXPECT_NEAR(Player().GetRegion("nroom_1")->SurplusBuildTime, room.buildTotalTime, 2);
}
