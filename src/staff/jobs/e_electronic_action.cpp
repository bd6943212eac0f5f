#include <algorithm>

#include "engine/random.h"
#include "frame/define.h"
#include "staff/employee_base.h"
#include "world/points/point_manager.h"

namespace AnimatKey = Define::AnimatKey;
using engine::Random;

namespace {

// Who wins the rounds, over and over. All players go by the same list, so that one team cheers while the other droops.
constexpr bool kFirstTeamWins[] = {true, false, true, true, false, true, false, false, true, false};

bool Toss() { return Random::Int(0, 2) == 0; }

}  // namespace

// Plays at one of the arena's machines, in one of two teams.
class EElectronicAction final : public EmployeeBase {
 protected:
  Task Work() override {
    co_await Seconds(0.2f);
    PlaceOn(GetWorkPoint());
    Animate(AnimatKey::toSit);
    const auto seats = PointManager::GetAllMovePointTran(regionName, NPCPointType::SecondStaffPoint);
    const bool first_team = (std::ranges::find(seats, GetWorkPoint()) - seats.begin()) % 2 == 0;
    co_await Seconds(Random::Float(0.5f, 1));
    for (size_t round = 0;; round = (round + 1) % std::size(kFirstTeamWins)) {
      co_await Seconds(0.5f);
      Animate(Toss() ? AnimatKey::pianost : AnimatKey::shakeMachine);
      co_await Seconds(9.5f);
      Animate(AnimatKey::toSit);
      co_await Seconds(0.5f);
      if (kFirstTeamWins[round] == first_team)
        Animate(Toss() ? AnimatKey::victory : AnimatKey::applause);
      else
        Animate(Toss() ? AnimatKey::dampen : AnimatKey::frustrated);
      co_await Seconds(2.5f);
      Animate(AnimatKey::toSit);
    }
  }
};
ENGINE_COMPONENT(EElectronicAction);
