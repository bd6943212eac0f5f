/*
 * Plays the main screen in a running game and checks its counters, buttons, hints and pages. Tests
 * set player data, fire messages or script server answers, let time pass with Step or Await, then
 * read widgets back by name. Data reaches the screen in a later step, so an expectation placed
 * before that step would read the old text. The fixture shares one player singleton with the game,
 * while the finger tests run whole games inside support::Apart and hand back just a name.
 */
#include <gmock/gmock.h>

#include "engine/drawing/screen.h"
#include "engine/sound/audio.h"
#include "engine/ui.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/tables/excel_data_helper.h"
#include "frame/tables/extension_string.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/requests.h"
#include "tests/support/apart.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/game.h"
#include "tests/support/nobody_comes.h"
#include "ui/finger.h"
#include "ui/main_screen/main_button.h"
#include "ui/main_screen/money.h"
#include "ui/main_screen/ui_main_interface.h"
#include "ui/page.h"
#include "ui/page_frame.h"

using support::Game;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

class MainScreen : public testing::Test {
 protected:
  // NobodyComes is called once the map is entered but before the first second passes, so tests
  // start from a screen that has already run for a second.
  MainScreen() : game({}, Game::Scripted) {
    game.EnterMap();
    support::NobodyComes();
    game.Step(1);
  }
  GlobalDataManater& player = GlobalDataManater::Instance();
  Game game;
};

TEST(MainScreenTexts, ShowWhatTheResortDoes) {
  Game game;  // tables and language
  game.EnterMap();
  // Zero counts as a gain and is green. A loss keeps its decimal and gets no thousands comma,
  // while 1234.6 is rounded and grouped to 1,235.
  EXPECT_EQ(UiMainInterface::DayEarningsText(0), "<color=#5EFF44>0/天</color>");
  EXPECT_EQ(UiMainInterface::DayEarningsText(-1234.5f), "<color=#FE5252>-1234.5/天</color>");
  EXPECT_EQ(UiMainInterface::DayEarningsText(1234.6f), "<color=#5EFF44>1,235/天</color>");
  EXPECT_EQ(UiMainInterface::AMTime(19, 5), "07:05  PM");
  EXPECT_EQ(UiMainInterface::AMTime(0, 0), "12:00  AM");
}

TEST(MainScreenSize, FollowsTheWindowToAnotherShape) {
  engine::Screen::SetSize(1600, 900);
  Game game;
  game.EnterMap();
  // The window turns from wide to tall after the map is entered. The canvas must then measure 1080
  // by 1920, twice the window in both directions, so nothing is stretched.
  engine::Screen::SetSize(540, 960);
  game.Step(0.1f);
  EXPECT_EQ(Find("Canvas")->Get<engine::Canvas>()->Size(), Vec2(1080, 1920));
}

TEST_F(MainScreen, EveryButtonHasAPageThatExists) {
  // A button either brings its own press action or names a page; the page name is looked up only
  // when there is no action.
  for (const MainButton& one : MainButton::All())
    EXPECT_TRUE(one.way.press || Page::Exists(one.way.page)) << one.button << ": " << one.way.page;
}

TEST_F(MainScreen, ATapOnACounterIsNotForTheResortBehindIt) {
  for (const char* counter : {"Cash", "Clock", "pictureFrame", "Oxygen"}) {
    const Ref<engine::Rect> rect = Find(counter)->Get<engine::Rect>();
    // The counter's centre is converted to screen pixels and must hit at least one widget. With an
    // empty list the tap would fall through to the map.
    EXPECT_THAT(engine::Pointer::HitAll(engine::Canvas::LocalToScreen(rect->Area().Center(), rect)), Not(IsEmpty()))
        << counter;
  }
}

TEST_F(MainScreen, AGainShowsWhenItsFlightLands) {
  // 100 diamonds are settled and 100 pending. The ten flights share that pending amount, so the
  // counter must end on 200 however many of them land.
  player.m_diamondNum = 100;
  player.TempDiamond = 100;
  for (int i = 0; i < 10; ++i) FlyReward(Money::Diamonds);
  // After 0.9 s nothing has landed yet, so the counter still shows the settled 100. The 30 steps
  // of 0.03 s below give it another 0.9 s to finish rolling.
  game.Step(0.9f);
  EXPECT_EQ(Game::Text("diamondSumText"), "100");
  std::string last = "100";
  for (int i = 0; i < 30; ++i) {  // rolls up to what the player has and not beyond
    game.Step(0.03f);
    const std::string now = Game::Text("diamondSumText");
    EXPECT_GE(std::stoi(now), std::stoi(last));
    EXPECT_LE(std::stoi(now), 200);
    last = now;
  }
  EXPECT_EQ(last, "200");
  EXPECT_EQ(player.m_diamondNum, 200);
}

