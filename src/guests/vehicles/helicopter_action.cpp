/*
 * Brings guests by air instead of by road. ComeTo starts far off, flies to a point above the pad
 * and then sinks straight down; GoOut climbs first, then heads for the far end of its route. Both
 * await FlyTo leg by leg, with the rotor turning throughout.
 */
#include "engine/motion/tween.h"
#include "guests/vehicles/car_base.h"
#include "world/points/point_manager.h"

namespace {

constexpr float kSpeed = 12;  // metres a second
constexpr float kApproachHeight = 20, kClimb = 10;

struct Flight {
  CarType type;
  Vec3 from, to;
};
constexpr Flight kFlights[] = {{CarType::luxury_helicopter, {-135, 55, -15}, {160, 55, -17}},
                               {CarType::vip_helicopter, {-130, 55, 15}, {185, 35, 38}}};

// The comparison is the index: 1 for the vip helicopter, 0 for any other kind, so the order of the
// rows matters.
const Flight& FlightOf(CarType type) { return kFlights[type == CarType::vip_helicopter]; }

}  // namespace

// Flies in from afar and down onto its pad, and off the same way; no road, no gate.
class HelicopterAction : public CarBase {
 protected:
  Task ComeTo(Ref<Object> pad) override {
    const Vec3 place = pad->LocalPosition() - Vec3(0, PointManager::hightOffset, 0);
    object()->SetLocalPosition(FlightOf(GetCarType()).from);
    object()->SetLocalEuler({0, 90, 0});
    TurnRotor(true);
    co_await FlyTo(place + Vec3(0, kApproachHeight, 0));
    co_await FlyTo(place);
    TurnRotor(false);
  }

  Task GoOut() override {
    TurnRotor(true);
    co_await FlyTo(object()->LocalPosition() + Vec3(0, kClimb, 0));
    co_await FlyTo(FlightOf(GetCarType()).to);
    TurnRotor(false);
  }

 private:
  Task FlyTo(Vec3 place) {
    // Exact equality ends the flight, so the last step has to land on the place itself.
    while (object()->LocalPosition() != place) {
      object()->SetLocalPosition(engine::MoveTowards(object()->LocalPosition(), place, kSpeed * Time::Delta()));
      co_await NextFrame();
    }
  }

  void TurnRotor(bool turns) {
    const Ref<Object> rotor = object()->Find("KV3_G_zhishengji/KV3_G_zhishengjiluoxuanjiang");
    // The turn loops without end, so it is killed here both to stop it and before a new one
    // starts.
    engine::KillTween(rotor_);
    if (rotor && turns) rotor_ = engine::Tween::Turn(rotor, {0, 0, 360}, 0.4f).Ease(engine::Ease::Linear).Loops(-1);
  }

  engine::TweenId rotor_;
};
ENGINE_COMPONENT(HelicopterAction);
