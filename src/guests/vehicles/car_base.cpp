/*
 * Runs a vehicle's stay from arrival to departure. Prepare sets kind_, on which nearly everything
 * else depends; Visit then takes it through the gate if it has one, to its stop and into Park, and
 * reports the arrival. Leave frees the stop, takes it out and reports it gone, upon which
 * VehicleDirector releases it. Visit and Leave are alternative routines: Leave replaces a visit
 * that fails or runs out of patience, and leaving_ keeps DriveAway from starting it twice.
 */
#include "guests/vehicles/car_base.h"

#include <cmath>
#include <string_view>

#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/physics/capsule_mover.h"
#include "engine/sound/audio.h"
#include "frame/buses/delegete_manager.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/define.h"
#include "frame/sound/audio_play.h"
#include "frame/tables/cs_extensions.h"
#include "frame/tables/extension_string.h"
#include "ui/income_bar.h"
#include "ui/page.h"
#include "world/characters/npc_queued.h"
#include "world/data_area_manager.h"
#include "world/parameters.h"
#include "world/points/point_manager.h"
#include "world/points/point_record.h"

ENGINE_COMPONENT(CarBase);

namespace {

constexpr float kSight = 5;          // metres ahead: the gate, or another vehicle
constexpr float kReverseSpeed = 10;  // metres a second
constexpr float kVanishSeconds = 6;  // that a vehicle stands before it vanishes
constexpr float kPatience = 300;     // seconds that it waits for its guest to be let in
constexpr float kAlignSeconds = 0.3f;
constexpr float kFlightHeard = 100;  // metres

Vec3 Flat(Vec3 way) { return {way.x, 0, way.z}; }

// "DG_01" counts as a lamp, and so does plain "DG", as a name without an underscore is compared
// whole.
bool IsLamp(std::string_view name) { return name.substr(0, name.find('_')) == "DG"; }

}  // namespace

void CarBase::Init() {
  ActionBase::Init();
  moveSpeed = Define::Default::CAR_MOVE_SPEED;
  changeDirector = pointUseDis = pointNotUseDis = 2;
  stopDistance = 1;  // Park does the last metre
  // Prepare lifts the object by hover, so the shape is lowered by the same amount: with a hover of
  // 3 its centre is at -2.8, still 0.2 above the ground.
  controller->SetShape({0, 0.2f - kind_->hover, 0}, 0.2f, 0.35f);
  if (kind_->way == VehicleKind::Way::flies)
    audioSource->SetDistance(kFlightHeard);
  else if (kind_->group == VehicleKind::Group::vip)
    audioSource->SetSpatial(0);
}

void CarBase::Prepare(CarType carType) {
  // Has to come before Init, which reads it.
  kind_ = &VehicleKind::Of(carType);
  Init();
  object()->Translate({0, kind_->hover, 0});
  leaving_ = false;
  gate_ = stop_ = nullptr;
  HoldIfAny(kind_->standing, false);
  HoldIfAny(kind_->boarding, false);
}

void CarBase::DriveIn(CarType carType) {
  Prepare(carType);
  ShowLamps(Parameters::ALLWORKTYPE == WorkType::night);
  Animate(StartCar);
  AudioPlay::PlayAudio(audioSource, kind_->drive_clip);
  Do(Visit());
}

void CarBase::StandAt(CarType carType) {
  Prepare(carType);
  // Visit isn't run here, so the place is marked as taken by hand.
  bornPoint->Get<PointRecord>()->useing = true;
  Park(bornPoint);
}

Task CarBase::Visit() {
  const bool has_gate = kind_->way == VehicleKind::Way::gate;
  if (has_gate) co_await PassGate();
  stop_ = PointManager::GetMovePointTran(kind_->stop, kind_->place, has_gate);
  // Instead doesn't come back here; the lines below rely on a stop.
  if (!stop_) co_await Instead(Leave());
  co_await ComeTo(stop_);
  Park(stop_);
  // Other vehicles end their routine here and stand until DriveAway is called. A VIP's goes on, to
  // leave by itself after kPatience.
  if (kind_->group != VehicleKind::Group::vip)
    co_return DelegeteManager::DispatchEvent(CSExtensions::EnumToString(npcType), id, kind_->type, stop_);
  DelegeteManager::DispatchEvent(CSExtensions::EnumToString(CarType::vip_car), object());
  co_await Seconds(kPatience);
  while (Page::IsOpen("promptDialogBox")) co_await NextFrame();  // it may be about this very guest
  co_await Instead(Leave());
}

