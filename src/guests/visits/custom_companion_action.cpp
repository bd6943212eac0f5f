#include "guests/visits/custom_companion_action.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/physics.h"
#include "engine/random.h"
#include "frame/define.h"
#include "frame/lessons.h"
#include "guests/services/meanwhile.h"
#include "player/global_data_manater.h"
#include "world/parameters.h"
#include "world/points/point_manager.h"

ENGINE_COMPONENT(CustomCompanionAction);

using engine::Random;
using namespace Define::AnimatKey;

namespace {

constexpr float kStep = 0.3f;  // metres between the steps that it remembers
constexpr float kNear = 3;     // metres from its leader; from farther away it takes the ways that everybody walks
constexpr float kBody = 0.3f;  // metres to each side
constexpr float kBehind[] = {0.8f, 1.5f};  // metres, where the first and the second of them wait for their leader

bool IsFree(Vec3 from, Vec3 to) {
  static const engine::LayerMask solid = ~engine::Layers({"Water", "Region", "CarAndBoat", "Welcome", "Point"});
  constexpr Vec3 kHip{0, 0.7f, 0};
  return !engine::Physics::LineCast(from + kHip, to + kHip, solid);
}

}  // namespace

void CustomCompanionAction::AddFollower(Ref<CustomCompanionAction> guest) {
  guest->leader_ = this;
  guest->side_ = Random::Float(0.6f, 0.8f) * (follower_list_.empty() ? -1 : 1);
  follower_list_.push_back(guest);
  guest->Do(guest->Trail());
}

// Walks where its leader has walked. Wherever the leader has something to do, the others wait behind it, one after the
// other: beside it is somebody else's place.
Task CustomCompanionAction::Trail() {
  const float near = Random::Float(0.8f, 1.3f);  // metres from its leader, where it stops
  LetGo();
  trailing_ = true;
  co_await FindLeader();
  steps_.clear();
  leaders_step_ = Vec3(0);
  for (bool walks = false; leader_ && leader_->ActiveInScene();) {
    co_await NextFrame();
    if (!leader_) break;
    const bool waits = leader_->arrived && IsBeside(*leader_);
    if (waits && Place()) {
      trailing_ = false;
      co_await Instead(PlayOn());
    }
    const float distance = glm::distance(object()->Position(), leader_->object()->Position());
    if (waits) StepBehind(*leader_->object(), walks ? 0 : 0.1f);
    if (!waits) StepBeside(*leader_->object());
    TakeLeadersWay();
    if ((waits ? !steps_.empty() : distance > near) != walks) {
      walks = !walks;
      Animate(walks ? stationToWalk : toStation);
      if (waits) Face(leader_->object());
    }
    if (walks) WalkOn(moveSpeed * Time::Delta() * (distance > near + 0.5f ? 1.3f : 1));
  }
  co_await Instead(GoHome());
}

// By the ways that everybody walks.
Task CustomCompanionAction::FindLeader() {
  while (leader_ && leader_->ActiveInScene() && !IsBeside(*leader_)) {
    if (!begin || endPoint != leader_->startPoint) {
      SetEndPoint(leader_->startPoint);
      Begin();
    }
    co_await NextFrame();
  }
  Pause();
  Animate(toStation);
}

// To its place in the line behind the leader, unless it stands there, give or take so many metres.
void CustomCompanionAction::StepBehind(const Object& leader, float about) {
  const Vec3 place = leader.Position() - leader.Forward() * kBehind[side_ > 0];
  steps_.clear();
  if (glm::distance(object()->Position(), place) > about && IsFree(leader.Position(), place - leader.Forward() * kBody))
    steps_.push_back(place);
}

// A little to the side of the leader's last step; without room there, as in doors, in single file.
void CustomCompanionAction::StepBeside(const Object& leader) {
  if (!steps_.empty() && glm::distance(leaders_step_, leader.Position()) <= kStep) return;
  leaders_step_ = leader.Position();
  const Vec3 aside = leaders_step_ + leader.Right() * side_;
  const Vec3 body = leader.Right() * std::copysign(kBody, side_), pace = leader.Forward() * (2 * kBody);
  const bool room = IsFree(leaders_step_, aside + body) && IsFree(aside, aside + pace) && IsFree(aside, aside - pace) &&
                    IsFree(steps_.empty() ? object()->Position() : steps_.back(), aside);
  steps_.push_back(room ? aside : leaders_step_);
  const auto away = [&](size_t step) { return glm::distance(object()->Position(), steps_[step]); };
  while (steps_.size() > 1 && away(1) < away(0)) steps_.pop_front();  // its leader has turned round
}

// Should it have to go on alone, it does so from here.
void CustomCompanionAction::TakeLeadersWay() {
  startPoint = leader_->startPoint;
  currentTarget = leader_->currentTarget;
  passed = leader_->passed;
  arrived = leader_->arrived;
}

