/*
 * Walks a character along waypoints and runs its current routine. WalkTo sets the end point and
 * calls Begin, which plans the list of waypoints; Move then takes them one by one each frame until
 * BreastTheYarn sets arrived, for which WalkTo waits. Two flags steer this: begin lets Move work
 * at all, and state must be move for it to walk rather than just be pulled down. ProtectSelf
 * watches alongside and calls ProtectToReset when the character gets nowhere. Start and end point
 * have to be waypoints with a PointRecord whenever a way is planned.
 */
#include "world/characters/action_base.h"

#include <algorithm>
#include <cmath>

#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/physics/capsule_mover.h"
#include "engine/physics/physics.h"
#include "engine/sound/audio.h"
#include "frame/define.h"
#include "frame/lessons.h"
#include "world/points/point_manager.h"
#include "world/points/point_record.h"
#include "world/scene_helper.h"

ENGINE_COMPONENT(ActionBase);

namespace {

constexpr float kApproach = 1.5f;    // metres before the end point
constexpr float kCheckInterval = 1;  // seconds
constexpr float kPatience = 10;      // seconds
constexpr float kSmokeSeconds = 1.2f;
constexpr float kFalls = 1 / 30.f;    // seconds of its gravity: as fast in short frames as in long ones
// About 0.8 degrees.
constexpr float kStraight = 0.9999f;  // cosine of the angle under which it needn't turn

float Apart(Vec3 a, Vec3 b) { return std::hypot(a.x - b.x, a.z - b.z); }  // without the height

PointRecord& Record(const Ref<Object>& point) { return *point->Get<PointRecord>(); }

}  // namespace

// Has to run before the first walk: Move uses moveTran and controller without testing them.
void ActionBase::Init() {
  moveTran = object();
  moveSpeed = 3;
  controller = object()->GetOrAdd<engine::CapsuleMover>();
  controller->SetShape({0, 0.67f, 0}, 0.35f, 1.3f);
  controller->SetStep(0.35f);
  controller->SetSlope(90);
  audioSource = object()->GetOrAdd<engine::AudioSource>();
  audioSource->SetDistance(20);
  audioSource->SetSpatial(1);
  audioSource->SetPlayOnCreate(false);
}

void ActionBase::Do(Task task) { StartTask(doing_, std::move(task)); }

Task ActionBase::Instead(Task other) {
  Do(std::move(other));
  co_await NextFrame();  // ended by now: never comes back
}

Task ActionBase::WalkTo(Ref<Object> point) {
  for (;;) {
    SetEndPoint(point);
    Begin();
    // No way was found and it isn't there either.
    if (!arrived && !begin) {
      co_await Seconds(kPatience);
      ProtectToReset();
      // ProtectToReset may have put another routine in place of this one; the wait lets this one
      // end before it sets the end point again.
      co_await NextFrame();
      continue;
    }
    // If the end point is cleared under way, the loop sets it again and plans anew.
    if (!arrived) co_await Until([this] { return arrived || !endPoint; });
    if (arrived) co_return;
  }
}

void ActionBase::PlaceOn(Ref<Object> point) {
  // Down along the marker's own up direction, as markers hover above the floor by this offset.
  object()->SetLocalPosition(point->LocalPosition() - point->Up() * PointManager::hightOffset);
  TurnLike(point);
  // The next way is planned from here.
  startPoint = point;
}

void ActionBase::Face(Ref<Object> point) {
  const Vec3 target = point->Position();
  object()->LookAt({target.x, object()->Position().y, target.z});
}

void ActionBase::TurnLike(Ref<Object> point) { object()->SetLocalRotation(point->LocalRotation()); }

void ActionBase::Hold(const char* prop, bool shown) {
  for (const Ref<Object>& part : object()->Descendants())
    if (part->Name() == prop) part->SetActive(shown);
}

Ref<Object> ActionBase::Ahead(float metres, Ref<Object> level, engine::LayerMask layers) const {
  Vec3 from = object()->Position();
  from.y = level ? level->Position().y : from.y + controller->Center().y;
  const auto hit = engine::Physics::LineCast(from, from + object()->Forward() * metres, layers);
  return hit ? hit->object : nullptr;
}

void ActionBase::StandInLine() {
  Animate(Define::AnimatKey::toStation);
  Pause();
  state = State::queued;
}

void ActionBase::GoOn() {
  Animate(Define::AnimatKey::stationToWalk);
  Resume();
}

void ActionBase::Begin() {
  // Sent elsewhere between two waypoints, it first goes on to the next one: from here the way could lead through a
  // wall.
  const bool turns = !arrived && startPoint && startPoint == currentTarget &&
                     Apart(startPoint->Position(), object()->Position()) > pointUseDis;
  // Only now, because `turns` needs the old value.
  arrived = false;
  pathEnableList.clear();
  // The check for being stuck measures from here, not from the previous walk.
  prePosition = object()->Position();
  if (turns) pathEnableList.push_back(startPoint);
  CaculatePath();
}

void ActionBase::Resume() {
  state = State::move;
  begin = true;
}

