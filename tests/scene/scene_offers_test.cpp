/*
 * Tests what the SceneOffers component shows a player: a marker where a mini game waits, a page
 * that counts up a rise of the income, and the horn. The fixture first registers table rows,
 * templates and regions and opens the map, then creates the component and reports the map as
 * loaded. From there a test changes the data of the player or the map and steps the time. The
 * pages that open become children of one shared object, where they are counted and read.
 */
#include <gmock/gmock.h>

#include "engine/assets/settings.h"
#include "engine/engine.h"
#include "engine/ui.h"
#include "frame/buses/msg_dispatcher.h"
#include "player/day_data.h"
#include "rules/protocol.h"
#include "tests/world/map_test.h"
#include "tutorial/tutorial_manager.h"

namespace {

class Offers : public MapTest {
 protected:
  Offers() {
    GameConfigs::ADVersion = true;
    rows = {"Cost 4006 numValue=2",
            "Scene 5 dayNum=2",
            "SceneArea 12 scene_id=5 area_id=bar game_group=1",
            "SceneArea 13 scene_id=5 area_id=spa game_group=1",
            "SceneArea 14 scene_id=5 area_id=gym game_group=0",
            "GameGroup 1 group=1 gameid=2",
            "GameGroup 2 group=2 gameid=1"};
    const char* rise =
        R"(<panel name="EarningsChange"><EarningsChange/><text name="NowEarnings"/><text name="AddEarnings"/></panel>)";
    AssetManager::Instance().pushCache(GameConfigs::GetUIPath("EarningsChange"),
                                       engine::ReadTemplate(rise, "EarningsChange.xml"));
    Provide(GameConfigs::GetUIPath("AddGuestsByClick"),
            std::make_shared<Template>(engine::NewTemplateObject("AddGuestsByClick")));
    Configure("tips", engine::ReadTemplate("<node name=\"tips\"><node name=\"Face\"/><node/></node>", "tips.xml"));
    Configure<engine::Material>("ui_youxi", std::make_shared<engine::Material>("ui_youxi"));
    // The second argument is the parent, so this builds Canvas, ServiceUpManage and
    // FunctionInterface from the outside in and keeps the innermost.
    pages = engine::NewObject("FunctionInterface", engine::NewObject("ServiceUpManage", engine::NewObject("Canvas")));

    for (const char* region : {"bar", "spa", "gym"}) Region(region);
    // Just the bar qualifies for a game: it is built and its group 1 leads to game 2, hence
    // "bar|2". The spa has the same group but is still being built, and the gym is built but has
    // group 0.
    Own("12", "bar", {})->IsBuilded = true;
    Own("13", "spa", {})->SurplusBuildTime = 9;
    Own("14", "gym", {})->IsBuilded = true;
    Open();
    Instantiate(engine::ReadTemplate("<node name=\"Offers\"><SceneOffers/></node>", "offers.xml")->Root());
    Step(0.1f);
    Fire("Msg_LoadingMapFinish");
  }
  // The flag is static and would otherwise stay set for the tests that follow.
  ~Offers() override { TutorialManager::IsTutorial = false; }

  static std::string Marker() {
    const Ref<Object> marker = engine::Find("Tips");
    return marker ? marker->Child(0)->Name() : "";
  }
  static void EndGame() { Fire("Msg_updateMapValue", {SocketMessage::Net_RepairPipesFinish}); }
  MapData& map() { return *player.m_mapDataDic.front(); }

  Ref<Object> pages;
};

}  // namespace

TEST_F(Offers, AMiniGameWaitsWhereOneIsBuilt) {
  Step(1.5f);
  EXPECT_EQ(Marker(), "");
  Step(0.6f);
  EXPECT_EQ(Marker(), "bar|2");
  // The games played are counted under the scene's id. One still leaves an offer, two end it until
  // the counts are cleared.
  player.Today->SmallgameTimesDic["5"] = 1;
  EndGame();
  EXPECT_EQ(Marker(), "");
  Step(1.8f);
  EXPECT_EQ(Marker(), "") << "the wait begins anew";
  TutorialManager::IsTutorial = true;
  Step(3);
  EXPECT_EQ(Marker(), "") << "not during a lesson";
  TutorialManager::IsTutorial = false;
  // The wait is about two seconds. Whether or not the lesson's time counts, 1.8 + 0.5 is enough to
  // complete it.
  Step(0.5f);
  EXPECT_EQ(Marker(), "bar|2");
  player.Today->SmallgameTimesDic["5"] = 2;
  EndGame();
  Step(5);
  EXPECT_EQ(Marker(), "") << "enough for today";
  player.Today->SmallgameTimesDic.clear();
  Step(2.1f);
  EXPECT_EQ(Marker(), "bar|2") << "a new day";
}

