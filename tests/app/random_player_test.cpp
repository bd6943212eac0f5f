/*
 * Feeds random taps, drags and connection losses into a game on each of six maps and stops at the
 * first action that brings an unexpected warning or a page that can't be closed. RandomPlayer
 * draws its actions from a seeded generator and notes them in done_, whose last entries go into
 * the failure messages. If all went well, the pages are closed and the client's money is compared
 * with the account that the server kept.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <random>

#include "engine/clock.h"
#include "engine/drawing/screen.h"
#include "engine/input/input.h"
#include "engine/json.h"
#include "engine/names.h"
#include "engine/outside.h"
#include "engine/ui.h"
#include "frame/message_box.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "tests/support/game.h"
#include "tests/support/kept_player.h"
#include "ui/page_frame.h"

using engine::Canvas;
using engine::Input;
using engine::Screen;
using support::Game;

namespace {

constexpr int kActions = 200;

// RANDOM_PLAYER_SEED and RANDOM_PLAYER_ACTIONS play another game, and a longer one.
int Setting(const char* name, int usual) {
  const char* text = std::getenv(name);
  // Text that is no number gives 0, which for the actions means that none is played.
  return text ? std::atoi(text) : usual;
}

// Climbs the parents until it meets the outer object or runs out of them. An object lies within
// itself, and nothing lies within an empty outer object, so TapButton tests for that case first.
bool Within(Ref<Object> object, Ref<Object> outer) {
  while (object && object != outer) object = object->Parent();
  return static_cast<bool>(object);
}

// Somebody who understands nothing and tries everything.
class RandomPlayer {
 public:
  RandomPlayer(Game& game, unsigned seed) : game_(game), random_(seed) {}

  void Act() {
    // Of 100 throws, 65 tap a button, 15 tap anywhere, 10 drag, 2 lose the connection, 2 close all
    // pages and 6 only wait.
    const int dice = Number(100);
    if (dice < 65) {
      TapButton(nullptr);
    } else if (dice < 80) {
      Tap(Anywhere());
    } else if (dice < 90) {
      Drag(Anywhere(), Anywhere());
    } else if (dice < 92) {
      LoseConnection();
    } else if (dice < 94) {
      CloseEverything();
    }
    // Waits 0 to 0.9 seconds, so that the next action may fall into the middle of an animation.
    game_.Step(static_cast<float>(Number(10)) / 10);
  }

  void CloseEverything() {
    // Each round works on the last page found: first its close button, then some button on it,
    // then a tap beside it. Forty rounds without success are a failure.
    for (int tries = 0; PageFrame::OpenCode() != 0 || !Closable().empty(); ++tries) {
      if (tries == 40) {
        ADD_FAILURE() << "can't be closed: " << Names() << "\n" << Done();
        return;
      }
      const auto pages = Closable();
      if (!pages.empty() && !TapButton(pages.back()->object(), "lose"))  // closeBtn, CloseButton
        if (!TapButton(pages.back()->object())) TapBeside();
      if (pages.empty()) TapBeside();
      game_.Step(1);
    }
  }

  // What it did last, the latest below.
  std::string Done() const {
    std::string text;
    // Begins at most 12 entries from the end: with 15 entries at index 3. The comparison keeps the
    // unsigned difference from going below zero.
    for (size_t i = done_.size() > 12 ? done_.size() - 12 : 0; i < done_.size(); ++i) text += done_[i] + "\n";
    return text;
  }

 private:
  // The remainder is taken directly because the standard fixes the numbers of mt19937 but not
  // those of its distributions, so a seed gives the same throws with each library. The bound must
  // be above 0.
  int Number(int below) { return static_cast<int>(random_() % static_cast<unsigned>(below)); }
  Vec2 Anywhere() {
    return {static_cast<float>(Number(Screen::Width())), static_cast<float>(Number(Screen::Height()))};
  }

  // Hints come and go by themselves.
  static std::vector<Ref<PageFrame>> Closable() {
    std::vector<Ref<PageFrame>> pages = engine::FindAll<PageFrame>();
    std::erase_if(pages, [](const Ref<PageFrame>& page) {
      // A page without a button counts as a hint and is left out, as is one that is already
      // closing.
      return page->Closing() || !page->object()->GetInChildren<engine::Button>();
    });
    return pages;
  }
  static std::string Names() {
    std::string names;
    for (const Ref<PageFrame>& page : Closable()) names += page->Name() + " ";
    return names;
  }

  void TapBeside() { Tap({static_cast<float>(Screen::Width()) * 0.5f, static_cast<float>(Screen::Height()) * 0.8f}); }
  // A drag with equal ends makes no moves, only a press and a release.
  void Tap(Vec2 at) { Drag(at, at); }
  void Drag(Vec2 from, Vec2 to) {
    done_.push_back(fmt::format("from {:.0f},{:.0f} to {:.0f},{:.0f}", from.x, from.y, to.x, to.y));
    Input::FeedPointer(0, true, from);
    // The step lets the game see the press in a frame of its own before it moves or ends.
    game_.Step(0.03f);
    for (int step = 1; from != to && step <= 5; ++step) {
      // Moves in fifths of the way: from 0 to 100 by way of 20, 40, 60 and 80.
      Input::FeedMove(from + (to - from) * (static_cast<float>(step) / 5));
      game_.Step(0.03f);
    }
    Input::FeedPointer(0, false, to);
    game_.Step(0.03f);
  }

  // One that a finger can reach; false when there is none.
  bool TapButton(Ref<Object> within, const std::string& name = "") {
    std::vector<std::pair<Ref<Object>, Vec2>> buttons;
    for (const Ref<engine::Button>& button : engine::FindAll<engine::Button>()) {
      const Ref<Object> object = button->object();
      const Ref<engine::Rect> rect = object->Get<engine::Rect>();
      if (!rect || (within && !Within(object, within)) || object->Name().find(name) == std::string::npos) continue;
      if (object->Name() == "Button_cancle") continue;  // ends the game
      const Vec2 at = Canvas::LocalToScreen(rect->Area().Center(), rect);
      const auto hit = engine::Pointer::HitAll(at);
      // A button counts only if the first thing hit at its centre is the button itself or a part
      // of it, so one that is covered is left out.
      if (!hit.empty() && Within(hit[0], object)) buttons.emplace_back(object, at);
    }
    if (buttons.empty()) return false;
    const auto& [object, at] = buttons[Number(static_cast<int>(buttons.size()))];
    done_.push_back(object->Path());
    Tap(at);
    return true;
  }

  void LoseConnection() {
    done_.emplace_back("server away");
    game_.real().Stop();
    // Waits 0 to 2 seconds, so the server may be back before the game has asked anything.
    game_.Step(static_cast<float>(Number(3)));
    if (Number(2) == 0) TapButton(nullptr);
    game_.real().Start();
    done_.emplace_back("server back");
    // The loss is over when time runs again and no question is open. The answer is given directly
    // and not by a tap, so a covered button can't hold it up.
    for (int tries = 0; engine::Time::Scale() == 0 || engine::FindFirst<MessageBox>(); ++tries) {
      if (tries == 20) {
        ADD_FAILURE() << "the connection stays lost\n" << Done();
        return;
      }
      if (const auto question = engine::FindFirst<MessageBox>()) question->OkCallback();
      game_.Step(1);
    }
  }

  Game& game_;
  std::mt19937 random_;
  std::vector<std::string> done_;
};

class EveryMap : public testing::TestWithParam<std::string> {};
INSTANTIATE_TEST_SUITE_P(, EveryMap, testing::Values("1", "2", "3", "4", "5", "101"),
                         [](const auto& info) { return info.param; });

TEST_P(EveryMap, BearsARandomPlayer) {
  Game game({.map = GetParam()});
  ASSERT_TRUE(game.Await("Msg_LoadingMapFinish"));
  RandomPlayer player(game, static_cast<unsigned>(Setting("RANDOM_PLAYER_SEED", 1)));
  const int actions = Setting("RANDOM_PLAYER_ACTIONS", kActions);
  for (int action = 0; action < actions && !testing::Test::HasFailure(); ++action) {
    player.Act();
    // The log is read after each action, so a warning is reported together with the actions that
    // led to it.
    for (const std::string& line : game.TakeLog(engine::LogLevel::Warning))
      if (!line.starts_with("Fire msg: msg has no receiver!")) ADD_FAILURE() << line << "\n" << player.Done();
  }
  // After a failure the pages may be stuck and the sums unsettled, so the final comparison is left
  // out.
  if (testing::Test::HasFailure()) return;
  player.CloseEverything();

  // The server knows all the money.
  ASSERT_TRUE(game.Await([] { return !engine::Outside::Due(); }));
  game.real().Stop();
  const GlobalDataManater& client = GlobalDataManater::Instance();
  const engine::Json account = support::KeptPlayer(game.folder());
  EXPECT_EQ(account.at("diamonds"), client.m_diamondNum) << player.Done();
  EXPECT_EQ(account.at("gold"), client.m_goldNum) << player.Done();
  for (const engine::Json& map : account.at("maps")) {
    const auto mine = client.GetMapData(map.at("i").get<std::string>());
    // The margin grows with the sum, since a fixed one would be too strict for large amounts: 5000
    // allows 0.015, and 5000000 allows 5.01.
    EXPECT_NEAR(map.at("g").get<double>(), mine->CashNum + mine->TempCash, 0.01 + map.at("g").get<double>() * 1e-6)
        << player.Done();
  }
}

}  // namespace
