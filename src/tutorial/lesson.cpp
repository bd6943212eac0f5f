#include "tutorial/lesson.h"

#include <algorithm>

#include "facilities/facility_pages.h"
#include "frame/buses/hear.h"
#include "frame/log_util_zelb.h"
#include "frame/reports.h"
#include "frame/sound/audio_mannager.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/localization_manager.h"
#include "net/socket_message.h"
#include "player/global_data_manater.h"
#include "player/kinds/custom_type.h"
#include "player/requests.h"
#include "player/save_point.h"
#include "tutorial/speech.h"
#include "tutorial/spotlight.h"
#include "tutorial/tutorial_manager.h"
#include "ui/find_widget.h"
#include "ui/main_screen/service_up_manage.h"
#include "ui/page.h"
#include "ui/page_frame.h"
#include "world/camera_controller.h"
#include "world/models/model_manager.h"
#include "world/scene_helper.h"

ENGINE_COMPONENT(Lesson);

namespace {

// Seconds.
constexpr float kBetweenSteps = 0.5f;
constexpr float kLongestMove = 4;   // of the camera
constexpr float kLongestWait = 60;  // for a guest, or for the end of a game
constexpr float kNobodyPlays = 15;  // until it is clear that nobody does

constexpr float kView = 20;  // half the height that the camera sees, in metres
constexpr float kDusk = 0.8f;

bool Speaks(const std::string& id) { return Row("Tutorial", id).Int("type") == 1; }
bool Among(const std::string& id, std::initializer_list<const char*> ids) { return std::ranges::count(ids, id) > 0; }

// How far new players get.
void Report(const std::string& step) {
  TrackEvent("guide_complete", std::map<std::string, std::string>{{"guide_step", step}});
  constexpr const char* kMilestones[] = {"ftue_15_dialogComplete", "ftue_20_rouletteUpgrade", "ftue_35_parkingUpgrade",
                                         "ftue_end"};
  const auto* const found = std::ranges::find(kMilestones, step);
  if (found != std::end(kMilestones)) TrackEvent("event_" + std::to_string(3 + (found - kMilestones)));
}

}  // namespace

void Lesson::Progress() {
  int& index = Player().TutorialIndex;
  Send({SocketMessage::Net_SaveToturial, std::to_string(index), std::to_string(index + 1)});
  ++index;
}

Task Lesson::Teach(std::string id) {
  upgrades_ = bets_ = 0;
  hired_ = false;
  try {
    co_await Follow(std::move(id));
  } catch (const std::exception& error) {
    LogUtil_zelb::Log(std::string("tutorial error:") + error.what());
  }
}

Task Lesson::Follow(std::string id) {
  for (Row step("Tutorial", id); step; step = Row("Tutorial", id)) {
    if (!step.Text("trackEvent").empty()) TrackEvent(step.Text("trackEvent"));
    if (const Action action = ActionFor(step)) co_await (this->*action)(step);
    const std::string next = step.Text("nextId");
    const bool talks_on = Speaks(id) && Speaks(next);
    if (Among(next, {"9", "24", "43"})) SceneHelper::Instance().SetRegionHighLight("", false);
    if (next == "35") CameraController::Instance->SetFollow({}, 0);
    id = next;
    if (talks_on) continue;
    if (!step.Text("trackEvent").empty()) Report(step.Text("trackEvent"));
    if (next == "0" || next == "-1") co_return;
    Spotlight::Cover();
    co_await RealSeconds(kBetweenSteps);
  }
}

Lesson::Action Lesson::ActionFor(const Row& step) {
  using L = Lesson;
  static constexpr Action kActions[] = {
      nullptr,     &L::Speak,         &L::SendGuest,    &L::FollowGuest,   &L::OpenArea,  &L::Build,
      &L::Upgrade, &L::LookAt,        &L::Hire,         &L::Serve,         nullptr,       &L::ChooseChip,
      &L::Bet,     &L::LeaveRoulette, &L::PointAtCards, &L::PointAtPieces, &L::PointAtBox};
  const int type = step.Int("type");
  return type >= 0 && type < static_cast<int>(std::size(kActions)) ? kActions[type] : nullptr;
}

// --- the guide

