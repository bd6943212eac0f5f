#include "player/kinds/npc_infos.h"
#include "staff/employee_base.h"
#include "world/characters/director_part.h"
#include "world/data_area_manager.h"
#include "world/points/point_manager.h"

// The security of the house, which nobody hires: a guard where the guests come in, and a patrol once there are dealers
// to go round.
class SecurityDirector final : public DirectorPart {
 public:
  void OnMapReady() override { StartTask(Place()); }

 private:
  Task Place() {
    Place("ESecurityGuardAction");
    while (PointManager::GetDealerPoints().empty()) co_await Seconds(5);
    Place("ESecurityPatrolAction");
  }

  void Place(const char* behaviour) const {
    const auto who = NPCManager::OneOf([](const NPCInfos& infos) { return infos.name == "KV1_nan_baoan001"; });
    const Ref<Object> post =
        PointManager::GetMovePointTran(DataAreaManager::RegionId::born_area, NPCPointType::BornPoint, false);
    if (const Ref<ActionBase> npc = Manager().CreateNPC(who, behaviour, post))
      npc->Get<EmployeeBase>()->Employ(EmployeeType::none, WorkType::daytime, post, true);
  }
};
ENGINE_COMPONENT(SecurityDirector);
