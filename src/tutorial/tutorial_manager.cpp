/*
 * Starts lessons when messages tell that their moment has come, and tidies up after them. The
 * first lesson goes through TeachFirst to Finish; later ones go through Begin and TeachLater to
 * Finish2, some after waiting in BeginOnMap. Lesson does the teaching itself. IsTutorial and
 * IsSecondTutorial are shared by all of them: Begin sets both, Clear resets both, and the waiting
 * tasks watch IsTutorial so that two lessons don't overlap.
 */
#include "tutorial/tutorial_manager.h"

#include <algorithm>

#include "engine/assets/settings.h"
#include "engine/input/input.h"
#include "frame/first_time.h"
#include "frame/reports.h"
#include "player/global_data_manater.h"
#include "tutorial/lesson.h"
#include "tutorial/speech.h"
#include "tutorial/spotlight.h"
#include "ui/finger.h"
#include "ui/main_screen/service_up_manage.h"
#include "ui/page.h"
#include "ui/page_frame.h"
#include "world/camera_controller.h"
#include "world/scene_helper.h"

ENGINE_COMPONENT(TutorialManager);

namespace {

bool Free() { return !TutorialManager::IsTutorial && Player().IsFirstMap(); }
bool OnMap() { return ServiceUpManage::instance->isKeyDown && !PageFrame::Any(); }

}  // namespace

void TutorialManager::OnStart() {
  // Nothing can be tapped while the map still loads; the lesson starts with the message below.
  if (FirstLesson()) Spotlight::Cover();
  On("Msg_LoadingMapFinish", [this](const Values&) {
    if (FirstLesson()) StartTask(lesson_, TeachFirst());
  });
  // Has a task of its own, so that waiting for the map doesn't occupy lesson_.
  On("Msg_TutorialStartOxygen", [this](const Values&) { StartTask(oxygen_, BeginOnMap("100", 1, "UpgradeOxygen")); });
  On("Msg_TutorialStartServer", [this](const Values&) { StartTask(hostess_, BeginOnMap("200", 2, "ServerTutorial")); });
  On("Msg_TutorialRouletteStart", [this](const Values&) { Begin("300", 1); });
  On("Msg_TutorialRouletteClose", [this](const Values&) {
    // The lesson is cut off before it can reach Finish2, so the tidying has to happen here.
    StopTask(lesson_);
    engine::Settings::SetInt("Tutorial", 1);
    Clear();
    Lesson::ProgressTo(SavePoint::Roulette);
  });
  On("Msg_TutorialStartCard", [this](const Values&) { StartTask(cards_, PointAtCards()); });
  On("Msg_TutorialOpenCardPage", [this](const Values&) {
    if (Free()) Begin("401", 0, "CardTutorial");
  });
  On("Msg_TutorialOpenCardShop", [this](const Values&) { Begin("403", 0, "CardTutorial"); });
  On("Msg_TutorialFirstBus", [this](const Values& args) {
    CameraController::Instance->SetFollow(args.at(0).As<Ref<Object>>(), 0);
    follows_ = true;
  });
  On("Msg_TutorialFirstBusArrive", [](const Values&) { CameraController::Instance->SetFollow({}, 0); });
}

void TutorialManager::OnFrame() {
  if (follows_ && engine::Input::PointerDown()) {
    // One tap frees the camera for good, until another bus is announced.
    follows_ = false;
    CameraController::Instance->SetFollow({}, 0);
  }
}

// A first lesson goes on in the next map scene, a later one is over.
void TutorialManager::OnDestroy() {
  // The flags outlive the scene. Left set, they would keep Free() false and so block later
  // lessons.
  if (IsSecondTutorial) IsTutorial = IsSecondTutorial = false;
}

// What the player does on a page, or learns already, comes first.
Task TutorialManager::BeginOnMap(std::string step, float seconds, std::string learnt) {
  co_await Until([] { return Free() && OnMap(); });
  // Asked after the wait, because the same thing may have been learnt in the meantime.
  if (!engine::Settings::Has(learnt)) Begin(std::move(step), seconds, std::move(learnt));
}

void TutorialManager::Begin(std::string step, float seconds, std::string learnt) {
  if (!EnableTutorial || FirstLesson()) return;
  Clear();  // of what another lesson or a hint has left
  // After Clear, which resets both, and before the delay, so that other waiting lessons hold back
  // from now on.
  IsTutorial = IsSecondTutorial = true;
  Spotlight::Cover();
  StartTask(lesson_, TeachLater(std::move(step), seconds, std::move(learnt)));
}

Task TutorialManager::TeachFirst() {
  static constexpr const char* kSteps[] = {"1", "1100", "1200", "1300", "-1"};  // by how far the player is
  // Keeps the index inside the table: 7 is taken as 4, a negative one as 0.
  const int index = std::clamp(Player().TutorialIndex, 0, 4);
  co_await Seconds(index > 0 ? 1.2f : 0.2f);
  co_await object()->GetOrAdd<Lesson>()->Teach(kSteps[index]);
  Finish();
}

Task TutorialManager::TeachLater(std::string step, float seconds, std::string learnt) {
  co_await Seconds(seconds);
  co_await object()->GetOrAdd<Lesson>()->Teach(std::move(step));
  // Made after the last step, so a lesson broken off earlier leaves no mark. The roulette lesson
  // passes no name and gets none here.
  if (!learnt.empty()) engine::Settings::SetInt(learnt, 1);
  Finish2();
}

Task TutorialManager::PointAtCards() {
  co_await Seconds(0.5f);
  co_await Until([] { return !IsTutorial && OnMap(); });  // there is one finger only
  if (engine::Settings::Has("CardTutorial")) co_return;   // the player was quicker
  ShowFinger(Find("CardButton"), false);
  // Ends, too, when the finger was hidden by something else, or else this would wait on for a page
  // that the player may not open.
  co_await Until([] { return Page::IsOpen("CardView") || !IsShowingFinger(); });
  HideFinger();
}

void TutorialManager::Finish() {
  engine::Settings::SetInt("Tutorial", 1);
  // Before the message goes out, so that its listeners find no lesson running.
  Clear();
  Lesson::ProgressTo(SavePoint::Finish);
  Fire("Msg_TutorialFinish");
  if (FirstTime("FinishTutorial")) AskForRating();
}

void TutorialManager::Finish2() {
  Clear();
  Fire("Msg_TutorialFinish2");
}

// Brings everything that a lesson may have changed back to normal, whichever step it stopped at.
// Begin relies on this as well, for what a hint has left.
void TutorialManager::Clear() {
  IsTutorial = IsSecondTutorial = false;
  ServiceUpManage::instance->isKeyDown = true;
  Speech::Close();
  Spotlight::Off();
  HideFinger();
  SceneHelper::Instance().SetRegionHighLight("", false);
  CameraController::Instance->SetFollow({}, 0);
}
