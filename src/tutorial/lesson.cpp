/*
 * Teaches the game as a chain of rows from the table "Tutorial". Teach takes a row, Do runs the
 * method that kKinds holds for its type, and After follows nextId to the next one. The methods are
 * coroutines: many start to listen for a message, put a light or a finger on something, and wait
 * until the message comes or the wait is given up. BringGuest leaves its guest in guest_ for later
 * steps. Progress saves how far the player is; some steps call it themselves.
 */
#include "tutorial/lesson.h"

#include <algorithm>

#include "engine/log.h"
#include "facilities/area.h"
#include "facilities/facility_pages.h"
#include "frame/buses/hear.h"
#include "frame/pace.h"
#include "frame/reports.h"
#include "frame/sound/audio_mannager.h"
#include "frame/tables/cs_extensions.h"
#include "frame/tables/localization_manager.h"
#include "player/global_data_manater.h"
#include "player/kinds/custom_type.h"
#include "player/requests.h"
#include "player/socket_manager.h"
#include "rules/protocol.h"
#include "tutorial/speech.h"
#include "tutorial/spotlight.h"
#include "tutorial/step_type.h"
#include "tutorial/tutorial_manager.h"
#include "ui/find_widget.h"
#include "ui/main_screen/service_up_manage.h"
#include "ui/overlay.h"
#include "ui/page.h"
#include "world/camera_controller.h"
#include "world/models/model_manager.h"

ENGINE_COMPONENT(Lesson);

namespace {

// Seconds.
constexpr float kBetweenSteps = 0.5f;
constexpr float kLongestMove = 4;   // of the camera
constexpr float kLongestWait = 60;  // for a guest, or for the end of a game
constexpr float kNobodyPlays = 15;  // until it is clear that nobody does
constexpr float kCheers = 3;

constexpr float kView = 20;  // half the height that the camera sees, in metres
constexpr float kDusk = 0.8f;

bool Speaks(const Row& step) { return step.Text("type") == "speak"; }

// What stands already isn't asked for again.
bool LeftOut(const Row& step) {
  const std::string& area = step.Text("unless");
  return !area.empty() && AreaOf(area).Owned();
}

// Passes over left-out steps along nextId and gives an empty row at the end of the chain. The row
// a lesson starts with isn't tested.
Row After(const Row& step) {
  Row next("Tutorial", step.Text("nextId"));
  while (next && LeftOut(next)) next = Row("Tutorial", next.Text("nextId"));
  return next;
}

// Seconds of this frame in which the player could do what he is asked for.
float Attended() { return SocketManager::Away() ? 0 : Time::UnscaledDelta(); }

// How far new players get.
void Report(const std::string& step) {
  if (step.empty()) return;
  TrackEvent("guide_complete", std::map<std::string, std::string>{{"guide_step", step}});
  constexpr const char* kMilestones[] = {"ftue_15_dialogComplete", "ftue_20_rouletteUpgrade", "ftue_35_parkingUpgrade",
                                         "ftue_end"};
  const auto* const found = std::ranges::find(kMilestones, step);
  // A milestone's place plus 3 is its number: "ftue_15_dialogComplete" gives "event_3", "ftue_end"
  // gives "event_6".
  if (found != std::end(kMilestones)) TrackEvent("event_" + std::to_string(3 + (found - kMilestones)));
}

}  // namespace

struct Lesson::Kind {
  StepType type;
  Action action;
  // Of those that only ask for a tap: on the first of these that is in sight, and the message that follows it. Without
  // a message the rest is up to the player.
  Names widgets{};
  const char* message = nullptr;
  float darkness = 0;
};

