#include "engine/random.h"
#include "frame/define.h"
#include "staff/employee_base.h"
#include "world/points/point_manager.h"

namespace AnimatKey = Define::AnimatKey;

namespace {

constexpr float kPause = 20;  // seconds at each spot

struct Pastime {
  NPCPointType spot;
  int spots;   // one after the other
  int motion;  // sitting down; 0: stands there
};
constexpr Pastime kPastimes[] = {{NPCPointType::WritePoint, 1, AnimatKey::pianost},
                                 {NPCPointType::MovePoint, 2, 0},
                                 {NPCPointType::SofaPoint, 1, AnimatKey::drink}};

}  // namespace

// The manager of the house writes at the desk, has a drink on the sofa, or looks about in the office.
class EManagerAction final : public EmployeeBase {
 protected:
  Task Work() override {
    for (;;) {
      const Pastime pastime = kPastimes[engine::Random::Int(0, static_cast<int>(std::size(kPastimes)))];
      for (int spot = 0; spot < pastime.spots; ++spot) co_await SpendTimeAt(pastime);
      co_await Seconds(1);
    }
  }

  void StopWork() override {
    Hold(kDrink, false);
    PointManager::ResetMovePointTran(spot_);
    spot_ = nullptr;
  }

 private:
  static constexpr const char* kDrink = "KVX_CT_yinliao";

  Task SpendTimeAt(Pastime pastime) {
    PointManager::ResetMovePointTran(spot_);
    spot_ = PointManager::GetMovePointTran(regionName, pastime.spot, true);
    if (!spot_) co_return;  // somebody else is there
    Animate(AnimatKey::stationToWalk);
    co_await WalkTo(spot_);
    TurnLike(spot_);
    Animate(AnimatKey::toStation);
    if (pastime.motion != 0) {
      PlaceOn(spot_);
      Animate(AnimatKey::toSit);
      co_await Seconds(0.5f);
      Animate(pastime.motion);
      Hold(kDrink, pastime.motion == AnimatKey::drink);
    }
    co_await Seconds(kPause);
    Hold(kDrink, false);
    Animate(AnimatKey::toStation);
  }

  Ref<Object> spot_;
};
ENGINE_COMPONENT(EManagerAction);
