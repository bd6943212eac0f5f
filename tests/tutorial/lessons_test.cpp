/*
 * Plays the tutorial in a whole running game. Learn is the pupil: it steps the game, agrees to
 * connect again when asked, and otherwise taps where the finger points, until IsTutorial falls or
 * its patience ends. The tests vary what goes on meanwhile: taps elsewhere, no cash, a lost line,
 * a game that ends in mid-lesson. Where one player needs several starts, the earlier ones run
 * through support::Apart and share a data folder, which carries over what was learnt.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <random>

#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/ui.h"
#include "facilities/area.h"
#include "facilities/facility_level.h"
#include "frame/message_box.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/requests.h"
#include "player/socket_manager.h"
#include "tests/support/apart.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/game.h"
#include "tests/support/kept_player.h"
#include "tests/support/pages.h"
#include "tutorial/tutorial_manager.h"
#include "ui/finger.h"
#include "ui/page.h"
#include "ui/page_frame.h"
#include "world/parameters.h"

namespace {

using support::Game;
using testing::Contains;

constexpr float kPatience = 600;  // seconds

// lessons_done is where the first lesson stands at the start. The tests of later lessons pass 4,
// with which it no longer runs.
app::Options NewPlayer(int lessons_done = 0) {
  app::Options options;
  options.lesson = lessons_done;
  options.cheats = true;
  return options;
}

// Pressing and releasing each get a step of their own, so that the game sees them in different
// frames.
void TapAt(Game& game, Vec2 place) {
  for (const bool down : {true, false}) {
    engine::Input::FeedPointer(0, down, place);
    game.Step(0.03f);
  }
}

// Where the finger is seen, and on what the guide says.
Vec2 Aim() {
  const Ref<Finger> finger = Finger::Shown();
  // Without a finger, or while its image is hidden, the tap goes to a fixed place, which moves the
  // guide's speech on.
  if (!finger) return {270, 80};
  const Ref<Object> tip = finger->Child("Image_touch");
  if (!tip->ActiveInScene()) return {270, 80};
  return engine::Canvas::LocalToScreen(Vec2(0), tip->Get<engine::Rect>());
}

// Whether the player was asked to connect again, which he does.
bool AgreesToConnect() {
  const Ref<MessageBox> question = engine::FindFirst<MessageBox>();
  // The first box found is taken for the question and answered with OK, whatever it asks.
  if (question) question->OkCallback();
  return static_cast<bool>(question);
}

// Taps there. True when the lesson came to its end.
bool Learn(
    Game& game, const std::function<void()>& meanwhile = [] {}) {
  // The time limit keeps a stuck lesson from hanging the test; the result then is false.
  for (const double end = Time::Real() + kPatience; TutorialManager::IsTutorial && Time::Real() < end;) {
    game.Step(1);
    meanwhile();
    // A round that answered the question doesn't tap as well.
    if (!AgreesToConnect()) TapAt(game, Aim());
  }
  return !TutorialManager::IsTutorial;
}

// The last tap of a lesson may have opened a panel.
void BackToTheMap(Game& game) {
  while (const Ref<PageFrame> page = PageFrame::Top()) {
    page->Close();
    // The step lets the closing take effect before Top is asked again.
    game.Step(1);
  }
}

// The level of the area's first facility stands for the area; at(0) throws when there is none.
int LevelOf(const char* area) { return FacilitiesOf(area).at(0).level; }

// All that the first lesson asks for, once; and the world runs again.
void ExpectAllDone() {
  EXPECT_EQ(AreaOf("black_jack").haveDayShiftSum, 2);
  EXPECT_EQ(AreaOf("chip_room").haveDayShiftSum, 2);
  EXPECT_EQ(LevelOf("black_jack"), 2);
  EXPECT_EQ(LevelOf("chip_room"), 2);
  EXPECT_TRUE(AreaOf("slot_machine").Owned());
  // Six areas in all, slot_machine among them, so a purchase made twice or by a stray tap would
  // show in the count.
  EXPECT_EQ(Player().GetCurMapData()->RegionDatas.size(), 6u) << "nothing else was built";
  EXPECT_EQ(Time::Scale(), 1);
}

TEST(FirstLesson, IsLearntByFollowingTheFinger) {
  Game game(NewPlayer());
  game.EnterMap();
  ASSERT_TRUE(Learn(game));
  ExpectAllDone();
  EXPECT_THAT(game.Sent(), Contains("7053 3 4"));
  // With the lesson over, a finger comes again as a mere hint, now on the button to leave.
  ASSERT_TRUE(game.Await(TutorialManager::IsShowingFinger, 10));
  EXPECT_EQ(Finger::Shown()->Target()->Name(), "leaveForButton") << "what to do next";
}

TEST(FirstLesson, KeepsNobodyWhoTapsElsewhere) {
  Game game(NewPlayer());
  game.EnterMap();
  for (const double end = Time::Real() + kPatience; TutorialManager::IsTutorial && Time::Real() < end;) {
    // This place is away from the finger, so the lesson has to end without its taps being
    // followed.
    TapAt(game, {20, 500});
    game.Step(0.2f);
  }
  EXPECT_FALSE(TutorialManager::IsTutorial);
  EXPECT_THAT(game.Sent(), Contains("7053 3 4")) << "nor does it come again";
}

TEST(FirstLesson, PassesOverWhatCannotBeDone) {
  Game game(NewPlayer(1));
  game.EnterMap();
  // The cash is taken away again in each round, so the upgrade can't be paid: the lesson must
  // still end, and black_jack stays at level 1.
  EXPECT_TRUE(Learn(game, [] { GlobalDataManater::Instance().GetCurMapData()->CashNum = 0; }));
  EXPECT_EQ(LevelOf("black_jack"), 1);
}

TEST(FirstLesson, GoesOnWhenTheConnectionIsBack) {
  Game game(NewPlayer(2));
  game.EnterMap();
  game.Step(3);
  game.real().Stop();
  // The server stays down until the question appears. It is started again before Learn, which then
  // gives the answer.
  ASSERT_TRUE(game.Await([] { return static_cast<bool>(engine::FindFirst<MessageBox>()); }, 60));
  game.real().Start();
  EXPECT_TRUE(Learn(game));
  EXPECT_EQ(LevelOf("chip_room"), 2);
}

TEST(FirstLesson, NoTapCountsWhileTheLineIsLost) {
  Game game(NewPlayer());
  game.EnterMap();
  game.Step(6);
  const auto said = [] { return Game::Text("Dialog/Text"); };
  const std::string welcome = said();
  engine::Input::FeedPointer(0, true, {20, 500});
  game.Step(0.03f);
  // The line is lost between press and release. The release must not count as a tap, so the
  // welcome still stands after the line is back; the full tap further down shows that taps count
  // again.
  SocketManager::instance->Disconnect();
  engine::Input::FeedPointer(0, false, {20, 500});
  game.Step(5);
  EXPECT_FALSE(SocketManager::Away());
  EXPECT_EQ(said(), welcome);
  TapAt(game, {20, 500});
  game.Step(5);
  EXPECT_NE(said(), welcome);
}

TEST(FirstLesson, AsksForNothingThatStands) {
  Game game(NewPlayer(3));
  game.EnterMap();
  // Builds ahead of the guide what he would ask for. The count of six then shows that it was not
  // built a second time.
  Send({"7021", "210"});
  ASSERT_TRUE(Learn(game));
  EXPECT_EQ(Player().GetCurMapData()->RegionDatas.size(), 6u);
  EXPECT_EQ(LevelOf("chip_room"), 2);
}

// Cuts the line at random.
class Breaks {
 public:
  // The seed fixes the sequence of waiting times. The line first holds for 1 to 30 seconds.
  Breaks(Game& game, int seed) : game_(game), random_(static_cast<uint32_t>(seed)) { Turn(30); }
  // Called once in each round of Learn, and does nothing until turn_ is reached. Then it changes
  // sides: a break lasts 1 to 15 seconds, the time between two breaks 1 to 30.
  void Go() {
    if (Time::Real() < turn_) return;
    cut_ ? game_.real().Start() : game_.real().Stop();
    cut_ = !cut_;
    Turn(cut_ ? 15 : 30);
  }
  // Mends the line and gives the client up to 60 steps to return, agreeing when asked, so that the
  // next lesson starts connected and on the map. turn_ stays as it was, so the first Go after this
  // may cut at once.
  void End() {
    // Starts the server only if it is down, and leaves cut_ false for the next Go.
    if (std::exchange(cut_, false)) game_.real().Start();
    game_.Step(1);
    for (int tries = 0; SocketManager::Away() && tries < 60; ++tries) {
      AgreesToConnect();
      game_.Step(1);
    }
    ASSERT_FALSE(SocketManager::Away());
    ASSERT_EQ(Time::Scale(), 1);
    BackToTheMap(game_);
  }

 private:
  void Turn(int most) { turn_ = Time::Real() + std::uniform_real_distribution<>(1, most)(random_); }

  Game& game_;
  std::mt19937 random_;
  double turn_ = 0;
  bool cut_ = false;
};

// LESSON_STORMS=50 tries as many; else two are enough to notice what every break does.
class Storm : public testing::TestWithParam<int> {};
// Range excludes its end: the default of 2 gives the seeds 0 and 1, one with ads and one without.
INSTANTIATE_TEST_SUITE_P(Some, Storm,
                         testing::Range(0, std::getenv("LESSON_STORMS") ? std::atoi(std::getenv("LESSON_STORMS")) : 2));

TEST_P(Storm, LeavesNothingOutOfAnyLesson) {
  app::Options options = NewPlayer();
  options.ads = GetParam() % 2 == 0;
  Game game(options);
  game.EnterMap();
  Breaks breaks(game, GetParam());
  // A failed ASSERT leaves only this lambda; the test goes on with the next lesson, and the trace
  // tells which one failed.
  const auto learn = [&](const char* lesson) {
    SCOPED_TRACE(lesson);
    ASSERT_TRUE(game.Await([] { return TutorialManager::IsTutorial; }, 200));
    EXPECT_TRUE(Learn(game, [&] { breaks.Go(); }));
    breaks.End();
  };
  learn("first");
  ExpectAllDone();

  // What comes next has to be paid for, and a player who has just finished the first lesson may
  // lack the means.
  Send({"0000", "AddCash||100000"});
  Send({"0000", "AddGold||100"});
  game.Step(1);
  Send({"7021", "208"});
  learn("hostess lounge");
  EXPECT_EQ(AreaOf("service_table").haveDayShiftSum, 1);
  Fire("Msg_TutorialStartOxygen");
  learn("oxygen");
  EXPECT_TRUE(game.Await([] { return LevelOf("oxygen_room") == 2; }));
  // Opens the roulette by way of the buttons, as a player would; this starts its lesson.
  game.Tap("FunctionSelect");
  game.Step(1);
  game.Tap("SelectMapButton1");
  learn("roulette");
  EXPECT_EQ(Player().TutorialIndex, 5);
  game.Tap("CardButton");
  learn("cards");
}

TEST(LaterLessons, ComeWhenTheirMomentHasCome) {
  Game game(NewPlayer(4));
  game.EnterMap();
  EXPECT_FALSE(TutorialManager::IsTutorial);
  Send({"0000", "AddCash||100000"});
  game.Step(1);

  Send({"7021", "208"});  // the hostess lounge
  ASSERT_TRUE(game.Await([] { return TutorialManager::IsTutorial; }, 200));
  ASSERT_TRUE(Learn(game));
  EXPECT_EQ(AreaOf("service_table").haveDayShiftSum, 1);
  EXPECT_TRUE(Parameters::FIRST_CALLSERVICE) << "a guest was served";

  BackToTheMap(game);
  // Puts up a hint on another button first, to see that the lesson takes it away when it starts.
  TutorialManager::ShowFinger(Find("StoreButton"), false);
  Fire("Msg_TutorialStartOxygen");
  ASSERT_TRUE(game.Await([] { return TutorialManager::IsTutorial; }));
  EXPECT_FALSE(TutorialManager::IsShowingFinger()) << "a hint would lead elsewhere";
  ASSERT_TRUE(Learn(game));
  EXPECT_TRUE(game.Await([] { return LevelOf("oxygen_room") == 2; }));

  BackToTheMap(game);
  Fire("Msg_TutorialStartOxygen");
  // Firing the same message again must start nothing within 5 seconds.
  EXPECT_FALSE(game.Await([] { return TutorialManager::IsTutorial; }, 5)) << "is learnt";
}

void BuildLounge(Game& game) {
  Send({"0000", "AddCash||100000"});
  // The cash has to arrive before the lounge can be bought with it.
  game.Step(1);
  Send({"7021", "208"});  // of the hostesses
  game.Step(1);
}

// The next start of somebody whose hostess lounge was finished while he was away.
app::Options LoungeFinishedMeanwhile(int hostesses) {
  app::Options options = NewPlayer(4);
  options.data = FreshFolder();
  // Builds the lounge in a process of its own, which leaves the player in the data folder and this
  // process free for the test's game.
  support::Apart([&] {
    Game game(options);
    game.EnterMap();
    BuildLounge(game);
    return "";
  });
  engine::Json player = support::KeptPlayer(options.data);
  engine::Json& lounge = player["maps"][0]["A"]["208"];
  // Moved 200 back, so that at the next start the lounge counts as finished. The kept player is
  // changed after the first game has ended, as the next one reads him from there.
  lounge["bt"] = lounge["bt"].get<int>() - 200;
  // With 0 the lesson is due, with 1 it must stay away.
  lounge["dc"] = lounge["nc"] = hostesses;
  support::KeepPlayer(options.data, player);
  return options;
}

TEST(LaterLessons, ComeAlsoForWhatWasFinishedWhileThePlayerWasAway) {
  Game game(LoungeFinishedMeanwhile(0));
  game.EnterMap();
  EXPECT_TRUE(game.Await([] { return TutorialManager::IsTutorial; }));
}

TEST(LaterLessons, AskNobodyForHostessesWhoHasSome) {
  Game game(LoungeFinishedMeanwhile(1));  // on a new device, say
  game.EnterMap();
  EXPECT_FALSE(game.Await([] { return TutorialManager::IsTutorial; }, 30));
}

// True interrupts the lesson on cards, false the one on the hostess lounge.
class Interrupted : public testing::TestWithParam<bool> {};
INSTANTIATE_TEST_SUITE_P(Cards, Interrupted, testing::Bool());

TEST_P(Interrupted, ALessonComesAgain) {
  app::Options options = NewPlayer(4);
  options.data = FreshFolder();
  // One start of the game with the common data folder. Unless played to the end, it stops about 4
  // seconds into the lesson.
  const auto play = [&](bool to_the_end) {
    return support::Apart([&] {
      Game game(options);
      game.EnterMap();
      game.Step(2);
      // The lounge is built in the first start only; later ones find it owned and must teach, or
      // not, without a new purchase.
      if (GetParam())
        game.Tap("CardButton");
      else if (!AreaOf("service_table").Owned())
        BuildLounge(game);
      const bool taught = game.Await([] { return TutorialManager::IsTutorial; }, 120);
      game.Step(4);
      if (to_the_end) EXPECT_TRUE(Learn(game));
      return std::string(taught ? "taught" : "left alone");
    });
  };
  // Broken off, the lesson comes again; finished in the second start, it stays away in the third.
  EXPECT_EQ(play(false), "taught");
  EXPECT_EQ(play(true), "taught");
  EXPECT_EQ(play(false), "left alone");
}

TEST(LaterLessons, TeachNobodyCardsWhoHasOpenedABox) {
  app::Options options = NewPlayer(4);
  options.data = FreshFolder();
  support::Apart([&] {
    Game game(options);
    game.EnterMap();
    Send({"7036", "1", "1"});
    game.Step(1);
    return "";
  });
  // The assertion also shows that the file was there. With it gone, the opened box has to be known
  // from what else is kept of the player.
  ASSERT_TRUE(std::filesystem::remove(options.data + "/settings.json"));  // a new device
  Game game(options);
  game.EnterMap();
  game.Step(2);
  game.Tap("CardButton");
  EXPECT_FALSE(game.Await([] { return TutorialManager::IsTutorial; }, 5));
}

void SitDownAtTheRoulette(Game& game) {
  Send({"0000", "AddGold||100"});
  game.Step(1);
  game.Tap("FunctionSelect");
  game.Step(1);
  game.Tap("SelectMapButton1");
}

TEST(LaterLessons, TeachNoRoundOfRouletteThatIsPaidAlready) {
  app::Options options = NewPlayer(4);
  options.data = FreshFolder();
  const auto play = [&] {
    Game game(options);
    game.EnterMap();
    SitDownAtTheRoulette(game);
    // Noted at once, before the taps below can end the lesson.
    const std::string taught = TutorialManager::IsTutorial ? "taught" : "left alone";
    const int gold = Player().m_goldNum;
    // Stops as soon as the gold changes, that is with the round paid but the lesson unfinished.
    // The second start finds no lesson, so the loop doesn't run.
    while (TutorialManager::IsTutorial && Player().m_goldNum == gold) {  // the guide has more to say then
      game.Step(1);
      TapAt(game, Aim());
    }
    return taught;
  };
  EXPECT_EQ(support::Apart(play), "taught");
  EXPECT_EQ(support::Apart(play), "left alone");
}

TEST(LaterLessons, TakeNoBetBeforeTheGuideSpeaks) {
  Game game(NewPlayer(4));
  game.EnterMap();
  SitDownAtTheRoulette(game);
  ASSERT_TRUE(Page::IsOpen("roulette"));
  // Ten taps of two 0.03-second steps take 0.6 seconds, within which the guide hasn't spoken yet.
  // A bet that got through would raise the count above 0.
  for (int tap = 0; tap < 10; ++tap) {
    const Ref<engine::Rect> red = Find("BetsFrame1/Red")->Get<engine::Rect>();
    TapAt(game, engine::Canvas::LocalToScreen(red->Area().Center(), red));
  }
  EXPECT_EQ(Game::Text("BetsText/Count"), "0");
}

TEST(LaterLessons, WaitUntilThePlayerIsBackOnTheMap) {
  app::Options options = NewPlayer(4);
  options.ads = false;
  Game game(options);
  ASSERT_TRUE(game.Await("Msg_Login"));
  // Set between login and map: the player must exist already, and entering the map is what opens
  // the greeting page.
  Player().GetCurMapData()->IsShowOffline = true;
  Player().SetServiceTutorialDelay = true;  // the lounge was finished meanwhile
  game.EnterMap();
  game.Step(1);
  Fire("Msg_TutorialStartOxygen");
  std::string before = "offlineearnings";  // greets him
  // Two lessons are waiting by now. Each turn finds the previous page still open and no lesson,
  // then changes it for the next: offlineearnings, UIMailContent, repairpipesgame. GoodsProperty
  // is left open at the end.
  for (const std::string page : {"UIMailContent", "repairpipesgame", "GoodsProperty"}) {
    game.Step(3);
    EXPECT_TRUE(Page::IsOpen(before));
    EXPECT_FALSE(TutorialManager::IsTutorial) << before;
    Page::Close(before);
    // The map is free for a tenth of a second only, too short for a lesson to slip in between two
    // pages.
    game.Step(0.1f);
    ASSERT_TRUE(Page::Open(page, support::GivenTo(page)));
    before = page;
  }
  ASSERT_TRUE(Page::Open("taskFinishHint", {"1"}));  // stays, and holds nothing up
  game.Step(3);
  EXPECT_FALSE(TutorialManager::IsTutorial) << before;
  // Closes GoodsProperty; taskFinishHint is still open when the lesson comes.
  Page::Close(before);
  EXPECT_TRUE(game.Await([] { return TutorialManager::IsTutorial; }));
}

}  // namespace