Task Lesson::Speak(Row step) {
  const int id = ToInt(step.Id()), next = step.Int("nextId");
  if ((id >= 4 && next < 100) || (id >= 300 && id < 1000)) Time::SetScale(0);
  if (next == 44) {
    CameraController::Instance->SetFollow({}, 0);
    Spotlight::OnGuest(guest_);
  }
  if (next == 50) Spotlight::Cover();
  if (!step.Text("sound").empty()) AudioMannager::Instance().PlaySound(step.Text("sound"));
  const Ref<Speech> speech = Speech::Open();
  if (!speech) co_return;
  speech->Move(step.Int("roleAction"));
  const std::string language = LocalizationManager::Instance().LanguageName(), name = step.Text("dialogName");
  const Row translated = Row::With("UILanguage", {{"name", name}});
  co_await speech->Say(translated ? translated.Text(language) : name, step.Text("dialogText_" + language));
  if (Speaks(step.Text("nextId"))) co_return;
  Speech::Close();
  co_await RealSeconds(kBetweenSteps);
  Time::SetScale(1);
}

// Nothing is waited for for ever.
Task Lesson::Await(std::shared_ptr<Heard> news) {
  for (const double end = Time::Real() + kLongestWait; !news->Done() && Time::Real() < end;) co_await NextFrame();
}

// --- guests

