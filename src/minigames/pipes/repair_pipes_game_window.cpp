/*
 * Shows the pipe puzzle and keeps the pictures in step with the grid, which holds the real state.
 * A tap turns the cell in the grid first, then its picture, then the colours of the water, and
 * ends the game once all tubs are served. Hints and the whole solution are asked of the server and
 * shown only when granted. Win sets over_, which stops further turns and keeps the buttons from
 * coming back to life.
 */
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
#include "player/requests.h"
#include "rules/cost.h"
#include "rules/protocol.h"
#include "ui/finger.h"
#include "ui/main_screen/money.h"
#include "ui/page.h"
#include "ui/play_effect.h"

using engine::Tween;

namespace {

constexpr int kMostHints = 5;
// By PipeGrid::Water. A tub that waits for its water is pale.
constexpr Color kWater[] = {{1, 1, 1, 1}, {1, 0.8f, 0.15f, 1}, {0.3f, 0.72f, 1, 1}};
constexpr Color kPale[] = {{1, 1, 1, 1}, {1, 0.94f, 0.7f, 1}, {0.76f, 0.91f, 1, 1}};
// Indexed by piece, so a cell may hold two pieces at most.
constexpr const char* kPieces[] = {"First", "Second"};  // pictures of a cell

PipeGrid LevelGrid(int level) {
  const Row row("PipeLevel", level);
  return {row.List("cells"), row.Text("solved")};
}

// The piece's picture, and how it is turned there when the piece isn't.
struct Drawn {
  const char* sprite = "";
  int quarters = 0;
};
Drawn Draw(PipeGrid::Kind kind, const PipeGrid::Piece& piece) {
  // Finds the open side whose neighbour anticlockwise is closed, where the shape begins: 1 for a
  // bend open right and down, 3 for one open left and up, as 0 follows 3.
  int first = 0;
  while (first < 4 && !(piece.Open(first, 0) && !piece.Open(first + 3, 0))) ++first;
  switch (kind) {
    case PipeGrid::Kind::Tap:
      return {"pipe_head", first};
    case PipeGrid::Kind::Tub:
      return {"pipe_tail", first};
    case PipeGrid::Kind::Pipe:
      // With the side opposite the first one open too, the pipe runs straight through.
      return {piece.Open(first + 2, 0) ? "pipe_straight" : "pipe_bend", first};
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
    Text("Reward", "+" + std::to_string(2 * game_.Pay("money")));
    Text("TipPrice", std::to_string(TipPrice()));
    Text("SkipPrice", std::to_string(SkipPrice()));
    ShowHints(0);
    // Comes before ShowWater, which tints the pictures of the cells listed here.
    ShowPieces();
    ShowWater();
    On("Msg_SmallGame_RepairPipesGame_Hint", [this](const Values& args) { ShowHints(args.at(1).As<int>()); });
    Click("TipButton", [this] { BuyHint(); });
    Click("SkipButton", [this] { BuySolution(); });
    // During the second between Win and the end, closing the page still counts as solved.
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
      const std::vector<PipeGrid::Piece>& pieces = grid_[cell].pieces;
      for (size_t i = 0; i < pieces.size(); ++i) {
        const Drawn drawn = Draw(grid_[cell].kind, pieces[i]);
        // Both layers get the same pictures. The Pipe layer is later turned as the cell stands,
        // the Hint layer is turned below as in the solution, so the hint shows the right position
        // over the pipe.
        for (const std::string layer : {"Pipe/", "Hint/"}) {
          row.Show(layer + kPieces[i]);
          row.Picture(layer + kPieces[i], drawn.sprite);
          // Quarters run clockwise and angles anticlockwise, hence the minus. The layer's own turn
          // adds to this one: a bend drawn at -90 in a layer at -90 lies at -180.
          row.Named(layer + kPieces[i])->SetLocalEuler({0, 0, -90.f * static_cast<float>(drawn.quarters)});
        }
      }
      row.Named("Hint")->SetLocalEuler({0, 0, -90.f * static_cast<float>(grid_[cell].solved)});
      // Taps and tubs take no clicks, just as the grid refuses to turn them.
      if (grid_[cell].kind == PipeGrid::Kind::Pipe) row.Click("", [this, cell] { Turn(cell); });
    });
  }

  void Turn(int cell) {
    if (over_) return;
    grid_.Turn(cell);
    TurnPicture(cell);
    HideHint();
    ShowWater();
    // Any position that serves all tubs wins, even if it differs from the one in the table.
    if (grid_.Joined()) Win();
  }

  void HideHint() {
    for (int i = 0; i < PipeGrid::kCells; ++i)
      for (const char* part : {"Frame", "Hint"}) Widgets(CellAt(i)).Show(part, false);
  }

  void TurnPicture(int cell) {
    const Ref<Object> pipe = Widgets(CellAt(cell)).Named("Pipe");
    // A quick second tap comes before the 0.12 s are over; the old turn must not pull against the
    // new one.
    engine::KillTweens(pipe);
    Tween::Rotate(pipe, {0, 0, -90.f * static_cast<float>(grid_[cell].turned)}, 0.12f);
  }

  void ShowWater() {
    for (int i = 0; i < PipeGrid::kCells; ++i) {
      const std::vector<PipeGrid::Piece>& pieces = grid_[i].pieces;
      for (size_t piece = 0; piece < pieces.size(); ++piece) {
        const auto water = static_cast<size_t>(pieces[piece].water), own = static_cast<size_t>(grid_[i].own);
        // Dry pieces are tinted by the cell's own water: pale yellow for a waiting yellow tub,
        // white for a plain pipe.
        Widgets(CellAt(i)).Tint(std::string("Pipe/") + kPieces[piece], water == 0 ? kPale[own] : kWater[water]);
      }
    }
  }

  void ShowHints(int used) {
    Text("TipCount", FillIn(UIText("ConsumeDiamonds"), {std::to_string(used), std::to_string(kMostHints)}));
    // The count may arrive after the win, and must not enable the button again.
    Enable("TipButton", used < kMostHints && !over_);
  }

  void BuyHint() {
    // Checked against the money on show, so that a player who is short gets a message and no
    // request is sent.
    if (ShownMoney(Money::Cash) < TipPrice()) return Fire("Msg_Tips", {UIText("InsufficientBillsTips")});
    Ask("1", [this] {
      HideHint();
      // When each cell on the way already stands right, Hint gives -1 and no cell is marked.
      if (const int cell = grid_.Hint(); cell >= 0) {
        Widgets(CellAt(cell)).Show("Frame");
        Widgets(CellAt(cell)).Show("Hint");
      }
    });
  }
  void BuySolution() {
    if (ShownMoney(Money::Diamonds) < SkipPrice()) return Fire("Msg_Tips", {UIText("InsufficientDiamondTips")});
    Ask("2", [this] {
      // The player may have solved it by hand while the answer was on its way; Win must not run
      // twice.
      if (over_) return;
      grid_.Solve();
      for (int i = 0; i < PipeGrid::kCells; ++i) TurnPicture(i);
      ShowWater();
      Win();
    });
  }
  // Runs then only if the server grants the request. Hint and solution share one message, so while
  // either is awaited the other can't be bought.
  void Ask(const char* what, Call then) {
    if (Awaiting(SocketMessage::Net_RepairPipesHint)) return;
    Send(game_.Request(SocketMessage::Net_RepairPipesHint, what), this, [then = std::move(then)](bool granted) {
      if (granted) then();
    });
  }

  // Shows where to begin; the finger comes in a new player's resort only.
  void PointAtFirst() {
    const int cell = grid_.Hint();
    // He may have solved it within the half second before this is called.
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
    // A wave through the cells: the last, 24, starts after 0.72 s and is done at 0.97 s, just
    // before the page closes.
    for (int i = 0; i < PipeGrid::kCells; ++i)
      Tween::PunchScale(CellAt(i), Vec3(0.3f), 0.25f, 4).Delay(0.03f * static_cast<float>(i));
    Later(1, [this] { EndGame(game_, true); });
  }

  OfferedGame game_{OfferedGame::Pipes, 1};
  PipeGrid grid_{{}, ""};
  bool over_ = false;  // solved, by the player or for diamonds
};
ENGINE_COMPONENT(RepairPipesGameWindow);
