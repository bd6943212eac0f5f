#include "guests/visits/custom_companion_action.h"

#include <algorithm>

#include "engine/random.h"
#include "frame/define.h"
#include "guests/services/meanwhile.h"
#include "player/global_data_manater.h"
#include "tutorial/tutorial_manager.h"
#include "world/parameters.h"
#include "world/points/point_manager.h"

ENGINE_COMPONENT(CustomCompanionAction);

using engine::Random;
using namespace Define::AnimatKey;

namespace {

constexpr float kCatchUp = 5;  // share of the way a second

}  // namespace

void CustomCompanionAction::AddFollower(Ref<CustomCompanionAction> guest) {
  guest->leader_ = this;
  guest->side_ = Random::Float(0.3f, 0.8f) * (followerList.empty() ? -1 : 1);
  followerList.push_back(guest);
  guest->Do(guest->Trail());
}

Task CustomCompanionAction::Trail() {
  const float near = Random::Float(0.8f, 1.3f), behind = Random::Float(0.1f, 0.6f);
  LetGo();
  Pause();
  trailing_ = true;
  Animate(toStation);
  for (bool walks = false; leader_ && leader_->ActiveInScene();) {
    co_await NextFrame();
    const Object& ahead = *leader_->object();
    const bool far = glm::distance(object()->Position(), ahead.Position()) > near;
    if (far != walks) Animate((walks = far) ? stationToWalk : toStation);
    if (!far) continue;
    const float share = std::min(1.f, Time::Delta() * kCatchUp);
    const Vec3 place = ahead.Position() - ahead.Forward() * behind + ahead.Right() * side_;
    object()->SetPosition(glm::mix(object()->Position(), place, share));
    object()->SetRotation(glm::slerp(object()->Rotation(), ahead.Rotation(), share));
  }
  co_await Instead(GoHome());
}

void CustomCompanionAction::OnExchange() { TutorialManager::Tell("Msg_TutorialFirstCustomArriveChip"); }

// The others find seats in the same room, as far as there are any.
void CustomCompanionAction::OnTable() {
  if (leader_) return;
  TutorialManager::Tell("Msg_TutorialFirstCustomStartPlay");
  for (const auto& guest : followerList) {
    if (!guest || !guest->trailing_) continue;
    const Ref<Object> seat = PointManager::GetMovePointTran(regionName, NPCPointType::GuestPoint, true);
    if (!seat) continue;
    guest->SetStartPoint(startPoint);
    guest->regionName = regionName;
    guest->Take(seat);
    guest->trailing_ = false;
    guest->Do(guest->PlayOn());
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
  const auto busy = [](const auto& guest) { return guest && guest->ActiveInScene() && !guest->trailing_; };
  while (std::ranges::any_of(followerList, busy)) co_await Seconds(0.1f);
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
  const bool cushions = GlobalDataManater::Instance().m_mapId == Define::LevelKey::level_4;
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
    if (mood == "act_cheer_3") Animate(applause);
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
  for (const auto& guest : std::exchange(followerList, {}))
    if (guest && guest->ActiveInScene()) guest->Vanish();
}

void CustomCompanionAction::OnDisable() {
  followerList.clear();
  leader_ = nullptr;
  trailing_ = false;
  CustomBase::OnDisable();
}