// A new step type needs an entry here, or Of throws and the lesson ends at its row.
const Lesson::Kind Lesson::kKinds[] = {
    {StepType::speak, &Lesson::Speak},
    {StepType::guest, &Lesson::BringGuest},
    {StepType::follow, &Lesson::FollowGuest},
    {StepType::look, &Lesson::LookAt},
    {StepType::open, &Lesson::OpenArea},
    {StepType::choose, &Lesson::Choose},
    {StepType::upgrade, &Lesson::Upgrade},
    {StepType::hire, &Lesson::Hire},
    {StepType::build, &Lesson::Build},
    {StepType::close, &Lesson::ClosePanel},
    {StepType::serve, &Lesson::Serve},
    {StepType::wheel, &Lesson::WatchWheel},
    {StepType::leave, &Lesson::LeaveRoulette},
    {StepType::chip, &Lesson::Tap, {"ChipView2"}, "Msg_TutorialRouletteChip", kDusk},
    {StepType::bet_red, &Lesson::Tap, {"BetsFrame1/Red"}, "Msg_TutorialRouletteBet", kDusk},
    {StepType::bet_dozen, &Lesson::Tap, {"BetsFrame1/112"}, "Msg_TutorialRouletteBet", kDusk},
    {StepType::bet_number, &Lesson::Tap, {"Bets (12)"}, "Msg_TutorialRouletteBet", kDusk},
    {StepType::cards, &Lesson::Tap, {"CardButton"}, "Msg_TutorialOpenCardPage"},
    {StepType::pieces, &Lesson::Tap, {"CardView/GetDebris", "GetDebris"}, "Msg_TutorialOpenCardShop"},
    {StepType::box, &Lesson::Tap, {"CardBoxes#1/buyButton"}},
    {StepType::raise, &Lesson::Tap, {"levelUpButton"}},
};

void Lesson::Progress() {
  // A reference: the increment below changes the player's own record. The message carries the old
  // and the new index, such as "4" and "5".
  int& index = Player().TutorialIndex;
  Send({SocketMessage::Net_SaveToturial, std::to_string(index), std::to_string(index + 1)});
  ++index;
}

// Goes up one by one, so an index of 2 and a point of 5 send three messages. A player at or past
// the point sends none.
void Lesson::ProgressTo(SavePoint point) {
  while (Player().TutorialIndex < static_cast<int>(point)) Progress();
}

// Waits while the connection is away: what it brings decides how the lesson goes on.
Task Lesson::Teach(std::string id) {
  Row step("Tutorial", id);
  try {
    while (step) {
      const std::string& event = step.Text("trackEvent");
      if (!event.empty()) TrackEvent(event);
      co_await Do(step);
      // Looked up after the step, since an area gained during it can make the next one needless.
      const Row next = After(step);
      // Between two spoken steps there is neither report nor pause; a run of speech reports the
      // event of its last step.
      if (!Speaks(step) || !Speaks(next)) {
        Report(event);
        co_await RealSeconds(next ? kBetweenSteps : 0);
        co_await Until([] { return !SocketManager::Away(); });
      }
      step = next;
    }
  } catch (const std::exception& error) {
    engine::LogError("Tutorial row {} ends the lesson: {}", step.Id(), error.what());
  }
}

Task Lesson::Do(Row step) {
  // Held until the step is over, also when it ends by an exception.
  const auto still = step.Bool("stops") ? std::make_unique<Standstill>("a lesson") : nullptr;
  Spotlight::Cover();
  if (step.Text("light") == "guest") Spotlight::OnGuest(guest_);
  co_await (this->*Of(step).action)(step);
}

// Finds the entry by comparing the enumerator's name with the row's text, so both must be spelled
// alike. Teach catches the exception.
const Lesson::Kind& Lesson::Of(Row step) {
  const std::string& type = step.Text("type");
  for (const Kind& kind : kKinds)
    if (CSExtensions::EnumToString(kind.type) == type) return kind;
  throw std::invalid_argument("there is no type \"" + type + "\"");
}

// --- the guide

Task Lesson::Speak(Row step) {
  if (!step.Text("sound").empty()) AudioMannager::Instance().PlaySound(step.Text("sound"));
  const Ref<Speech> speech = Speech::Open(step.Float("height"));
  if (!speech) co_return;
  speech->Move(step.Int("roleAction"));
  const std::string language = LocalizationManager::Instance().LanguageName(), name = step.Text("dialogName");
  // The untranslated name is itself the key; it is shown as it stands when no row has it.
  const Row translated = Row::With("UILanguage", {{"name", name}});
  co_await speech->Say(translated ? translated.Text(language) : name, step.Text("dialogText_" + language));
  if (Speaks(After(step))) co_return;
  Speech::Close();
  co_await RealSeconds(kBetweenSteps);
}