void CustomCompanionAction::WalkOn(float metres) {
  while (metres > 0 && !steps_.empty()) {
    const Vec3 place = object()->Position(), next = steps_.front();
    if (glm::distance(place, next) > 0.05f) object()->LookAt({next.x, place.y, next.z});
    object()->SetPosition(engine::MoveTowards(place, next, metres));
    metres -= glm::distance(place, next);
    if (metres >= 0) steps_.pop_front();
  }
}

bool CustomCompanionAction::IsBeside(const CustomCompanionAction& leader) const {
  const Vec3 place = object()->Position(), there = leader.object()->Position();
  return glm::distance(place, there) < kNear && IsFree(place, there);
}

// Who is stuck finds itself beside its leader again, who may be waiting for it.
void CustomCompanionAction::ProtectToReset() {
  if (!leader_) return CustomBase::ProtectToReset();
  object()->SetPosition(leader_->object()->Position());
  startPoint = leader_->startPoint;
  Do(Trail());
}

void CustomCompanionAction::OnExchange() { Lessons::Tell("Msg_TutorialFirstCustomArriveChip"); }

// The others get seats in the same room, as far as there are any, and sit down once they are there too.
void CustomCompanionAction::OnTable() {
  if (leader_) return;
  Lessons::Tell("Msg_TutorialFirstCustomStartPlay");
  for (const auto& guest : follower_list_) {
    if (!guest || !guest->trailing_) continue;
    const Ref<Object> seat = PointManager::GetMovePointTran(regionName, NPCPointType::GuestPoint, true);
    guest->Take(seat);
    if (seat) guest->regionName = regionName;
  }
}

// Only the first one chooses where they go.
Task CustomCompanionAction::Play() {
  if (leader_) return Trail();
  return CustomBase::Play();
}

bool CustomCompanionAction::StayOver() const { return StayTime() >= Parameters::STAY_TIME; }

bool CustomCompanionAction::PlayedEnough() const { return StayOver(); }

std::string CustomCompanionAction::NextArea() {
  currentCustomId = preCustomId = CustomId::couples;
  return StayOver() ? "" : CustomBase::NextArea();
}

// Waits for its friends and leaves with them.
Task CustomCompanionAction::NothingLeft() {
  if (leader_) co_await Instead(Trail());
  const auto busy = [](const auto& guest) {
    return guest && guest->ActiveInScene() && (!guest->trailing_ || guest->Place());
  };
  while (std::ranges::any_of(follower_list_, busy)) co_await Seconds(0.1f);
  LetGo();
  if (StayOver()) co_await Instead(WalkOff());
  co_await Instead(GoHome());
}

Task CustomCompanionAction::BetweenRounds() {
  const std::string wish = DataNPCManager::Choose(CustomId::couples, {"act_rest", "act_callservice_2"});
  if (wish == "act_rest") co_await Rest();
  if (wish == "act_callservice_2" && playCount < DataNPCManager::GetLeavePoker(CustomId::original) - 1)
    TriggerService();
}

// On a sofa, until it wants to play again.
Task CustomCompanionAction::Rest() {
  constexpr float kRound = 10;  // seconds
  const bool cushions = Player().m_mapId == Define::LevelKey::level_4;
  const Ref<Object> sofa = PointManager::GetMovePointTran(
      regionName, cushions ? NPCPointType::TailorSittingPoint : NPCPointType::SofaPoint, true);
  if (!sofa) co_return;
  co_await StandUp();
  Take(sofa);
  co_await WalkTo(sofa);
  PlaceOn(sofa);
  for (Ref<Object> seat; !seat && !StayOver();) {
    Animate(cushions ? japanese_sit_stand : toSit);
    co_await Seconds(0.5f);
    const std::string mood = DataNPCManager::Choose(
        CustomId::couples, cushions ? DataNPCManager::Names{"act_drink", "act_sit"}
                                    : DataNPCManager::Names{"act_drink", "act_sit", "act_cheer_3", "act_sad1_3"});
    if (mood == "act_drink") {
      const InHand glass(this, {"KVX_CT_yinliao"});
      Animate(cushions ? japanese_drinke : drink);
      Sound(Define::ClipName::bar_sound);
      co_await Seconds(2);
    }
    if (mood == "act_cheer_3") {
      Animate(applause);
      if (Random::Int(0, 2) == 0) Sound(Define::ClipName::aplause_sound_02);
    }
    if (mood == "act_sad1_3") Animate(dampen);
    co_await Seconds(2);
    Quiet();
    Animate(cushions ? japanese_sit_stand : toSit);
    co_await Seconds(kRound - 4);
    if (DataNPCManager::Choose(CustomId::couples, {"act_play_2", "act_rest"}) == "act_play_2")
      seat = PointManager::GetMovePointTran(regionName, NPCPointType::GuestPoint, true);
    if (seat) Take(seat);
  }
}

void CustomCompanionAction::OnGone() {
  for (const auto& guest : std::exchange(follower_list_, {}))
    if (guest && guest->ActiveInScene()) guest->Vanish();
}

void CustomCompanionAction::OnDisable() {
  follower_list_.clear();
  leader_ = nullptr;
  trailing_ = false;
  CustomBase::OnDisable();
}
