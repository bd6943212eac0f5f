/*
 * Runs a guest's stay from its entrance to its disappearance and keeps the books on what it holds.
 * Entrance resets the state and starts either the full Visit or, for a guest already inside, Play
 * alone. The steps are awaited in turn, and a step that uses Instead does not come back to its
 * caller. Every way out passes through LetGo and EnterHouse(false), which may run more than once,
 * since they clear their fields as they go.
 */
#include "guests/visits/custom_base.h"

#include <algorithm>

#include "engine/motion/animator.h"
#include "engine/random.h"
#include "engine/sound/audio.h"
#include "frame/buses/delegete_manager.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/define.h"
#include "frame/lessons.h"
#include "frame/sound/audio_play.h"
#include "frame/tables/cs_extensions.h"
#include "guests/vehicles/car_base.h"
#include "ui/income_bar.h"
#include "world/characters/ai_prefab_load.h"
#include "world/data_area_manager.h"
#include "world/parameters.h"
#include "world/points/point_manager.h"
#include "world/points/point_record.h"
#include "world/points/region_reception.h"

ENGINE_COMPONENT(CustomBase);

using Area = DataAreaManager::RegionId;
using engine::Random;
using namespace Define::AnimatKey;

namespace {
constexpr float kHearing = 20;  // metres
constexpr float kPicture = 5.5f;
}  // namespace

void CustomBase::Entrance(CustomType kind, const std::string& region, bool offline) {
  Init();
  customType = kind;
  regionName = region;
  currentCustomId = preCustomId = CustomId::original;
  recordRegionName.clear();
  car_base_ = nullptr;
  came_ = Time::Now();
  playCount = requests_ = 0;
  play_out_ = play_service_ = leaving_ = false;
  if (!offline) return Do(Visit());
  // Moves the start of the stay into the past, so guests restored together do not all run out of
  // time at once.
  came_ -= Random::Float(0, Parameters::STAY_TIME);  // the house went on while nobody watched
  EnterHouse(true);
  GetCurrentCustomId(region);
  Do(Play());
}

Task CustomBase::Visit() {
  PlaySmokeEffect();
  Later(static_cast<float>(Random::Int(1, 3)), [this] {
    // Asked when the delay is over, not when it is set.
    if (!Lessons::IsTutorial) Wish(DesiredState::ChangeTheChip);
  });
  if (DataNPCManager::GetFirstTrip(currentCustomId) == Area::street_area) co_await TakePhotos();
  co_await ExchangeChips();
  co_await Play();
}

// Two on the street; some guests have seen enough then.
Task CustomBase::TakePhotos() {
  for (int photo = 0; photo < 2; ++photo) {
    const Ref<Object> spot = PointManager::GetMovePointTran(Area::street_area, NPCPointType::GuestPoint, true);
    if (!spot) break;
    Take(spot);
    co_await WalkTo(spot);
    TurnLike(spot);
    co_await Seconds(kPicture);
  }
  // Gives back the last photo spot before the guest goes home or on to the counter.
  Take(nullptr);
  if (Random::Int(0, 2) == 0) co_await Instead(GoHome());
}

Task CustomBase::NothingLeft() { return Linger(); }

// Stands about where there is something to see, until its time is over.
Task CustomBase::Linger() {
  LetGo();
  Ref<Object> spot = PointManager::GetOnePointByType(NPCPointType::WatchPoint);
  if (!spot) spot = PointManager::GetOnePointByType(NPCPointType::MovePoint);
  if (!spot) spot = PointManager::GetMovePointTran(Area::other, NPCPointType::MovePoint, true);
  if (spot) {
    Take(spot);
    co_await WalkTo(spot);
    TurnLike(spot);
  }
  is_stay_arrive_ = true;
  ++Parameters::CURRENT_LINGER_NUM;
  // The time is looked at once per two-second pause, so the guest may stay up to about two seconds
  // longer.
  for (int pause = 0; StayTime() < Parameters::STAY_TIME; ++pause) {
    // Only pauses 1, 4, 7 and so on draw a mood; 1 cheers, 2 shakes the head, and any other value
    // just stands.
    const int mood = pause % 3 == 1 ? Random::Int(0, 5) : 0;
    Animate(mood == 1 ? stand_cheer : mood == 2 ? stand_shakehead : toStation);
    co_await Seconds(2);
  }
  LetGo();
  came_ = Time::Now();
  Wish(DesiredState::Leave);
  co_await Instead(WalkOff());
}

void CustomBase::SetLingerGuestLeave() {
  if (!is_stay_arrive_) return;
  // Makes StayTime() exceed the limit by a second, so the loop in Linger ends at its next look.
  came_ = Time::Now() - Parameters::STAY_TIME - 1;
  Parameters::CURRENT_LINGER_NUM = 0;
}