// Nothing is waited for for ever.
Task Lesson::Await(std::shared_ptr<Heard> news) {
  // Attended gives 0 while the connection is away, so an outage doesn't use up the wait.
  for (float left = kLongestWait; !news->Done() && left > 0; left -= Attended()) co_await NextFrame();
}

// --- guests

Task Lesson::BringGuest(Row step) {
  // Listening begins before the first Fire, as the guest may be born while that call runs: Done is
  // asked right after it.
  const auto born = Hear({"Msg_TutorialFirstCustomBorn"}), plays = Hear({"Msg_TutorialFirstCustomStartPlay"});
  const bool by_boat = step.Text("comes") == "boat";
  for (int tries = 0; !born->Done() && tries < 5; ++tries) {
    if (by_boat)
      Fire("Msg_TutorialFirstCarCustom");
    else
      Fire("Msg_TutorialFirstCustom",
           {CustomType::guideGambler, "born_area", static_cast<SavePoint>(Player().TutorialIndex)});
    if (!born->Done()) co_await Seconds(1);
  }
  // No guest after five tries: the step ends and the lesson goes on.
  if (born->args.empty()) co_return;
  guest_ = born->args[0].As<Ref<Object>>();
  CameraController::Instance->SetFollow(guest_, kView);
  // By boat the camera stays on the guest when the step ends; otherwise it is let go once play
  // begins or the wait runs out.
  if (by_boat) {
    co_await Seconds(0.8f);
    co_return;
  }
  co_await Await(plays);
  CameraController::Instance->SetFollow({}, 0);
}

Task Lesson::FollowGuest(Row) {
  if (!guest_) co_return;
  CameraController::Instance->SetFollow(guest_, kView);
  const auto news = Hear({"Msg_TutorialFirstCustomGoEat", "Msg_TutorialFirstCustomFinishEat"});
  co_await Await(news);
}

// Over a guest who calls for somebody, until somebody comes or the game at the table is over.
Task Lesson::Serve(Row) {
  Spotlight::Off();
  const auto calls = Hear({"Msg_TutorialFirstServer"});
  for (const double end = Time::Now() + kNobodyPlays; !calls->Done() && Time::Now() < end;) {
    Fire("Msg_TutorialShowServerIcon");  // somebody who plays just now, if there is anybody
    co_await Seconds(0.2f);
  }
  if (calls->args.empty()) co_return;
  const Ref<Object> bubble = calls->args[0].As<Ref<Object>>();
  // The bubble can be gone by the time it is looked at; the loop below watches for the same.
  if (!bubble) co_return;
  ServiceUpManage::instance->isKeyDown = false;
  TutorialManager::ShowFingerOnModel(bubble);
  const auto over = Hear({"Msg_TutorialCallServer", "Msg_TutorialServerTimeup"});
  while (!over->Done() && bubble) co_await NextFrame();
}

// --- areas

Task Lesson::LookAtArea(std::string area) {
  // Shared with the callback, which may still run after the wait below has given up and this
  // task's locals are gone.
  const auto there = std::make_shared<bool>();
  CameraController::Instance->LookRegion(
      area, false, [there] { *there = true; }, Vec3(0), kView);
  for (float left = kLongestMove; !*there && left > 0; left -= Time::UnscaledDelta()) co_await NextFrame();
}

// When it is being built, until it is open and has been cheered.
Task Lesson::LookAt(Row step) {
  const std::string area = step.Text("regionId");
  co_await LookAtArea(area);
  if (AreaOf(area).Finished()) co_return;
  for (float left = kLongestWait; !AreaOf(area).Finished() && left > 0; left -= Attended()) co_await NextFrame();
  co_await Seconds(kCheers);
}

Task Lesson::OpenArea(Row step) {
  const std::string area = step.Text("regionId");
  co_await LookAtArea(area);
  const auto tips = static_cast<TipsType>(step.Int("tips"));
  // Put up before Find looks for them under the area; taken down again after the tap.
  if (tips != TipsType::Null) ModelManager::Instance->CreatTips(area, tips, true);
  Spotlight::Anywhere(Find("EquipParent/" + area + "/Tips"));
  while (!Spotlight::Tapped()) co_await NextFrame();
  Spotlight::Cover();
  if (tips != TipsType::Null) ModelManager::Instance->CreatTips(area, tips, false);
  GoodsPropertyInit(area);
}

