/*
 * Plays the small games through their pages, from the marker on the map to the reward, and
 * compares the player's money and diamonds before and after. Offer opens the window, Play accepts
 * the game, the test taps its way through, and EndsWith confirms the last page and checks the
 * payment. Games within one test follow one another with the same player, so their order decides
 * which level comes next.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/drawing/camera.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/ui.h"
#include "frame/tables/row.h"
#include "minigames/dream_house/dream_house_role.h"
#include "minigames/offered_game.h"
#include "minigames/pipes/pipe_grid.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "tests/support/game.h"
#include "ui/page.h"
#include "world/models/model_manager.h"

using engine::Input;

namespace {

// Plays as a visitor of the map does: by taps alone, from the marker to the payment.
class Puzzles : public testing::Test {
 protected:
  Puzzles() {
    game_.EnterMap();
    game_.Step(3);
  }

  // Puts a marker 30 units before the camera and taps where its first child appears on the screen.
  // The position is worked out anew for each try, up to five times, until the window opens.
  void Offer(int kind) {
    const Ref<Object> eye = engine::Camera::Main()->object();
    const Ref<Object> marker = ModelManager::Instance->CreatTips(eye->Position() + eye->Forward() * 30.f,
                                                                 TipsType::SmallGame, "bar", std::to_string(kind));
    // The map may be moving: it shows a new player where to tap.
    for (int tries = 0; tries < 5 && !Page::IsOpen("smallgamewindow"); ++tries) {
      game_.Step(0.5f);
      TapAt(Vec2(engine::Camera::Main()->WorldToScreen(marker->Child(0)->Position())));
      game_.Step(0.5f);
    }
    Destroy(marker);
    game_.Step(1);
  }
  void Play(int kind) {
    Offer(kind);
    game_.Tap("PlayButton");
    game_.Step(1);
  }
  // The last page comes, and what the server pays when it is closed; guests pay a little meanwhile.
  void EndsWith(const std::string& page, int reward) {
    // A failed ASSERT leaves only this helper; the test that called it goes on.
    ASSERT_TRUE(game_.Await([&] { return Page::IsOpen(page); })) << "no " << page;
    game_.Step(1);
    EXPECT_NE(game_.Text("Description"), "");
    const std::shared_ptr<MapData> map = GlobalDataManater::Instance().GetCurMapData();
    const float before = map->CashNum;
    game_.Tap("ConfirmButton");
    EXPECT_TRUE(game_.Await([&] { return !Page::IsOpen(page); }));
    game_.Step(3);  // it flies to its counter
    // With 120 expected, 20 to 220 will do. That leaves room for the guests, but no payment at all
    // or a double one, 240, would still fail.
    EXPECT_NEAR(map->CashNum - before, reward, 100);
  }

  // In the dream house, once the one who is locked in stands still.
  void Pull(const std::string& pin) {
    const auto hero = engine::FindFirst<DreamHousePlayer>();
    // Also ends when his fate is decided, since he may then never stand still again.
    ASSERT_TRUE(game_.Await([&] { return hero->Waits() || hero->fate != DreamHousePlayer::Fate::Open; }, 20));
    game_.Step(1);
    const auto picture = Find("Image_game")->Get<engine::Rect>();
    const auto eye = Find("Baozugong")->Parent()->GetInChildren<engine::Camera>();
    const Vec3 seen = eye->WorldToScreen(Find(pin)->Get<engine::Collider>()->WorldBounds().Center());
    const engine::Area area = picture->Area();
    // The house is drawn by a camera of its own into a picture on the page, so the pin's pixel is
    // turned into a share of that picture first. Pixel 300 of 400 is 0.75; in a picture that
    // begins at -200 and is 800 wide, this gives 400, which then becomes a point on the screen.
    const Vec2 share = Vec2(seen) / Vec2(eye->PixelWidth(), eye->PixelHeight());
    const Vec2 at = engine::Canvas::LocalToScreen(area.min + share * area.Size(), picture);
    TapAt(at);
  }
  void TapAt(Vec2 screen) {
    // Press and release get a step each, so that the game sees them one after the other.
    for (const bool down : {true, false}) {
      Input::FeedPointer(0, down, screen);
      game_.Step(0.05f);
    }
  }

  support::Game game_;
};

}  // namespace

TEST_F(Puzzles, PipesAreMendedLevelByLevel) {
  // The order in which the game hands out the levels. With a wrong id the grid below would differ
  // from the one on the page, and its hints would not mend that.
  for (const char* id : {"2", "1", "3", "5", "4"}) {
    SCOPED_TRACE(std::string("level ") + id);
    const Row level("PipeLevel", id);
    Play(OfferedGame::Pipes);
    PipeGrid grid(level.List("cells"), level.Text("solved"));
    while (!grid.Joined()) {
      // The hint comes from the test's own copy, so none is bought. Both grids are turned alike;
      // the widgets count from 1, so cell 0 is Grid#1.
      const int cell = grid.Hint();
      grid.Turn(cell);
      game_.Tap("Grid#" + std::to_string(cell + 1));
    }
    EndsWith("CompleteTheMiniGame", 2 * OfferedGame(OfferedGame::Pipes, std::stoi(id)).Pay("money"));
  }
}

TEST_F(Puzzles, PipesCanBeLeftToAHelperOrPaidFor) {
  Offer(OfferedGame::Pipes);
  game_.Tap("HelpButton");
  EndsWith("PleaseForeignAidWindow", 120);

  Play(OfferedGame::Pipes);
  game_.Tap("repairpipesgame/Panel/closeBtn");
  EndsWith("PleaseForeignAidWindow", 120);

  // Five hints and no more; then the solution.
  Play(OfferedGame::Pipes);
  // Empties the list of requests, so that only those from here on are compared.
  game_.Sent();
  for (int hint = 1; hint <= 6; ++hint) {
    game_.Tap("TipButton");
    game_.Step(1);
  }
  game_.Tap("SkipButton");
  std::vector<std::string> sent = game_.Sent();
  // Other requests go out meanwhile. What remains must be five hints, although the button was
  // tapped six times, and one request for the solution.
  std::erase_if(sent, [](const std::string& request) { return !request.starts_with("7098"); });
  EXPECT_THAT(sent,
              testing::ElementsAre("7098 1 1 2", "7098 1 1 2", "7098 1 1 2", "7098 1 1 2", "7098 1 1 2", "7098 2 1 2"));
  EndsWith("CompleteTheMiniGame", 600);
  EXPECT_EQ(GlobalDataManater::Instance().m_diamondNum, 90);
}

// What the witness has drawn leads to one of the six.
TEST_F(Puzzles, TheSpyIsWhoTheWitnessHasDrawn) {
  // The last two characters of the portrait's name are the row in the Spy table: a name that ends
  // in 07 leads to row 7. Its model is then looked for among the six figures; -1 means that none
  // has it.
  const auto spy = [] {
    const auto face = Find("SeizeSpyGame/Panel/Inside/Portrait")->Get<engine::Image>()->Sprite();
    const std::string model = Row("Spy", std::stoi(face->Name().substr(face->Name().size() - 2))).Text("model");
    for (int i = 0; i < 6; ++i)
      if (Find("SpyStage/SpyGroup")->Child(i)->Child(0)->Name() == model) return i;
    return -1;
  };
  // From the second place, which one stands before at first, to another one.
  const auto accuse = [&](int at) {
    ASSERT_GE(at, 0);
    // Place 4 takes three taps to the right, place 1 none, and place 0 one tap to the left.
    for (int from = 1; from < at; ++from) game_.Tap("RightBtn");
    if (at == 0) game_.Tap("LeftBtn");
    game_.Tap("IsSeizeBtn");
    game_.Step(0.5f);
  };

  Play(OfferedGame::Spy);
  // The neighbour of the spy is innocent; after the last place, 5, comes 0.
  accuse((spy() + 1) % 6);
  game_.Tap("AgainBtn");
  accuse(spy());
  game_.Tap("SeizeSpyGame/Panel/closeBtn");  // who has won can't lose any more
  EndsWith("CompleteTheMiniGame", 800);

  Play(OfferedGame::Spy);
  // Four wrong accusations are possible: the counter shows 3, 2, 1 and 0 after them, and at 0
  // there is no other try.
  for (int tries = 3; tries >= 0; --tries) {
    accuse((spy() + 1) % 6);
    EXPECT_EQ(game_.Text("ResidueCount"), "当前剩余次数：" + std::to_string(tries));
    EXPECT_EQ(Find("AgainBtn")->Get<engine::Button>()->Interactable(), tries > 0);
    if (tries > 0) game_.Tap("AgainBtn");
  }
  game_.Tap("ExitBtn");
  EndsWith("PleaseForeignAidWindow", 300);
}

TEST_F(Puzzles, EveryHouseHasAWayOutAndAWayToFail) {
  struct House {
    std::vector<std::string> out, caught;
  };
  const House houses[] = {
      {{"Plank", "Gate"}, {"Gate"}},
      {{"UnderTheThief", "UnderHim", "AboveTheGift"}, {"UnderHim"}},
      {{"FirstGate", "UnderTheAnvil", "SecondGate", "AboveTheGift"}, {"FirstGate", "SecondGate"}},
  };
  // Runs on through both rounds, since the houses come again from the first after the third. While
  // winning it is also the measure of the pay: the second house gives 4 diamonds and 2000 in
  // money.
  int level = 0;
  for (const bool wins : {true, false}) {
    for (const House& house : houses) {
      SCOPED_TRACE(fmt::format("house {}, {}", level % 3 + 1, wins ? "out" : "caught"));
      const int diamonds = GlobalDataManater::Instance().m_diamondNum;
      Play(OfferedGame::House);
      for (const std::string& pin : wins ? house.out : house.caught) Pull(pin);
      const int pay = ++level;
      if (wins) {
        ASSERT_TRUE(game_.Await([&] { return game_.Text("Image_diamond") == std::to_string(2 * pay); }, 20));
        EndsWith("CompleteTheMiniGame", 1000 * pay);
        EXPECT_EQ(GlobalDataManater::Instance().m_diamondNum - diamonds, 2 * pay);
      } else {
        EndsWith("PleaseForeignAidWindow", 200);
      }
    }
  }
}

TEST_F(Puzzles, ARewardAskedForWhenTheLineBreaksIsPaidOnce) {
  Play(OfferedGame::Pipes);
  game_.Tap("repairpipesgame/Panel/closeBtn");
  ASSERT_TRUE(game_.Await([] { return Page::IsOpen("PleaseForeignAidWindow"); }));
  game_.Step(1);
  const std::shared_ptr<MapData> map = GlobalDataManater::Instance().GetCurMapData();
  const float before = map->CashNum;
  game_.Tap("ConfirmButton");
  // The server goes away right after the reward was asked for, so the request may have to be made
  // again after the new connection.
  game_.real().Stop();
  ASSERT_TRUE(game_.Await([] { return static_cast<bool>(Find("MessageBox(Clone)")); }));
  game_.real().Start();
  game_.Tap("MessageBox(Clone)/Button_ok");
  ASSERT_TRUE(game_.Await([] { return !Page::IsOpen("PleaseForeignAidWindow"); }));
  game_.Step(5);
  EXPECT_NEAR(map->CashNum - before, 120, 100);
}

TEST_F(Puzzles, AHouseCanBePaidForAndAsksWhoWouldLeaveItsDiamonds) {
  // A reference, so it shows the present number at each check.
  const int& diamonds = GlobalDataManater::Instance().m_diamondNum;
  Play(OfferedGame::House);
  game_.Tap("Button_auto");
  EndsWith("CompleteTheMiniGame", 1000);
  EXPECT_EQ(diamonds, 100 - 10 + 2);

  Play(OfferedGame::House);
  for (const char* pin : {"UnderTheThief", "UnderHim", "AboveTheGift"}) Pull(pin);
  // He has the gift but is not out yet. Who quits now gets money only, and the diamonds stay at
  // 92.
  ASSERT_TRUE(game_.Await([] { return engine::FindFirst<DreamHousePlayer>()->hasGift; }));
  game_.Tap("DreamHouseWindow/Panel/closeBtn");
  game_.Step(5);  // nobody walks on meanwhile
  game_.Tap("Button_quit");
  EndsWith("PleaseForeignAidWindow", 400);
  EXPECT_EQ(diamonds, 92);
}
