/*
 * Lets a card's character wander between the card places of the open areas. GainCard takes a first
 * place and starts Stroll, or reports by event that there is none. From then on place_ is the
 * place the figure holds; Stroll exchanges it for another and OnDisable gives it back.
 */
#include "cards/gain_card_base.h"

#include <utility>
#include <vector>

#include "frame/buses/delegete_manager.h"
#include "frame/define.h"
#include "frame/tables/cs_extensions.h"
#include "world/points/point_manager.h"
#include "world/points/point_record.h"
#include "world/probability_util.h"

ENGINE_COMPONENT(GainCardBase);

namespace {

constexpr int kPoses = 4;  // at one place
constexpr float kPoseSeconds = 8;

// Takes one in any open area; empty when all are taken.
Ref<Object> TakePlace() {
  PointManager::Points free;
  for (const auto& [region, points] : PointManager::GetMovePointsTransList())
    if (const Ref<Object> place = PointManager::GetMovePointTran(region, NPCPointType::CardPoint))
      free.push_back(place);
  // Each area has put forward at most one place, and the draw is among these.
  const Ref<Object> place = ProbabilityUtil::OneOf(free);
  if (place) place->Get<PointRecord>()->useing = true;
  return place;
}

}  // namespace

void GainCardBase::GainCard(CardType type) {
  cardType = type;
  Init();
  place_ = TakePlace();
  if (!place_) return DelegeteManager::DispatchEvent(CSExtensions::EnumToString(NPCType::card), id);
  Do(Stroll());
}

Task GainCardBase::Stroll() {
  using namespace Define::CardKey;
  for (;;) {
    // One stay is 4 poses of 8 seconds, 32 in all. The poses are drawn anew each time, so one may
    // come twice running.
    co_await WalkTo(place_);
    PlaceOn(place_);
    for (int pose = 0; pose < kPoses; ++pose) {
      Animate(ProbabilityUtil::OneOf(std::vector<int>{toStation, dance, kanshoubiao, daochukan, zhixie}));
      co_await Seconds(kPoseSeconds);
    }
    // The next place is taken before the old one is given back. If none is free, the figure keeps
    // its place and does another four poses there.
    if (const Ref<Object> next = TakePlace()) PointManager::ResetMovePointTran(std::exchange(place_, next));
  }
}

void GainCardBase::ChangeStepEffect(const std::string& star, const char* aura) {
  step = star;
  aura_.reset();
  if (aura) aura_ = std::make_unique<Effect>(object(), aura);
}

void GainCardBase::ProtectToReset() {
  PlaceOn(endPoint);
  BreastTheYarn();
}

void GainCardBase::OnDisable() {
  aura_.reset();
  // place_ is emptied in the same step, so the figure no longer points to a place that somebody
  // else may take.
  PointManager::ResetMovePointTran(std::exchange(place_, nullptr));
}