TEST_F(Offers, ARiseCountsAsLongOnEveryScreen) {
  for (const int pictures : {30, 60, 240}) {  // a second
    map().TotalIncome += 100;
    int passed = 0;
    const auto counts = [&] {
      return pages->ChildCount() == 0 ||
             !pages->Child(0)->Find("AddEarnings")->Get<engine::Text>()->GetText().ends_with("+0");
    };
    // The limit of five seconds turns a count that doesn't end into a failed check instead of an
    // endless loop. Time before the page opens is measured too, as counts() is true without a
    // page.
    for (; counts() && passed < 5 * pictures; ++passed) engine::Engine::Frame(1.f / static_cast<float>(pictures));
    EXPECT_NEAR(1. * passed / pictures, 0.9, 0.1) << pictures;
    Step(4);
  }
}

TEST_F(Offers, ARiseOfTheIncomeIsCountedUpOnceNoPageIsOpen) {
  map().TotalIncome = 500;
  const Ref<Object> page = engine::NewObject("Page", pages);
  Step(0.2f);
  // The one child is the page opened by hand; the rise has to wait for its end.
  EXPECT_EQ(pages->ChildCount(), 1);
  Destroy(page);
  Step(0.1f);
  ASSERT_EQ(pages->ChildCount(), 1);
  Destroy(pages->Child(0));
  Step(0.1f);

  map().TotalIncome = 650;
  map().EmployeePay = 50;
  std::vector<std::string> texts;
  for (int frame = 0; frame < 40; ++frame) {
    // Fifteen counting steps in about 0.9 seconds take 0.06 each, so looking every 0.05 misses no
    // text.
    Step(0.05f);
    ASSERT_EQ(pages->ChildCount(), 1);
    const auto text = [&](const char* name) { return pages->Child(0)->Find(name)->Get<engine::Text>()->GetText(); };
    const std::string shown = text("NowEarnings") + " " + text("AddEarnings");
    if (shown != " " && (texts.empty() || texts.back() != shown)) texts.push_back(shown);
  }
  ASSERT_EQ(texts.size(), 16u);
  // The income is 650 - 50 = 600, a rise of 100 over the 500 shown before. The sum then grows by 6
  // a step (500 + 14 * 6 = 584) and the remainder shrinks by 7 (100 - 14 * 7 = 2); the fifteenth
  // step sets the exact end values.
  EXPECT_EQ(texts[0], "500 +100");
  EXPECT_EQ(texts[1], "506 +93");
  EXPECT_EQ(texts[14], "584 +2");
  EXPECT_EQ(texts[15], "600 +0");
  Step(2);
  EXPECT_EQ(pages->ChildCount(), 0);

  map().TotalIncome = 300;
  Step(0.2f);
  EXPECT_EQ(pages->ChildCount(), 0) << "a fall is not shown";
  map().TotalIncome = 301;
  Step(0.1f);
  EXPECT_EQ(pages->ChildCount(), 1) << "a rise is measured from there";
}

TEST_F(Offers, TheHornComesWithTheFirstStar) {
  engine::Settings::SetText("FirstHornKing", "true");
  const Ref<Object> canvas = engine::Find("Canvas");
  Step(0.2f);
  EXPECT_FALSE(canvas->Find("AddGuestsByClick(Clone)"));
  map().StarNum = 1;
  map().IsActivityScene = true;
  Step(0.2f);
  EXPECT_FALSE(canvas->Find("AddGuestsByClick(Clone)"));
  map().IsActivityScene = false;
  Step(0.2f);
  EXPECT_TRUE(canvas->Find("AddGuestsByClick(Clone)"));
  // ServiceUpManage is the other child.
  EXPECT_EQ(canvas->ChildCount(), 2) << "one is enough";
}