// Behind the others to within sight of the gate, and through it when it opens. A full line turns away who isn't in it.
Task CarBase::PassGate() {
  gate_ = PointManager::GetQueuedPointTran(kind_->born);
  if (!gate_) co_await Instead(Leave());
  // Kept apart from gate_, which can become null while the vehicle waits.
  const std::string line = gate_->Name();
  SetEndPoint(gate_);
  Begin();
  for (bool in_line = false;;) {
    co_await NextFrame();
    if (!gate_ || arrived) co_await Instead(Leave());
    if (const Ref<CarBase> car = CarAhead(); car && car->kind_->holds_up) {
      // Already standing in line, so there is nothing to do until the way is clear.
      if (state != State::move) continue;
      // The limit applies on joining only; a vehicle that has moved up and stops again keeps its
      // place.
      if (!in_line && NPCQueued::IsFullQueued(line, ToInt(DataAreaManager::GetWaitPerNumValue(kind_->born))))
        co_await Instead(Leave());
      in_line = true;
      NPCQueued::AddQueuedPersion(line, object());
      StandInLine();
    } else if (currentTarget == gate_ && glm::distance(object()->Position(), gate_->Position()) < kSight) {
      break;
    } else if (state == State::queued) {
      GoOn();
    }
  }
  // Its place in line is free from here on, though it still stands before the gate for passTime.
  NPCQueued::ReduceQueuedPersion(line, object());
  StandInLine();
  const float seconds = gate_->Get<PointRecord>()->passTime;
  ShowIncomeBar({.over = object(), .seconds = seconds});
  co_await Seconds(seconds);
  DelegeteManager::DispatchEvent(Define::NPCActionEvent::road_bar);
  Animate(StartCar);
}

Ref<CarBase> CarBase::CarAhead() const {
  static const engine::LayerMask vehicles = engine::Layers({Define::LayerName::car_and_boat});
  const Ref<Object> ahead = Ahead(kSight, currentTarget, vehicles);
  return ahead ? ahead->GetInParents<CarBase>() : nullptr;
}

Task CarBase::ComeTo(Ref<Object> stop) {
  if (kind_->way == VehicleKind::Way::appears) {
    PlaceOn(stop);
  } else if (kind_->reverses) {
    co_await ReverseInto(stop);
  } else {
    co_await WalkTo(stop);
  }
}

// Along the road past the bay, then backwards into it. Where the bay lies straight ahead it just drives in.
Task CarBase::ReverseInto(Ref<Object> bay) {
  SetEndPoint(bay);
  Begin();
  // The last point of the path is the bay, so the one before it is the corner where the vehicle
  // turns off.
  const Ref<Object> corner = pathEnableList.size() >= 2 ? pathEnableList[pathEnableList.size() - 2] : currentTarget;
  if (!begin || corner == bay) {
    co_await WalkTo(bay);
    co_return;
  }
  while (corner && currentTarget != corner) co_await NextFrame();
  if (!corner || !bay) co_await Instead(Leave());  // the map is built anew

  const Vec3 at = corner->LocalPosition();
  const Vec3 way_in = Flat(bay->LocalPosition() - at);
  const Vec3 side = glm::normalize(way_in), ahead = object()->Forward();
  // What is left of the heading once its share towards the bay is taken out. Heading (0.6, 0, 0.8)
  // with the bay along x leaves (0, 0, 0.8), the road; heading straight at the bay leaves nothing,
  // and it drives in forwards.
  const Vec3 road = Flat(ahead - side * glm::dot(ahead, side));
  if (glm::length(road) < 0.1f) {
    while (!arrived) co_await NextFrame();
    co_return;
  }
  begin = false;
  startPoint = bay;
  co_await BackRound({at.x, object()->LocalPosition().y, at.z}, glm::normalize(road), side, glm::length(way_in));
}

// Past the corner by the circle's radius, then backwards round a quarter of it.
Task CarBase::BackRound(Vec3 corner, Vec3 road, Vec3 side, float radius) {
  // With the corner at the origin, the road along z, the bay along x and a radius of 8, it drives
  // to (0, 0, 8) and circles (8, 0, 8) back to (8, 0, 0), the bay. Its nose then points towards
  // the road.
  const Vec3 turn = corner + road * radius, middle = turn + side * radius;
  engine::Tween::LookAt(object(), turn, 0.2f);
  // The comparison is exact, so MoveTowards has to land precisely on the target.
  while (object()->LocalPosition() != turn) {
    object()->SetLocalPosition(engine::MoveTowards(object()->LocalPosition(), turn, kReverseSpeed * Time::Delta()));
    co_await NextFrame();
  }
  // Dividing by the radius keeps the speed along the arc: at radius 8 it turns 1.25 radians a
  // second. The small rest of the angle is left to Park.
  for (float angle = 0; angle < glm::half_pi<float>(); angle += kReverseSpeed / radius * Time::Delta()) {
    const Vec3 out = side * std::cos(angle) + road * std::sin(angle);  // from where it is to the middle
    object()->SetLocalPosition(middle - out * radius);
    object()->LookAt(object()->Position() + road * std::cos(angle) - side * std::sin(angle));
    co_await NextFrame();
  }
}

