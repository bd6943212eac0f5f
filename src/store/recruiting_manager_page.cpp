/*
 * Leafs through the managers on a stage: place_ picks the one shown, Go moves the stage's Visitor
 * to the next office, and ShowManager fills in the texts and starts the board anew. Hire gives no
 * answer here; OnFrame compares hired_ with the manager's real state and sets off the cheer when
 * it changes. While the page stands fully open the map is cut from the main camera's view, and
 * OnDestroy brings it back.
 */
#include <optional>

#include "engine/drawing/camera.h"
#include "engine/motion/tween.h"
#include "engine/ui.h"
#include "engine/utf8.h"
#include "store/general_manager.h"
#include "store/manager_control.h"
#include "ui/main_screen/main_button.h"
#include "ui/page.h"
#include "ui/page_frame.h"
#include "ui/stage.h"

namespace {

constexpr int kLast = std::size(kAllManagers) - 1;
constexpr float kMoveSeconds = 0.3f;
constexpr float kLetterSeconds = 0.05f;
constexpr float kWide = 1500;     // units of a screen with room beside the manager
constexpr float kAside = -0.62f;  // metres
constexpr const char* kBoard[] = {"name", "skill", "school", "exp"};

const MainButton kButton("HandlerButton", {.page = "recruitingManagerPage"});

}  // namespace

// The general managers, one at a time, each in an office of their own.
class RecruitingManagerPage final : public Page {
 public:
  void OnStart() override {
    stage_ = Stage::In(Named("Camera"), "ManagerStage");
    Click("closeBtn", [this] { Close(); });
    Click("leftButton", [this] { Go(-1); });
    Click("rightButton", [this] { Go(1); });
    ShowWhile("leftButton", [this] { return place_ > 0; });
    ShowWhile("rightButton", [this] { return place_ < kLast; });
    Click("EmployButton", [this] { Shown().Hire(); });
    LiveText("costText", [this] { return Shown().Price(); });
    EnableWhile("EmployButton", [this] { return !hired_; });
    MakeRoom();
    ShowManager();
  }

  void OnFrame() override {
    MakeRoom();
    // hired_ was read when the manager came up, so one hired long ago gets no cheer, and a new one
    // gets a single cheer.
    if (!hired_ && Shown().Hired()) Celebrate();
    const Ref<PageFrame> frame = Get<PageFrame>();
    // The map stays drawn during the opening and closing, when it may show around the page.
    HideMap(!frame->Opening() && !frame->Closing());
  }

  void OnDestroy() override { HideMap(false); }

 private:
  GeneralManager Shown() const { return GeneralManager(kAllManagers[place_]); }
  // Offices count from 1: place_ 0 is "Office1".
  Ref<Object> Office() const { return stage_->Named("Office" + std::to_string(place_ + 1)); }

  // On an upright screen the manager stands aside, as the board needs half of the width.
  void MakeRoom() {
    const bool wide = engine::Canvas::SizeFor(engine::Canvas::kReference).x > kWide;
    // wide_ begins empty, which equals neither value, so the first call lays out the page and
    // later ones act on a change.
    if (std::exchange(wide_, wide) == wide) return;
    const Vec3 eye = stage_->Named("Eye")->LocalPosition();
    stage_->Named("Eye")->SetLocalPosition({wide ? 0 : kAside, eye.y, eye.z});
    const Ref<engine::Rect> board = Named("informationBoardTf")->Get<engine::Rect>();
    board->SetAnchoredPosition({wide ? 500 : 268, board->AnchoredPosition().y});
  }

  void ShowManager() {
    const GeneralManager manager = Shown();
    hired_ = manager.Hired();
    for (const char* what : {"slogan", "title", "name", "des"}) Text(what, manager.Says(what));
    Picture("managerIco", manager.Picture());
    StartTask(typing_, Type());
  }

  void Go(int step) {
    const int next = place_ + step;
    // A tap during a move is dropped, so two moves don't pull at the Visitor together.
    if (next < 0 || next > kLast || Time::Now() < moves_until_) return;
    place_ = next;
    moves_until_ = Time::Now() + kMoveSeconds;
    engine::Tween::MoveLocal(stage_->Named("Visitor"), Office()->LocalPosition(), kMoveSeconds);
    ShowManager();
  }

  // The board tells about the manager, letter by letter.
  Task Type() {
    const Widgets board(Named("informationBoardTf"));
    board.Show("", false);
    for (const char* line : kBoard) board.Text(line, "");
    co_await Seconds(0.2f);
    board.Show("");
    co_await Seconds(0.2f);
    for (size_t line = 0; line < std::size(kBoard); ++line) {
      const std::string text = Shown().Says(kBoard[line]);
      // Counts characters, not bytes, so that a longer UTF-8 character isn't cut in two. "Ann"
      // comes as "A", "An", "Ann".
      for (size_t shown = 1; shown <= engine::CountCharacters(text); ++shown) {
        co_await Seconds(kLetterSeconds);
        board.Text(kBoard[line], std::string(engine::FirstCharacters(text, shown)));
      }
    }
  }

  void Celebrate() {
    hired_ = true;
    // Stopped before the board is hidden, since the task shows it again after its first pause.
    StopTask(typing_);
    Show("informationBoardTf", false);
    Office()->GetInChildren<ManagerControl>()->SetCurAnimatorPlay();
  }

  // The page covers it: it needn't be drawn.
  static void HideMap(bool hidden) {
    constexpr float kFar = 1000;
    if (const Ref<engine::Camera> camera = engine::Camera::Main()) camera->SetFar(hidden ? 1 : kFar);
  }

  int place_ = 0;  // of the one that is shown, among them all
  std::optional<bool> wide_;
  bool hired_ = false;
  double moves_until_ = 0;
  engine::TaskId typing_;
  Ref<Stage> stage_;
};
ENGINE_COMPONENT(RecruitingManagerPage);