TEST_F(MainScreen, AGainWithoutAFlightIsNotLost) {
  const auto map = player.GetCurMapData();
  const float before = map->CashNum;
  // Pending cash is set without calling FlyReward. Within three seconds it must move to CashNum in
  // full and leave TempCash at zero, or the player would lose it.
  map->TempCash = 500;
  game.Step(3);
  EXPECT_EQ(map->CashNum, before + 500);
  EXPECT_EQ(map->TempCash, 0);
}

TEST_F(MainScreen, AGainOnItsWayArrivesThoughTheMapIsLeft) {
  player.m_diamondNum = 100;
  player.TempDiamond = 50;
  FlyReward(Money::Diamonds);
  game.Step(0.3f);
  // The controller goes 0.3 s into the flight, before it could land. The pending 50 must still be
  // added to the settled 100, exactly once.
  Destroy(Find("ServiceUpManage"));
  game.Step(2);
  EXPECT_EQ(player.m_diamondNum, 150);
  EXPECT_EQ(player.TempDiamond, 0);
}

TEST_F(MainScreen, AGiftThatNoPageAskedForFliesIn) {
  game.script().On("7039", {"a010|$echo|0|zuan|900"});
  Send({"7039"});
  // Waits for the amount to become pending, because the flight time counts from the answer and not
  // from the request.
  ASSERT_TRUE(game.Await([this] { return player.TempDiamond > 0; }));
  game.Step(1.3f);
  EXPECT_EQ(player.m_diamondNum, 900);
}

TEST_F(MainScreen, GuestsWhoWaitForServiceAreServedInTurn) {
  const Ref<Object> first = engine::NewObject("custom1"), second = engine::NewObject("custom2");
  // Both guests ask before the first step, so two calls are waiting behind one button. The flag is
  // true for a call and false when it ends.
  for (const Ref<Object>& guest : {first, second}) Fire("Msg_CallServiceEvent", {guest, true});
  game.Step(0.1f);
  game.Tap("SpecialServiceButton");
  Fire("Msg_CallServiceEvent", {first, false});
  game.Step(0.1f);
  EXPECT_FALSE(Find("SpecialServiceButton"));
  // The button stays away briefly after the first guest is served, then returns for the second.
  // Destroying that guest must also remove the button, so a call doesn't outlive its guest.
  game.Step(1);
  EXPECT_TRUE(Find("SpecialServiceButton"));
  Destroy(second);
  game.Step(0.1f);
  EXPECT_FALSE(Find("SpecialServiceButton"));
}

TEST_F(MainScreen, NobodyCallsBesideAPanelOrAfterTheMap) {
  // True while a looping source plays on an object whose name starts with AudioSource; the prefix
  // keeps other looping sounds out of the answer.
  const auto beats = [] {
    return std::ranges::any_of(engine::FindAll<engine::AudioSource>(), [](const auto& source) {
      return source->Loop() && source->Playing() && source->object()->Name().starts_with("AudioSource");
    });
  };
  Fire("Msg_CallServiceEvent", {engine::NewObject("custom1"), true});
  game.Step(0.1f);
  EXPECT_TRUE(beats());
  game.Tap("FacilitiesButton");
  game.Step(0.1f);
  EXPECT_FALSE(beats());
  EXPECT_FALSE(Find("SpecialServiceButton"));
  // The guest's call outlasts the panel: sound and button are held back while it is open, and the
  // sound resumes after it closes without a new message.
  Page::Close("facilitiesManagement");
  game.Step(1);
  EXPECT_TRUE(beats());
  Destroy(Find("ServiceUpManage"));
  game.Step(0.1f);
  EXPECT_FALSE(beats());
}

TEST_F(MainScreen, GoldFromTheReserveOpensTheRoulette) {
  player.m_goldNum = 0;
  game.Step(0.1f);
  const Ref<Object> button = Find("functionParent")->Find("Buttons/SelectMapButton1");
  EXPECT_FALSE(button->Active());
  // m_goldNum is not touched by the test again, so the message alone has to bring the button up.
  Fire("Msg_upgradeGoldIncome", {1, 0});
  game.Step(0.1f);
  EXPECT_TRUE(button->Active());
}

TEST_F(MainScreen, EachMapOpensWithTheStarsOfThoseBefore) {
  ExcelDataHelper& tables = ExcelDataHelper::Instance();
  // Goes through the whole table, so a newly added map that asks for more than 5 stars fails here
  // and is named by its id.
  for (const RowData& map : tables.GetTable("Scene")->rowList)
    EXPECT_LE(ToInt(tables.GetValue(&map, "star_condition")), 5) << map.id;
}

TEST_F(MainScreen, TellsWhichStarOpensTheNextMap) {
  player.m_mapDataDic.push_back(std::make_shared<MapData>());  // "1", after which there is none
  const auto opens = [this](const char* map, int stars_elsewhere) {
    // Stars are written before m_mapId changes, so they go to the map that was current. On the
    // second call that is still "2", whose 17 stars then lie elsewhere once "1" is current.
    player.GetCurMapData()->StarNum = stars_elsewhere;
    player.m_mapId = map;
    Page::Open("prosperityInterface");
    game.Step(1);
    const bool told = Find("unlockPrompt") != nullptr;
    Page::Close("prosperityInterface");
    game.Step(1);
    return told;
  };
  EXPECT_TRUE(opens("2", 0));
  EXPECT_FALSE(opens("1", 17));
}