void CarBase::Park(Ref<Object> stop) {
  stop_ = startPoint = endPoint = stop;
  Animate(StopCar);
  ShowLamps(false);
  HoldIfAny(kind_->standing, true);
  if (kind_->stop_clip) {
    AudioPlay::StopAudio(audioSource);
    AudioPlay::PlayAudio(audioSource, kind_->stop_clip);
  }
  // A turn still running from the drive would work against the two tweens below. lookAting is set
  // by hand, since that turn may never get to finish.
  engine::KillTweens(object());
  lookAting = true;
  const Vec3 place = stop->LocalPosition();
  if (kind_->way != VehicleKind::Way::flies) engine::Tween::Rotate(object(), stop->LocalEuler(), kAlignSeconds);
  // Keeps its own height, so a hovering vehicle isn't pulled down to the waypoint.
  engine::Tween::MoveLocal(object(), {place.x, object()->LocalPosition().y, place.z}, kAlignSeconds);
  Count(true);
}

void CarBase::DriveAway() {
  if (!leaving_) Do(Leave());
}

Task CarBase::Leave() {
  leaving_ = true;
  // The place is free as soon as the vehicle sets off, not when it is gone.
  FreeStop();
  AudioPlay::PlayAudioOneShot(kind_->horn, object()->Position());
  if (kind_->group == VehicleKind::Group::bus) Fire("Msg_TutorialFirstBusArrive");
  if (kind_->way == VehicleKind::Way::appears) {
    co_await Seconds(kVanishSeconds);
  } else {
    Animate(StartCar);
    ShowLamps(Parameters::ALLWORKTYPE == WorkType::night);
    HoldIfAny(kind_->standing, false);
    HoldIfAny(kind_->boarding, true);
    AudioPlay::PlayAudio(audioSource, kind_->leave_clip);
    co_await GoOut();
  }
  ReportGone();
}

Task CarBase::GoOut() {
  if (const Ref<Object> exit = PointManager::GetMovePointTran(kind_->leave, NPCPointType::LeavePoint, false))
    co_await WalkTo(exit);
}

void CarBase::FreeStop() {
  if (gate_) NPCQueued::ReduceQueuedPersion(gate_->Name(), object());
  Count(false);
  // stop_ is emptied first: if ProtectToReset interrupts Leave, the second call mustn't free a
  // place that another vehicle may have taken since.
  PointManager::ResetMovePointTran(std::exchange(stop_, nullptr));
}

// It got nowhere for too long: the road ends, or its stop does not exist any more.
void CarBase::ProtectToReset() {
  leaving_ = true;
  FreeStop();
  ReportGone();
}

void CarBase::ReportGone() {
  AudioPlay::StopAudio(audioSource);
  // CarType::none makes the director release this vehicle, so the report comes last.
  DelegeteManager::DispatchEvent(CSExtensions::EnumToString(npcType), id, CarType::none);
}

void CarBase::Count(bool parked) {
  // A car turned away at the gate was never counted, so its Count(false) must not lower the
  // number; nor may freeing the stop twice.
  if (!kind_->counted || counted_ == parked) return;
  counted_ = parked;
  Parameters::STOP_CAR_NUM += parked ? 1 : -1;
  int places = 0;
  PointManager::GetParkingPointNum(kind_->stop, places);
  Fire("Msg_UpdateParkNum", {places, Parameters::STOP_CAR_NUM});
}

void CarBase::SetLookAt() {
  if (!currentTarget) return;
  lookAting = false;
  const Vec3 target = currentTarget->Position();
  // The target is taken at the vehicle's own height, so that it turns without tilting.
  engine::Tween::LookAt(object(), {target.x, object()->Position().y, target.z}, 0.3f).OnDone([this] {
    lookAting = true;
  });
  state = State::move;
}

// Horses before it trot with it.
void CarBase::SetAnimation(const std::string& aName, int key) {
  for (const Ref<engine::Animator>& part : object()->GetAllInChildren<engine::Animator>()) part->SetInteger(aName, key);
  HoldIfAny(kind_->driving, key != StopCar);
}

void CarBase::HoldIfAny(const char* part, bool shown) {
  // A kind without such a part has null here.
  if (part) Hold(part, shown);
}

void CarBase::ShowLamps(bool lit) {
  for (const Ref<Object>& part : object()->Descendants())
    if (IsLamp(part->Name())) part->SetActive(lit);
}
