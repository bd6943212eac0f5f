/*
 * Checks what an open map offers the player by itself: a mini game over a built area, a pop-up
 * when the income rises, and the horn once there is a star. The fixture prepares tables, templates
 * and three areas, and only then opens the map. Each test changes the player's data, which the
 * running scene reads, lets time pass and looks for the objects that appear. Several waits are
 * only a little shorter or longer than the expected delay, so the steps add up.
 */
#include "world/scene_offers.h"

#include <gmock/gmock.h>

#include "engine/assets/settings.h"
#include "tests/world/map_test.h"
#include "tutorial/tutorial_manager.h"
#include "world/earnings_change.h"

namespace {

class Offers : public MapTest {
 protected:
  Offers() {
    GameConfigs::ADVersion = true;
    // An area finds its game through its group: bar has game_group 1, the row of group 1 has
    // gameid 2, and the marker is therefore called "bar|2". No row has the group 0 of gym.
    rows = {"Cost 4006 numValue=2",
            "Scene 5 dayNum=2",
            "SceneArea 12 scene_id=5 area_id=bar game_group=1",
            "SceneArea 13 scene_id=5 area_id=spa game_group=1",
            "SceneArea 14 scene_id=5 area_id=gym game_group=0",
            "GameGroup 1 group=1 gameid=2",
            "GameGroup 2 group=2 gameid=1"};
    for (const char* page : {"EarningsChange", "AddGuestsByClick"})
      Provide(GameConfigs::GetUIPath(page), std::make_shared<Template>(engine::NewTemplateObject(page)));
    // Put on the template's root, so that a pop-up made from it carries the component that the
    // income test reads.
    AssetManager::Instance()
        .LoadAsset<Template>(GameConfigs::GetUIPath("EarningsChange"))
        ->Root()
        ->Add<EarningsChange>();
    Configure("tips", engine::ReadTemplate("<node name=\"tips\"><node name=\"Face\"/><node/></node>", "tips.xml"));
    Configure<engine::Material>("ui_youxi", std::make_shared<engine::Material>("ui_youxi"));
    pages = engine::NewObject("FunctionInterface", engine::NewObject("ServiceUpManage", engine::NewObject("Canvas")));

    for (const char* region : {"bar", "spa", "gym"}) Region(region);
    // Of the three areas only bar can have a marker: spa is still being built and gym has no game.
    Own("12", "bar", {})->IsBuilded = true;
    Own("13", "spa", {})->SurplusBuildTime = 9;
    Own("14", "gym", {})->IsBuilded = true;
    Open();
    // Counts towards the first wait: after 1.5 more seconds 1.6 have passed without a marker, and
    // after another 0.6 it is there at 2.2.
    Step(0.1f);
  }
  // The flag is static and would otherwise reach the next test.
  ~Offers() override { TutorialManager::IsTutorial = false; }

  static std::string Marker() {
    const Ref<Object> marker = engine::Find("Tips");
    return marker ? marker->Child(0)->Name() : "";
  }
  // A reference into the player's own list, so what a test writes is what the scene sees.
  MapData& map() { return *player.m_mapDataDic.front(); }

  Ref<Object> pages;
};

}  // namespace

TEST_F(Offers, AMiniGameWaitsWhereOneIsBuilt) {
  Step(1.5f);
  EXPECT_EQ(Marker(), "");
  Step(0.6f);
  EXPECT_EQ(Marker(), "bar|2");
  player.SmallgameTimesDic["5"] = 1;
  scene->SmallGameFinish();
  EXPECT_EQ(Marker(), "");
  Step(1.8f);
  EXPECT_EQ(Marker(), "") << "the wait begins anew";
  TutorialManager::IsTutorial = true;
  Step(3);
  EXPECT_EQ(Marker(), "") << "not during a lesson";
  TutorialManager::IsTutorial = false;
  // Half a second is too short for a whole wait, so the 1.8 seconds before the lesson were not
  // thrown away.
  Step(0.5f);
  EXPECT_EQ(Marker(), "bar|2");
  // Two games played equal the dayNum of the Scene row.
  player.SmallgameTimesDic["5"] = 2;
  scene->SmallGameFinish();
  Step(5);
  EXPECT_EQ(Marker(), "") << "enough for today";
}

TEST_F(Offers, ARiseOfTheIncomeIsShownOnceNoPageIsOpen) {
  map().TotalIncome = 500;
  // Any child of `pages` counts as an open page; the number stays at 1 because the pop-up holds
  // back.
  const Ref<Object> page = engine::NewObject("Page", pages);
  Step(0.2f);
  EXPECT_EQ(pages->ChildCount(), 1);
  map().EmployeePay = 100;
  Destroy(page);
  engine::Time::SetScale(0);  // the pop-up stays as it is made
  Step(0.1f);
  ASSERT_EQ(pages->ChildCount(), 1);
  const Ref<EarningsChange> shown = pages->Child(0)->Get<EarningsChange>();
  EXPECT_EQ(shown->NowEarnings, 0);
  // The pay was set while the page was still open, and it is taken off: 500 - 100 = 400.
  EXPECT_EQ(shown->AddEarnings, 400);
  Destroy(shown->object());
  engine::Time::SetScale(1);

  SceneOffers::Instance->StartChangeEarnings = true;
  map().TotalIncome = 300;
  Step(0.2f);
  EXPECT_EQ(pages->ChildCount(), 0) << "a fall is not shown";
  // The fall left 300 - 100 = 200 as the new measure, so 201 is a rise although 400 was shown
  // before.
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
  // A star earned on an activity scene brings no horn; the next step shows that this flag alone
  // held it back.
  map().IsActivityScene = true;
  Step(0.2f);
  EXPECT_FALSE(canvas->Find("AddGuestsByClick(Clone)"));
  map().IsActivityScene = false;
  Step(0.2f);
  EXPECT_TRUE(canvas->Find("AddGuestsByClick(Clone)"));
  // One child is ServiceUpManage from the fixture, the other the horn.
  EXPECT_EQ(canvas->ChildCount(), 2) << "one is enough";
}
