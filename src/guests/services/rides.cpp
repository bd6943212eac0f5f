/*
 * The three rides take guests off their feet: each hides the guest with Unseen, shows an effect at
 * a fixed place, and moves the hidden figure or puts it down elsewhere afterwards. The inner
 * blocks matter, since leaving them removes the effects and shows the guest again. Each ride
 * starts its own progress bar once the guest is under way.
 */
#include <cmath>

#include "engine/motion/animator.h"
#include "frame/buses/msg_listener.h"
#include "frame/define.h"
#include "frame/tables/extension_string.h"
#include "guests/services/meanwhile.h"
#include "guests/services/services.h"
#include "guests/visits/custom_base.h"
#include "world/data_area_manager.h"
#include "world/points/point_manager.h"

using Area = DataAreaManager::RegionId;
using namespace Define::AnimatKey;
using namespace Define::OtherPrefabKey;

namespace {

// Their places on the maps that have them.
constexpr Vec3 kSlope{112, 14.5f, 250}, kSlopeTurn{0, -90, 0};
constexpr Vec3 kTimeGate{43.9f, 2.9f, 42.2f};
constexpr Vec3 kTrack{-58.46f, 2.78f, 48.66f}, kTrackTurn{0, 180, 0};

// The first cable car that comes takes the guest up.
class CableCar : public MsgListener {
 public:
  CableCar() {
    On("Msg_CanEnterOrLeaveVehicle", [this](const Values& args) {
      const bool at_top = args.at(0).As<int>() != 0;
      const int car = args.at(1).As<int>();
      // If car 4 is the first at the bottom, the guest boards it; car 7 reaching the top changes
      // nothing, and 4 reaching it sets up_. Since -1 means not boarded, car numbers must not be
      // negative.
      if (!at_top && car_ < 0) car_ = car;
      if (at_top && car == car_) up_ = true;
    });
  }
  bool Boarded() const { return car_ >= 0; }
  bool Up() const { return up_; }

 private:
  int car_ = -1;
  bool up_ = false;
};

Ref<Object> Spot(const Ref<CustomBase>& guest, NPCPointType kind) {
  return PointManager::GetMovePointTran(guest->GetRegionName(), kind);
}

void PutOn(const Ref<CustomBase>& guest, NPCPointType kind) {
  if (const Ref<Object> spot = Spot(guest, kind)) guest->PlaceOn(spot);
}

}  // namespace

namespace services {

// Up by cable car, down the slope on skis.
Task Ski(Ref<CustomBase> guest, float seconds) {
  const CableCar cable;
  guest->Animate(sitToStation);
  co_await Until([car = &cable] { return car->Boarded(); });
  guest->ShowBar(seconds);
  // The time runs from boarding, so waiting for a cable car costs the guest nothing.
  const double end = Time::Now() + seconds;
  {
    const Unseen riding(guest->object());
    guest->Take(nullptr);
    PutOn(guest, NPCPointType::GetOffPoint);
    while (Time::Now() < end && !cable.Up()) co_await NextFrame();
    // Of 20 seconds with 8 spent going up, 12 are left for the slope. If the time ends first,
    // there is no skier.
    if (Time::Now() < end) {
      const Effect skier(KV1_nan_huaxuexuanshou_skin, kSlope, kSlopeTurn);
      co_await Seconds(static_cast<float>(end - Time::Now()));
    }
  }
  PutOn(guest, NPCPointType::GatePoint);
  guest->object()->SetLocalEuler(kSlopeTurn);
  guest->Animate(toStation);
}

// Vanishes in the gate, is back somewhere else, and looks around.
Task TravelInTime(Ref<CustomBase> guest, float seconds) {
  {
    const Effect gate(EFF_chuansongqidong, kTimeGate);
    co_await Seconds(3);
    const Unseen gone(guest->object());
    co_await Seconds(2);
    // The guest changes places while it is unseen, so nobody sees the jump.
    guest->Take(nullptr);
    PutOn(guest, NPCPointType::MovePoint);
  }
  {
    const Effect back(EFF_chuansonghuilai, guest->object()->Position());
    co_await Seconds(2);
  }
  guest->ShowBar(seconds);
  // The 7 seconds of gate effects before this point don't count towards the guest's time.
  for (const double end = Time::Now() + seconds; Time::Now() < end;) {
    Ref<Object> next = Spot(guest, NPCPointType::MovePoint);
    if (!next) next = Spot(guest, NPCPointType::LineUpPoint);
    if (!next) break;
    guest->Take(next);  // nobody else comes there
    co_await guest->WalkTo(next);
    // Gives up at least one frame per round, even if a walk ends at once.
    co_await NextFrame();
  }
}

// Ends with a whole lap.
Task Race(Ref<CustomBase> guest, float /*seconds*/) {
  const float seconds = ToFloat(DataAreaManager::GetHandTimeValue(Area::shuttle_time));
  {
    const Unseen driving(guest->object());
    const Effect track(KV5_SC_futurerace, kTrack, kTrackTurn);
    const Ref<Object> car = track.object() ? track.object()->Find("KV5_SC_saiche") : nullptr;
    guest->ShowBar(seconds, car);
    co_await Seconds(seconds);
    const Ref<engine::Animator> lap = car ? car->Get<engine::Animator>() : nullptr;
    // Stopped at 2.4 laps, the race goes on to 3. Without a car or animator it ends when the
    // seconds are over.
    const float laps = lap ? std::ceil(lap->NormalizedTime()) : 0;
    co_await Until([lap, laps] { return !lap || lap->NormalizedTime() >= laps; });
  }
  PutOn(guest, NPCPointType::GetOffPoint);
}

}  // namespace services
