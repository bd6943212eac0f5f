#pragma once

#include <functional>
#include <string>
#include <vector>

#include "frame/buses/event_data.h"
#include "player/kinds/employee_type.h"
#include "player/kinds/work_type.h"
#include "world/characters/director_part.h"
#include "world/points/npc_point_type.h"

class EmployeeBase;

// The staff of the map. The player state says whom the player has hired; this part brings the scene in line with it,
// sends each shift to work, and counts how many guests those at work can serve.
class StaffDirector : public DirectorPart {
 public:
  using Staff = std::vector<Ref<EmployeeBase>>;
  using Test = std::function<bool(const EmployeeBase&)>;

  Staff Select(const Test& test) const;  // in the order in which they were hired; without those who leave for good
  Ref<EmployeeBase> OnDutyAt(Ref<Object> place) const;   // works there or is on the way
  Staff FreeHostesses(const std::string& region) const;  // of this area, to be sent to a guest

  void OnCreate() override;
  void OnFrame() override;
  void OnRegionBuilt(const std::string& region) override;
  void OnDestroy() override;

 private:
  struct Job {
    std::string region;
    EmployeeType kind;
    NPCPointType place;
    WorkType shift;
  };

  void Match(const std::string& region, bool shown);
  void Match(const Job& job, int number, bool shown);
  bool Place(const Job& job, bool shown);
  void Reception() const;

  Task ChangeShifts(std::string region, WorkType shift);
  void OnEmployee(EventData& data);
  void OnHired(EventData& data);
  void OnWelcome(EventData& data);
  void OnChips(Ref<Object> guest) const;

  Staff staff_;
};