// With start and end the same it has arrived, unless Begin has put the start waypoint in the list
// because it still has to be reached. An example of turning round: on the way from A to B it is
// sent back past A, so the list begins B, A; B is dropped and it heads for A directly.
void ActionBase::CaculatePath() {
  if (startPoint != endPoint)
    Plan(SceneHelper::Instance().Ways);
  else if (pathEnableList.empty())
    return BreastTheYarn();
  // Where the way leads back over the waypoint that it came from, it turns round at once.
  if (pathEnableList.size() > 1 && pathEnableList[0] == startPoint && pathEnableList[1] == passed)
    pathEnableList.erase(pathEnableList.begin());
  SetOff();
}

void ActionBase::Plan(const PathGraph& ways) {
  // Adds nothing when a point or the table of waypoints is lacking; SetOff then reports that there
  // is no way.
  if (!startPoint || !endPoint || !pathIdList) return;
  for (int number : ways.Way(Record(startPoint).pathId, Record(endPoint).pathId))
    if (number < static_cast<int>(pathIdList->size())) pathEnableList.push_back((*pathIdList)[number]);
}

bool ActionBase::SetOff() {
  if (pathEnableList.empty()) return false;
  begin = true;
  // Before SetLookAt, which turns to the target chosen here.
  SetNextTarget();
  SetLookAt();
  return true;
}

void ActionBase::SetLookAt() {
  if (!currentTarget) return;
  const Vec3 target = currentTarget->Position();
  // The target is taken at its own height, so it turns without tilting.
  engine::Tween::LookAt(moveTran, {target.x, moveTran->Position().y, target.z}, 0.1f);
  state = State::move;
}

void ActionBase::SetNextTarget() {
  if (pathEnableList.empty()) return;
  passed = startPoint;
  // The start point is already the waypoint ahead, not the one left behind: a new way is planned
  // from where it is going. `passed` keeps the one behind.
  startPoint = currentTarget = pathEnableList.front();
  pathEnableList.erase(pathEnableList.begin());
  // At a waypoint that somebody holds it turns off earlier, 0.5 instead of 0.2 metres before it.
  changeDirector = Record(currentTarget).useing ? pointUseDis : pointNotUseDis;
}

void ActionBase::Move() {
  if (!begin) return;
  const float seconds = Time::Delta();
  currentDirect = Vec3(0);
  // In the air it only falls; it steers again once it is on the ground.
  if (state == State::move && currentTarget && controller->Grounded()) {
    const Vec3 place = moveTran->LocalPosition(), target = currentTarget->LocalPosition(), ahead = moveTran->Forward();
    currentDirect = ahead * moveSpeed;
    const Vec3 way(target.x - place.x, 0, target.z - place.z);
    const float distance = glm::length(way);
    // It walks where it faces, not straight at the target, so a deviation has to be corrected here
    // or it would miss the waypoint.
    if (lookAting && glm::dot(way, ahead) < distance * kStraight) moveTran->LookAt({target.x, place.y, target.z});
    if (currentTarget == endPoint) {
      // From 1.7 metres before the end point with the default stopDistance, and also in the frame
      // in which it arrives.
      if (distance <= stopDistance + kApproach) ChangeShifts();
      if (distance <= stopDistance) return BreastTheYarn();
    } else if (distance < changeDirector) {
      state = State::stand;
      SetNextTarget();
      SetLookAt();
    }
    // In a long frame it would run past its target, and circle round it for ever.
    if (moveSpeed * seconds > distance) currentDirect *= distance / (moveSpeed * seconds);
  }
  // Added after the shortening above, so gravity isn't reduced with it. A gravity of 150 gives a
  // steady 5 metres a second downwards, without acceleration.
  currentDirect.y -= gravity * kFalls;
  controller->Move(currentDirect * seconds);
}

void ActionBase::BreastTheYarn() {
  begin = false;
  arrived = true;
  state = State::stand;
  // The next walk starts from where this one ended.
  startPoint = endPoint;
}

void ActionBase::ProtectSelf() {
  // A pause isn't being stuck: the count starts again afterwards.
  if (!begin) protectTime = 0;
  if (!begin || !endPoint) return;
  checkTime += Time::Delta();
  if (checkTime < kCheckInterval) return;
  checkTime = 0;
  if (Lessons::IsTutorial) return;
  const Vec3 place = moveTran->Position();
  // Getting on means more than stopDistance in a second, 0.2 metres by default; anything slower
  // counts as standing still.
  const bool got_on = glm::distance(place, prePosition) > stopDistance;
  prePosition = place;
  protectTime = got_on ? 0 : protectTime + 1;
  // Each failed check adds one second, so it takes ten in a row. Close to the end point it is left
  // alone.
  if (protectTime < kPatience || glm::distance(place, endPoint->Position()) <= stopDistance) return;
  ProtectToReset();
  protectTime = 0;
}

void ActionBase::SetAnimation(const std::string& aName, int key) {
  // Looked up at first use and then kept; a model without an animator ignores the call.
  if (!animator) animator = object()->Get<engine::Animator>();
  if (animator) animator->SetInteger(aName, key);
}

void ActionBase::PlaySmokeEffect() {
  smokeEffect = Instantiate(smokePrefab, moveTran->LocalPosition() + Vec3(0, 0.5f, 0), engine::kNoTurn);
  Destroy(smokeEffect, kSmokeSeconds);
}

void ActionBase::OnDispose() {
  begin = false;
  pathEnableList.clear();
  // Without it Plan finds no way, so another walk would need SetPathIdList first.
  pathIdList = nullptr;
}