TEST_F(MainScreen, AStarBringsItsRewardOnce) {
  game.script().On("7050", {"a010|$echo|0|gold|110", "a050|$echo|[1]"});
  player.GetCurMapData()->StarNum = 1;
  game.Step(0.1f);
  const Ref<Object> news = Find("StarRewards/RedDot");
  EXPECT_TRUE(news->Active());
  game.Tap("StarRewards");
  game.Step(1);
  // Empties the record of sent requests, so that the check below sees just what the tap on the
  // reward sends.
  game.Sent();
  game.Tap("StarLevelItem/getButton");
  // The dot goes out when the answer has come, not at the tap, hence the wait of up to five
  // seconds.
  ASSERT_TRUE(game.Await([news] { return !news->Active(); }, 5));
  game.Step(0.1f);
  EXPECT_THAT(game.Sent(), testing::ElementsAre("7050 2 1"));
  EXPECT_TRUE(Find("StarLevelItem/taken")->Active());
  EXPECT_FALSE(Find("StarLevelItem/getButton")->Active());
}

TEST_F(MainScreen, CountsGuestsAndAsksForMore) {
  // With room for 10, five guests are few enough for the orange text and the hint. Four guests and
  // one used room show as 4 + 3 = 7, which is white and has no hint.
  player.GetCurMapData()->CurrentCapacity = 10;
  const auto count = [this](int inside, int rooms) {
    Fire("Msg_UpdateInsideCustomNum", {inside});
    Fire("Msg_UpdateUsedRoomNum", {rooms});
    game.Step(0.1f);
    return Game::Text("receptionValText");
  };
  EXPECT_EQ(count(5, 0), "<color=#ff8827>5</color>/10");
  EXPECT_TRUE(Find("hintIco"));
  EXPECT_EQ(count(4, 1), "<color=#ffffff>7</color>/10");
  EXPECT_FALSE(Find("hintIco"));
  count(2, 0);
  game.Tap("ReceptionBoxBg");
  game.Step(1);
  EXPECT_FALSE(Find("hintIco"));  // seen
  EXPECT_TRUE(Page::IsOpen("GoodsProperty")) << "the pier's panel";
  // Opening the panel silences the hint for a while only: with the count still at 2, it is back 30
  // seconds later.
  game.Step(30);
  EXPECT_TRUE(Find("hintIco"));
}

TEST_F(MainScreen, ButtonsOpenPagesWhileNoPanelIsOpen) {
  for (const std::string& line : game.TakeLog(engine::LogLevel::Warning))
    EXPECT_THAT(line, Not(HasSubstr("no widget")));
  game.Tap("FacilitiesButton");
  game.Step(1);
  EXPECT_TRUE(Page::IsOpen("facilitiesManagement"));
  game.Tap("SettingButton");
  // The tap on a second button must be ignored while a panel is open, so the parent still holds
  // one page.
  EXPECT_EQ(Find("FunctionInterface")->ChildCount(), 1);
  Page::Close("facilitiesManagement");
  game.Step(1);
  EXPECT_EQ(PageFrame::OpenCode(), 0);
}

TEST(FingerHints, ComeAtEachStartUntilThePlayerFollows) {
  const std::string folder = FreshFolder();
  // The runs share a data folder, which carries what one start learned to the next. The target's
  // name is read before the tap, since following the hint may remove the finger.
  const auto pointed = [&](bool follows) {
    return support::Apart([&] {
      Game game({.data = folder});
      game.EnterMap();
      Send({"7022", "205", "20500"});  // a task
      game.Step(10);
      const Ref<Finger> finger = Finger::Shown();
      const std::string target = finger ? finger->Target()->Name() : "";
      if (follows) game.Tap("TaskButton");
      return target;
    });
  };
  EXPECT_EQ(pointed(false), "TaskButton");
  EXPECT_EQ(pointed(true), "TaskButton");
  EXPECT_NE(pointed(false), "TaskButton");
}

TEST(FingerHints, ShowTheWayToAnotherMapToWhoHasNone) {
  const auto pointed = [](bool has_one) {
    return support::Apart([&] {
      Game game({.ads = false});
      game.EnterMap();
      game.Step(2);
      // The second map has to exist before the stars reach 5, or the hint could appear for a
      // player who already has somewhere to go.
      if (has_one) Player().m_mapDataDic.push_back(std::make_shared<MapData>());
      Player().GetCurMapData()->StarNum = 5;
      game.Step(0.1f);
      const Ref<Finger> finger = Finger::Shown();
      return finger ? finger->Target()->Name() : "";
    });
  };
  EXPECT_EQ(pointed(false), "SelectMapButton");
  EXPECT_EQ(pointed(true), "");
}

}  // namespace
