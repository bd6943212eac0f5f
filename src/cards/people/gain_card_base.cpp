/*
 * Leads a card's character round the stops of its habit. GainCard looks up the habit, takes a
 * place at the first stop and starts SpendTheDay, which performs gestures and moves on through
 * FindPlace. The state they share is stop_, the place held in place_, and acted_, the time from
 * which the rest of a stop is counted.
 */
#include "cards/people/gain_card_base.h"

#include <algorithm>
#include <utility>

#include "frame/buses/delegete_manager.h"
#include "frame/define.h"
#include "frame/tables/cs_extensions.h"
#include "world/points/point_manager.h"
#include "world/probability_util.h"

ENGINE_COMPONENT(GainCardBase);

using namespace Define::CardKey;

namespace {

constexpr float kAboveFloor = 0.05f;  // of an aura; floors differ in height

Gestures WhatToDoAt(const Stop& stop) {
  return stop.order == Stop::InTurn ? stop.gestures : Gestures{ProbabilityUtil::OneOf(stop.gestures)};
}

}  // namespace

void GainCardBase::GainCard(CardType type) {
  habit_ = &HabitOf(type);
  Init();
  // Rests count from the arrival, so a stop with a rest of 10 sees its first gesture 10 seconds
  // later at the earliest.
  acted_ = Time::Now();
  const bool open = std::ranges::none_of(habit_->round, [](const Stop& stop) { return stop.region().empty(); });
  // A single closed area in the round is enough to turn the person away. The director listens
  // under the name of NPCType::card, so npcType must be that kind for the report to reach it.
  if (!open || !FindPlace(0)) return DelegeteManager::DispatchEvent(CSExtensions::EnumToString(npcType), id);
  PlaceOn(place_);
  Do(SpendTheDay());
}

// Whoever finds no room at its next stop does once more what it did here, and looks again.
Task GainCardBase::SpendTheDay() {
  Animate(toStation);
  co_await Seconds(habit_->waits);
  for (;;) {
    const Stop& here = habit_->round[stop_];
    if (!Rested(here)) {
      co_await Seconds(1);
    } else if (!here.gestures.empty()) {
      // Noted before the gestures, so their length is part of the rest: 5 seconds of gesture leave
      // about 5 of a rest of 10.
      acted_ = Time::Now();
      co_await Perform(WhatToDoAt(here));
    }
    if (!FindPlace(stop_ + 1)) {
      co_await Seconds(0.2f);
      continue;
    }
    Animate(stationToWalk);
    co_await WalkTo(place_);
    PlaceOn(place_);
  }
}

Task GainCardBase::Perform(Gestures gestures) {
  for (const Gesture& gesture : gestures) {
    // The item belongs to this pass of the loop and is put away before the next gesture begins.
    const InHand thing(this, {gesture.in_hand});
    Animate(gesture.motion);
    co_await Seconds(gesture.seconds);
  }
  Animate(toStation);
  co_await Seconds(0.2f);
}

// Stops that it isn't rested for are left out, unless there is no other. When the next one is full, another in the same
// area will do.
bool GainCardBase::FindPlace(size_t first) {
  const std::vector<Stop>& round = habit_->round;
  const Stop* wanted = nullptr;
  std::string region;
  for (size_t i = 0; i < round.size(); ++i) {
    const size_t next = (first + i) % round.size();
    const Stop& stop = round[next];
    // The first rested stop sets the area, and later ones count only if they name it by the same
    // function. When emir's sofa is full, his other stop in the manager area will do; when amy's
    // guest room is full, her service table isn't tried.
    if ((round.size() > 1 && !Rested(stop)) || (wanted && stop.region != wanted->region)) continue;
    if (!std::exchange(wanted, &stop)) region = stop.region();
    if (const Ref<Object> place = PointManager::GetMovePointTran(region, stop.point, true)) {
      // The new place is held before the old one is given back. On failure place_ and stop_ stay
      // as they were, which lets SpendTheDay carry on here.
      PointManager::ResetMovePointTran(std::exchange(place_, place));
      stop_ = next;
      return true;
    }
  }
  return false;
}

void GainCardBase::LuxuryLeave() {
  // habit_ is null until GainCard has run, so this must not be called earlier.
  if (!habit_->farewell.empty()) Do(Farewell());
}

Task GainCardBase::Farewell() {
  co_await Perform(habit_->farewell);
  co_await SpendTheDay();
}

void GainCardBase::ChangeStepEffect(const std::string& star, const char* aura) {
  step_ = star;
  aura_.reset();
  if (aura) aura_ = std::make_unique<Effect>(object(), aura, Vec3(0, kAboveFloor, 0));
}

void GainCardBase::OnDisable() {
  aura_.reset();
  PointManager::ResetMovePointTran(std::exchange(place_, nullptr));
}