Task CustomBase::WalkOff() {
  // Set before the exchange, which thereby becomes the one on the way out; ShowBar reads it too
  // and then asks for no entry.
  play_out_ = true;
  co_await ExchangeChips();
}

Task CustomBase::GoHome() {
  LetGo();
  EnterHouse(false);
  leaving_ = true;
  Ref<Object> exit = bornPoint;
  // Without a car of its own the guest leaves by the leave point; with one it returns to where it
  // was born.
  if (!car_base_) exit = PointManager::GetMovePointTran(Area::leave_area, NPCPointType::LeavePoint, false);
  co_await WalkTo(exit);
  Vanish();
}

void CustomBase::Vanish() {
  OnGone();
  DelegeteManager::DispatchEvent(CSExtensions::EnumToString(npcType), id);
}

void CustomBase::ProtectToReset() {
  // Getting stuck on the way home ends the visit on the spot; stuck anywhere else, the guest is
  // first sent home.
  if (leaving_) return Vanish();
  const Vec3 place = object()->Position();
  LogInfo("{} got stuck at {:.1f},{:.1f} on its way to {}", object()->Name(), place.x, place.z,
          endPoint ? endPoint->Name() : "nowhere");
  Leave();
}

void CustomBase::OnDisable() {
  LetGo();
  EnterHouse(false);
}

void CustomBase::EnterHouse(bool in) {
  // Only a change counts: a second EnterHouse(false) finds false already there and returns.
  // Couples are noted in in_play_ but never enter the number.
  if (std::exchange(in_play_, in) == in || IsCouple()) return;
  Parameters::CURRENT_RECEPTION_NUM += in ? 1 : -1;
  Fire("Msg_UpdateInsideCustomNum", {Parameters::CURRENT_RECEPTION_NUM});
}

void CustomBase::Take(Ref<Object> point) {
  // The old point is freed before the new one is marked; the other way round, taking the same
  // point again would leave it free while held.
  PointManager::ResetMovePointTran(place_);
  place_ = point;
  if (place_) place_->Get<PointRecord>()->useing = true;
}

void CustomBase::LetGo() {
  comes_in_ = false;  // a ring over it may still ask
  Quiet();
  CloseService();
  EndService();
  LeaveTable();
  JoinLine("");
  Take(nullptr);
  // The region is cleared in the same step as it is handed over, so a later call does not give it
  // back again.
  RegionReception::ReduceReception(std::exchange(reception_, ""), object());
  if (!room_.empty()) RegionReception::ReduceVipRoom(std::exchange(room_, ""));
  if (std::exchange(is_stay_arrive_, false))
    Parameters::CURRENT_LINGER_NUM = std::max(0, Parameters::CURRENT_LINGER_NUM - 1);
}

void CustomBase::Begin() {
  ActionBase::Begin();
  if (begin) Animate(serving_ ? hand_in_hand : stationToWalk);
}

void CustomBase::BreastTheYarn() {
  ActionBase::BreastTheYarn();
  const Vec3 stop = endPoint->LocalPosition();
  // Snaps to the stop in x and z but keeps its own height; a guest with a hostess stays where it
  // is.
  if (!serving_) object()->SetLocalPosition({stop.x, object()->LocalPosition().y, stop.z});
  Animate(toStation);
}

Ref<Object> CustomBase::Swimsuit() const {
  if (!infos) return nullptr;
  const auto suit = AIPrefabLoad::npcInfoList.find(infos->clothing);
  return suit == AIPrefabLoad::npcInfoList.end() ? nullptr : suit->second->npc_prefab;
}

// The new figure goes on with the motion of the old one.
void CustomBase::SetFigure(Ref<Object> model) {
  // Read from the old animator before it is replaced; without one the guest simply stands.
  const int motion = animator ? animator->Integer(Anim_Param) : toStation;
  animator = model->Get<engine::Animator>();
  Animate(motion);
}

void CustomBase::Sound(const char* clipName) { AudioPlay::PlayAudio(audioSource, clipName); }

void CustomBase::Quiet() {
  if (!audioSource) return;
  AudioPlay::StopAudio(audioSource);
  audioSource->SetDistance(kHearing);
}

void CustomBase::ShowBar(float seconds, Ref<Object> over) {
  IncomeBar bar{.over = over ? over : object(),
                .seconds = seconds,
                .area = DataAreaManager::GetRegionId(regionName),
                .guest = customType};
  if (regionName == Area::chip_room && !play_out_)
    bar.may_enter = [guest = Ref<CustomBase>(this)] { return guest && guest->ComesIn(); };
  ShowIncomeBar(std::move(bar));
}

double CustomBase::StayTime() const { return Time::Now() - came_; }
