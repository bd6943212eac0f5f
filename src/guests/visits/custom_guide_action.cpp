/*
 * Leads a guest through fixed stops instead of letting the weights choose. Show joins in at the
 * saved step and, unless that step skips the game, plays one round through the PlayGames of the
 * base class; Play then has it eat and go home. On the way it tells Lessons how far it has come.
 */
#include "guests/visits/custom_guide_action.h"

#include "frame/lessons.h"
#include "guests/services/services.h"
#include "world/data_area_manager.h"
#include "world/points/point_manager.h"

ENGINE_COMPONENT(CustomGuideAction);

using Area = DataAreaManager::RegionId;

namespace {

constexpr float kHurry = 5;  // metres a second
constexpr float kMeal = 3;   // seconds

}  // namespace

Task CustomGuideAction::Show(SavePoint step) {
  moveSpeed = kHurry;
  PlaySmokeEffect();
  if (step == SavePoint::EmployDealer || step == SavePoint::FirstBuy) {
    // Steps without the chip counter let it in here; otherwise ExchangeChips does so through
    // ComesIn.
    EnterHouse(true);
    co_await PlayAt(Area::roulette);
  } else if (step == SavePoint::EmployChef) {
    EnterHouse(true);
  } else {
    co_await ExchangeChips();
    co_await PlayAt(Area::black_jack);
  }
  co_await Play();
}

Task CustomGuideAction::Play() {
  Wish(DesiredState::Hungry);
  Lessons::Tell("Msg_TutorialFirstCustomGoEat");
  co_await EatAt(Area::bbq);
  Lessons::Tell("Msg_TutorialFirstCustomFinishEat");
  co_await Seconds(1);
  co_await Instead(GoHome());
}

void CustomGuideAction::TakeNearest(const std::string& region) {
  LetGo();
  regionName = region;
  Take(PointManager::GetNearPointByPointType(region, startPoint, NPCPointType::GuestPoint));
}

Task CustomGuideAction::PlayAt(const char* region) {
  TakeNearest(region);
  // PlayedEnough holds from a count of 1, so one left over would skip the game.
  playCount = 0;
  co_await PlayGames();
}

void CustomGuideAction::OnCards() { Lessons::Tell("Msg_TutorialFirstCustomStartPlay"); }

Task CustomGuideAction::EatAt(const char* region) {
  TakeNearest(region);
  co_await WalkTo(Place());
  PlaceOn(Place());
  ShowBar(kMeal);
  co_await services::Eat(this, kMeal);
  co_await StandUp();
}
