#include <algorithm>

#include "engine/motion/tween.h"
#include "engine/ui.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/sound/audio_mannager.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/row.h"
#include "frame/tables/short_text.h"
#include "minigames/offered_game.h"
#include "minigames/pipes/pipe_grid.h"
#include "net/socket_message.h"
#include "player/requests.h"
#include "rules/cost.h"
#include "ui/finger.h"
#include "ui/main_screen/money.h"
#include "ui/page.h"
#include "ui/play_effect.h"

using engine::Tween;

namespace {

constexpr int kMostHints = 5;
constexpr Color kDry{1, 1, 1, 1}, kYellow{1, 0.82f, 0.2f, 1}, kBlue{0.35f, 0.75f, 1, 1};

PipeGrid LevelGrid(int level) {
  const Row row("PipeLevel", level);
  return {row.List("cells"), row.Text("solved")};
}

// The piece's picture, and how it is turned there when the piece isn't.
struct Drawn {
  const char* sprite = "";
  int quarters = 0;
};
Drawn Draw(const PipeGrid::Cell& cell) {
  int first = 0;
  while (first < 4 && !(cell.OpenWhen(0, first) && !cell.OpenWhen(0, first + 3))) ++first;
  switch (cell.kind) {
    case PipeGrid::Kind::Tap:
      return {"pipe_head", first};
    case PipeGrid::Kind::Tub:
      return {"pipe_tail", first};
    case PipeGrid::Kind::Pipe:
      return {cell.OpenWhen(0, first + 2) ? "pipe_straight" : "pipe_bend", first};
    case PipeGrid::Kind::None:
      break;
  }
  return {};
}

}  // namespace

// Pipes to be turned until the water reaches every tub. Given: kind and level of the game.
class RepairPipesGameWindow final : public Page {
 public:
  void OnStart() override {
    game_ = OfferedGame(Given<int>(0), Given<int>(1));
    grid_ = LevelGrid(game_.level);
    water_ = Row("PipeLevel", game_.level).Int("color") == 1 ? kYellow : kBlue;
    Text("Reward", "+" + std::to_string(2 * game_.Pay("money")));
    Text("TipPrice", std::to_string(TipPrice()));
    Text("SkipPrice", std::to_string(SkipPrice()));
    ShowHints(0);
    ShowPieces();
    ShowWater();
    On("Msg_SmallGame_RepairPipesGame_Hint", [this](const Values& args) { ShowHints(args.at(1).As<int>()); });
    Click("TipButton", [this] { BuyHint(); });
    Click("SkipButton", [this] { BuySolution(); });
    Click("closeBtn", [this] { EndGame(game_, over_); });
    Later(0.5f, [this] { PointAtFirst(); });
  }

 private:
  static int TipPrice() { return Cost(cost::kPipeHint); }
  static int SkipPrice() { return Cost(cost::kSmallGameSolved); }
  Ref<Object> CellAt(int cell) const { return Named("Grid")->Child(cell); }

  void ShowPieces() {
    std::vector<int> cells(PipeGrid::kCells);
    std::generate(cells.begin(), cells.end(), [i = 0]() mutable { return i++; });
    List("Grid", "PipeCell", cells, [this](const Widgets& row, int cell) {
      const Drawn drawn = Draw(grid_[cell]);
      row.Show("Pipe", grid_[cell].kind != PipeGrid::Kind::None);
      if (grid_[cell].kind == PipeGrid::Kind::None) return;
      for (const char* picture : {"Pipe/Picture", "Hint/Picture"}) {
        row.Picture(picture, drawn.sprite);
        row.Named(picture)->SetLocalEuler({0, 0, -90.f * static_cast<float>(drawn.quarters)});
      }
      row.Named("Hint")->SetLocalEuler({0, 0, -90.f * static_cast<float>(grid_[cell].solved)});
      if (grid_[cell].kind == PipeGrid::Kind::Pipe) row.Click("", [this, cell] { Turn(cell); });
    });
  }

  void Turn(int cell) {
    if (over_) return;
    grid_.Turn(cell);
    TurnPicture(cell);
    HideHint();
    ShowWater();
    if (grid_.Joined()) Win();
  }

  void HideHint() {
    for (int i = 0; i < PipeGrid::kCells; ++i)
      for (const char* part : {"Frame", "Hint"}) Widgets(CellAt(i)).Show(part, false);
  }

  void TurnPicture(int cell) {
    const Ref<Object> pipe = Widgets(CellAt(cell)).Named("Pipe");
    engine::KillTweens(pipe);
    Tween::Rotate(pipe, {0, 0, -90.f * static_cast<float>(grid_[cell].turned)}, 0.12f);
  }

  void ShowWater() {
    for (int i = 0; i < PipeGrid::kCells; ++i) {
      const PipeGrid::Cell& cell = grid_[i];
      if (cell.kind != PipeGrid::Kind::None) Widgets(CellAt(i)).Tint("Pipe/Picture", cell.wet ? water_ : kDry);
    }
  }

  void ShowHints(int used) {
    Text("TipCount", FillIn(UIText("ConsumeDiamonds"), {std::to_string(used), std::to_string(kMostHints)}));
    Enable("TipButton", used < kMostHints && !over_);
  }

  void BuyHint() {
    if (ShownMoney(Money::Cash) < TipPrice()) return Fire("Msg_Tips", {UIText("InsufficientBillsTips")});
    Ask("1", [this] {
      HideHint();
      if (const int cell = grid_.Hint(); cell >= 0) {
        Widgets(CellAt(cell)).Show("Frame");
        Widgets(CellAt(cell)).Show("Hint");
      }
    });
  }
  void BuySolution() {
    if (ShownMoney(Money::Diamonds) < SkipPrice()) return Fire("Msg_Tips", {UIText("InsufficientDiamondTips")});
    Ask("2", [this] {
      if (over_) return;
      grid_.Solve();
      for (int i = 0; i < PipeGrid::kCells; ++i) TurnPicture(i);
      ShowWater();
      Win();
    });
  }
  void Ask(const char* what, Call then) {
    if (Awaiting(SocketMessage::Net_RepairPipesHint)) return;
    SendForReward(game_.Request(SocketMessage::Net_RepairPipesHint, what), this,
                  [then = std::move(then)](bool granted) {
                    if (granted) then();
                  });
  }

  // Shows where to begin; the finger comes in a new player's resort only.
  void PointAtFirst() {
    const int cell = grid_.Hint();
    if (cell < 0 || over_) return;
    Widgets(CellAt(cell)).Show("Frame");
    Pointing::ShowFinger(CellAt(cell));
  }

  void Win() {
    over_ = true;
    HideHint();
    Enable("TipButton", false);
    Enable("SkipButton", false);
    AudioMannager::Instance().PlaySound("game01_chenggong", false);
    PlayEffect("eff_xy_caidai", object(), 3);
    for (int i = 0; i < PipeGrid::kCells; ++i)
      Tween::PunchScale(CellAt(i), Vec3(0.3f), 0.25f, 4).Delay(0.03f * static_cast<float>(i));
    Later(1.4f, [this] { EndGame(game_, true); });
  }

  OfferedGame game_{OfferedGame::Pipes, 1};
  PipeGrid grid_{{}, ""};
  Color water_ = kBlue;
  bool over_ = false;  // solved, by the player or for diamonds
};
ENGINE_COMPONENT(RepairPipesGameWindow);
