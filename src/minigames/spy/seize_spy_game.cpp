/*
 * Runs a game of picking the drawn suspect out of a row. LineUp deals the suspects and chooses the
 * spy, Look moves the view by button or swipe, and Accuse compares at_ with spy_. A wrong guess
 * offers a new line-up while tries remain; a right one leads through Catch to End. choosing_ gates
 * arrows, swipes and the accusing button between those steps.
 */
#include <algorithm>

#include "engine/input/input.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/random.h"
#include "engine/ui.h"
#include "frame/sound/audio_mannager.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/row.h"
#include "frame/tables/short_text.h"
#include "minigames/offered_game.h"
#include "ui/page.h"
#include "ui/stage.h"

using engine::Input;
using engine::Tween;

namespace {

constexpr int kSuspects = 6;
constexpr float kSwipe = 100;  // units of the interface
constexpr const char* kWaiting[] = {"stand", "look_around", "look_at_watch", "stamp"};

void Play(const Ref<Object>& figure, const char* motion) { figure->Get<engine::Animator>()->Play(motion); }

}  // namespace

// Six suspects in a row, one of whom a witness has drawn. Given: kind and level of the game.
class SeizeSpyGame final : public Page {
 public:
  void OnStart() override {
    game_ = OfferedGame(Given<int>(0), Given<int>(1));
    stage_ = Stage::In(Named("Row"), "SpyStage");
    Click("LeftBtn", [this] { Look(at_ - 1); });
    Click("RightBtn", [this] { Look(at_ + 1); });
    Click("IsSeizeBtn", [this] { Accuse(); });
    // The try is spent here, not at the wrong guess. From 3, the fourth wrong guess shows 0 left
    // and disables the button.
    Click("AgainBtn", [this] {
      --tries_;
      LineUp();
    });
    for (const char* way_out : {"ExitBtn", "closeBtn"}) Click(way_out, [this] { End(); });
    LineUp();
  }

  void OnFrame() override {
    const Ref<engine::Rect> row = Named("Row")->Get<engine::Rect>();
    const Vec2 pointer = engine::Canvas::ScreenToLocal(Input::PointerPosition(), row);
    // A press outside the row is marked with kNowhere, so its release can't count as a swipe.
    if (Input::PointerDown()) pressed_ = row->Area().Contains(pointer) ? pointer.x : kNowhere;
    if (!Input::PointerUp() || pressed_ == kNowhere || !choosing_) return;
    // Dragging left brings the next suspect: pressed at 50 and released at -70 gives -120, which
    // passes the limit of 100.
    if (const float way = pointer.x - pressed_; std::abs(way) >= kSwipe) Look(way < 0 ? at_ + 1 : at_ - 1);
  }

 private:
  static constexpr float kNowhere = 1e9f;

  Ref<Object> Place(int at) const { return stage_->Named("SpyGroup")->Child(at); }
  Ref<Object> Suspect(int at) const { return Place(at)->Child(0); }

  void LineUp() {
    // The table needs at least six rows, or at() throws. Shuffling all of them varies the faces as
    // well as their places.
    std::vector<Row> faces = Rows("Spy");
    std::ranges::shuffle(faces, engine::Random::Source());
    spy_ = engine::Random::Int(0, kSuspects);
    face_ = faces.at(static_cast<size_t>(spy_));
    for (int i = 0; i < kSuspects; ++i) {
      Place(i)->DestroyChildren();
      stage_->Put(faces.at(static_cast<size_t>(i)).Text("model"), Place(i)->Name());
      Play(Suspect(i), kWaiting[engine::Random::Int(0, std::size(kWaiting))]);
    }
    // Picture names have at least two digits: Id "3" gives "03", while "12" stays as it is.
    Picture("Portrait", "casino_zjd_tuya" + std::string(face_.Id().size() < 2, '0') + face_.Id());
    Choosing(true);
    Show("SeizeLose", false);
    Look(1);
  }

  void Choosing(bool on) {
    choosing_ = on;
    Show("IsSeizeBtn", on);
    ShowArrows();
  }
  void ShowArrows() {
    Show("LeftBtn", choosing_ && at_ > 0);
    Show("RightBtn", choosing_ && at_ < kSuspects - 1);
  }

  // Ignores places beyond either end, so callers may pass at_ - 1 or at_ + 1 unchecked.
  void Look(int at) {
    if (at < 0 || at >= kSuspects) return;
    at_ = at;
    const Ref<Object> eye = stage_->Named("Eye");
    // Ends a move still under way, so that two quick steps don't pull the eye to different places.
    engine::KillTweens(eye);
    Tween::MoveLocalX(eye, Place(at)->LocalPosition().x, 0.25f);
    ShowArrows();
  }

  void Accuse() {
    Choosing(false);
    if (at_ == spy_) return Catch();
    Play(Suspect(at_), "shake_head");
    AudioMannager::Instance().PlaySound("game02_jingbao");
    Text("ResidueCount", FillIn(UIText("SpyTriesLeft"), {std::to_string(tries_)}));
    Enable("AgainBtn", tries_ > 0);
    Show("SeizeLose");
  }

  void Catch() {
    // Set before the delay, because End takes both the sound and the game's result from it.
    caught_ = true;
    Play(Suspect(at_), "cuffed");
    stage_->Put("spy_cuffs", Suspect(at_)->Name());
    AudioMannager::Instance().PlaySound("game02_shoukao");
    const std::string name = LocalizationManager::Instance().GetExcelValue("Spy", "id", face_.Id());
    Text("SeizeWin", FillIn(UIText("SpyCaught"), {name}));
    Show("SeizeWin");
    Later(2.5f, [this] { End(); });
  }

  void End() {
    AudioMannager::Instance().PlaySound(caught_ ? "game02_chenggong" : "game02_shibai");
    EndGame(game_, caught_);
  }

  OfferedGame game_{OfferedGame::Spy, 1};
  Ref<Stage> stage_;
  Row face_;              // of the spy: a row of the table
  int spy_ = 0, at_ = 1;  // places in the row: the spy's, and the one before us
  int tries_ = 3;         // left after the present one
  float pressed_ = kNowhere;
  bool choosing_ = true, caught_ = false;
};
ENGINE_COMPONENT(SeizeSpyGame);