Task Lesson::SendGuest(Row step) {
  const auto born = Hear({"Msg_TutorialFirstCustomBorn"}), plays = Hear({"Msg_TutorialFirstCustomStartPlay"});
  const bool by_boat = step.Id() == "41";
  for (int tries = 0; !born->Done() && tries < 5; ++tries) {
    if (by_boat)
      Fire("Msg_TutorialFirstCarCustom");
    else
      Fire("Msg_TutorialFirstCustom",
           {CustomType::guideGambler, "born_area", static_cast<SavePoint>(Player().TutorialIndex)});
    if (!born->Done()) co_await Seconds(1);
  }
  if (born->args.empty()) co_return;
  guest_ = born->args[0].As<Ref<Object>>();
  CameraController::Instance->SetFollow(guest_, kView);
  if (step.Text("nextId").ends_with("42")) {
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
  Time::SetScale(1);
  Spotlight::Off();
  const auto calls = Hear({"Msg_TutorialFirstServer"});
  for (const double end = Time::Now() + kNobodyPlays; !calls->Done() && Time::Now() < end;) {
    Fire("Msg_TutorialShowServerIcon");  // somebody who plays just now, if there is anybody
    co_await Seconds(0.2f);
  }
  if (calls->args.empty()) co_return;
  const Ref<Object> bubble = calls->args[0].As<Ref<Object>>();
  if (!bubble) co_return;
  ServiceUpManage::instance->isKeyDown = false;
  TutorialManager::ShowFingerOnModel(bubble);
  const auto over = Hear({"Msg_TutorialCallServer", "Msg_TutorialServerTimeup"});
  while (!over->Done() && bubble) co_await NextFrame();
}

// --- areas

Task Lesson::Arrival(std::shared_ptr<bool> there) {
  for (const double end = Time::Real() + kLongestMove; !*there && Time::Real() < end;) co_await NextFrame();
}

Task Lesson::LookAt(Row step) {
  const auto there = std::make_shared<bool>();
  const auto arrive = [there] { *there = true; };
  const std::string& area = step.Text("regionId");
  if (area == "0") {
    CameraController::Instance->SetTargetPos({-25, 0, 15}, step.Float("cameraSize"), arrive, true);
  } else if (area.empty()) {
    AudioMannager::Instance().PlaySound("bus_born");
    co_await Seconds(2);
    co_return;
  } else {
    SceneHelper::Instance().SetRegionHighLight(area, true);
    CameraController::Instance->LookRegion(area, false, arrive, Vec3(0), kView);
  }
  co_await Arrival(there);
}

Task Lesson::OpenArea(Row step) {
  Time::SetScale(0);
  const std::string area = step.Text("regionId");
  upgrades_ = TutorialManager::FirstLesson() ? step.Int("num") : 1;
  hired_ = false;
  const auto there = std::make_shared<bool>();
  const Vec3 off = step.Id() == "28" ? Vec3(5, 0, 5) : Vec3(0);
  CameraController::Instance->LookRegion(
      area, false, [there] { *there = true; }, off, kView);
  co_await Arrival(there);
  const auto tips = static_cast<TipsType>(step.Int("tips"));
  if (tips != TipsType::Null) ModelManager::Instance->CreatTips(area, tips, true);
  Spotlight::Anywhere();
  while (!Spotlight::Tapped()) co_await NextFrame();
  Spotlight::Cover();
  if (tips != TipsType::Null) ModelManager::Instance->CreatTips(area, tips, false);
  GoodsPropertyInit(area);
}

Task Lesson::Lead(Widgets widgets, std::shared_ptr<Heard> done, float darkness) {
  Spotlight::On(std::move(widgets), darkness);
  while (!done->Done() && !Spotlight::Useless()) co_await NextFrame();
  Spotlight::Cover();
}

// The rest is up to the player: the next tap ends this, whatever it meets.
Task Lesson::PointOnce(std::string widget) {
  Spotlight::Off();
  TutorialManager::ShowFinger(FindWidget(widget));
  co_await Until([] { return !TutorialManager::IsShowingFinger(); });
}

Task Lesson::CloseArea() {
  const Widgets cross{"GoodsProperty/Panel/closeBtn"};
  const auto closed = Hear({"Msg_TutorialCloseRegionUI"});
  co_await Lead(cross, closed);
  Page::Close("GoodsProperty");
  Time::SetScale(1);
}

Task Lesson::Upgrade(Row step) {
  Time::SetScale(0);
  if (upgrades_ == 0) {
    co_await CloseArea();
    co_return;
  }
  const Widgets row{"Goods#" + std::to_string(step.Int("num") + 1)}, button{"levelUpButton"};
  const auto chosen = Hear({"Msg_TutorialSelectItem"});
  co_await Lead(row, chosen);
  if (step.Text("nextId") == "-1") {
    Time::SetScale(1);
    co_await PointOnce("levelUpButton");
    co_return;
  }
  const auto raised = Hear({"Msg_upgradeSuccess"});
  co_await Lead(button, raised);
  --upgrades_;
  Time::SetScale(1);
  if (TutorialManager::FirstLesson()) Progress();
}

// The first such step hires, the next one closes the panel.
Task Lesson::Hire(Row) {
  Time::SetScale(0);
  if (std::exchange(hired_, !hired_)) {
    co_await CloseArea();
    co_return;
  }
  const Widgets way{"employButton", "employeeButton"};
  const auto hired = Hear({"Msg_employSuccess"});
  co_await Lead(way, hired);
  if (TutorialManager::FirstLesson()) Progress();
  Time::SetScale(1);
  co_await RealSeconds(1);
}

// Whatever can be built; best the row that the step names.
Task Lesson::Build(Row step) {
  Time::SetScale(0);
  const Widgets entry{"FacilitiesButton"}, cross{"facilitiesManagement/Panel/closeBtn"};
  Widgets areas{"BuildRows#" + std::to_string(step.Int("num") + 1) + "/buildButton"};
  for (int row = 1; row <= 5; ++row) areas.push_back("BuildRows#" + std::to_string(row) + "/buildButton");
  const auto opened = Hear({"Msg_TutorialOpenBuildUI"});
  co_await Lead(entry, opened);
  const auto begun = Hear({"Msg_unlockRegionSuccess"});
  co_await Lead(areas, begun);
  Time::SetScale(1);
  co_await Seconds(1);
  const auto closed = Hear({"Msg_TutorialCloseBuildUI"});
  co_await Lead(cross, closed);
  Page::Close("facilitiesManagement");
}

// --- the roulette's first round

Task Lesson::ChooseChip(Row) {
  const Widgets chips{"ChipView2"};
  const auto chosen = Hear({"Msg_TutorialRouletteChip"});
  co_await Lead(chips, chosen, kDusk);
}

Task Lesson::Bet(Row) {
  static const Widgets kCells[] = {{"BetsFrame1/Red"}, {"BetsFrame1/112"}, {"Bets (12)"}};
  if (bets_ >= 3) co_return;
  const auto placed = Hear({"Msg_TutorialRouletteBet"});
  const auto over = Hear({"Msg_TutorialRouletteFinish"});
  co_await Lead(kCells[bets_], placed, kDusk);
  if (++bets_ < 3) co_return;
  co_await Await(over);
  Send({SocketMessage::Net_RouletteTutorialDone, "0"});
}

Task Lesson::LeaveRoulette(Row) {
  Time::SetScale(0);
  const Widgets cross{"roulette/GameMainUI/UpInterface/CloseButton"};
  const auto closed = Hear({"Msg_TutorialRouletteClose"});
  co_await Lead(cross, closed);
  Page::Close("roulette");
}

// --- cards

Task Lesson::PointAtCards(Row) {
  if (const Ref<PageFrame> top = PageFrame::Top()) top->Close();
  const Widgets button{"CardButton"};
  const auto opened = Hear({"Msg_TutorialOpenCardPage"});
  co_await Lead(button, opened);
}

Task Lesson::PointAtPieces(Row) {
  const Widgets button{"CardView/GetDebris", "GetDebris"};
  const auto opened = Hear({"Msg_TutorialOpenCardShop"});
  co_await Lead(button, opened);
}

Task Lesson::PointAtBox(Row) { co_await PointOnce("CardBoxes#1/buyButton"); }