// The caller starts listening before it calls this, or a quick tap could go unheard. It ends also
// when the spotlight becomes useless, so a widget that is gone doesn't hold up the lesson.
Task Lesson::Lead(Names widgets, std::shared_ptr<Heard> done, float darkness) {
  Spotlight::On(std::move(widgets), darkness);
  while (!done->Done() && !Spotlight::Useless()) co_await NextFrame();
  Spotlight::Cover();
}

Task Lesson::Tap(Row step) {
  const Kind& kind = Of(step);
  if (kind.message) {
    const auto tapped = Hear({kind.message});
    co_await Lead(kind.widgets, tapped, kind.darkness);
    co_return;
  }
  Spotlight::Off();
  // A tap hides the finger even if the connection is away and nothing comes of it; then the finger
  // returns once the connection does.
  do {
    co_await Until([] { return !SocketManager::Away(); });
    TutorialManager::ShowFinger(FindWidget(kind.widgets.front()));
    co_await Until([] { return !TutorialManager::IsShowingFinger(); });  // the next tap ends this, whatever it meets
  } while (SocketManager::Away());
}

Task Lesson::Choose(Row step) {
  const Names row{"Goods#" + step.Text("num")};
  const auto chosen = Hear({"Msg_TutorialSelectItem"});
  co_await Lead(row, chosen);
}

Task Lesson::Upgrade(Row step) {
  co_await Choose(step);
  const Names button{"levelUpButton"};
  const auto raised = Hear({"Msg_upgradeSuccess"});
  co_await Lead(button, raised);
  // Saved in the first lesson alone; other lessons leave the index as it is here.
  if (TutorialManager::FirstLesson()) Progress();
}

Task Lesson::Hire(Row) {
  // This half listens for no message: the hire button coming into sight shows that the way to it
  // is open.
  Spotlight::On({"employeeButton"});
  while (!InSight(FindWidget("employButton")) && !Spotlight::Useless()) co_await NextFrame();
  const Names button{"employButton"};
  const auto hired = Hear({"Msg_employSuccess"});
  co_await Lead(button, hired);
  if (TutorialManager::FirstLesson()) Progress();
}

// Whatever can be built; best the row that the step names.
Task Lesson::Build(Row step) {
  const Names entry{"FacilitiesButton"};
  // Earlier entries are preferred. With "num" 3 the list holds rows 3, 1, 2, 3, 4, 5; the repeat
  // changes nothing.
  Names areas{"BuildRows#" + step.Text("num") + "/buildButton"};
  for (int row = 1; row <= 5; ++row) areas.push_back("BuildRows#" + std::to_string(row) + "/buildButton");
  const auto opened = Hear({"Msg_TutorialOpenBuildUI"});
  co_await Lead(entry, opened);
  const auto begun = Hear({"Msg_unlockRegionSuccess"});
  co_await Lead(areas, begun);
}

Task Lesson::ClosePanel(Row) {
  for (const std::string page : {"GoodsProperty", "facilitiesManagement"}) {
    if (!Page::IsOpen(page)) continue;
    const Names cross{page + "/Panel/closeBtn"};
    const auto closed = Hear({"Msg_TutorialCloseRegionUI", "Msg_TutorialCloseBuildUI"});
    co_await Lead(cross, closed);
    // Needed when Lead gave up without a tap on the cross.
    Page::Close(page);
  }
}

// --- the roulette's first round

// The win is paid once: from here on the round doesn't come again.
Task Lesson::WatchWheel(Row) {
  const auto over = Hear({"Msg_TutorialRouletteFinish"});
  co_await Await(over);
  // Reached also when the wait ran out, so the round counts as done then too.
  Send({SocketMessage::Net_RouletteTutorialDone, "0"});
  ProgressTo(SavePoint::Roulette);
}

// The page tells that it closes, and the lesson ends with that.
Task Lesson::LeaveRoulette(Row) {
  const Names cross{"roulette/GameMainUI/UpInterface/CloseButton"};
  const auto closed = Hear({"Msg_TutorialRouletteClose"});
  co_await Lead(cross, closed);
  Page::Close("roulette");
  // Fired here as well for the case that Lead ended without it; after a normal close it is heard
  // twice.
  Fire("Msg_TutorialRouletteClose");
}
