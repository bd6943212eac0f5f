#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "player/item_data.h"
#include "player/kinds/work_type.h"
#include "player/region_earn_type.h"

// The economy of one region that the player has built or is building. It holds no money: it only tells what the region
// earns and costs a game day (720 s), and at which minutes the server is asked to pay.
class RegionData {
 public:
  RegionData() = default;
  // A region as the server sends it; throws when something is missing. An activity map lists facilities in a short
  // form.
  RegionData(const nlohmann::ordered_json& data, bool isActivity);

  std::string RegionId;          // row of table "SceneArea"
  std::string RegionName;        // its "area_id": the name in the scene, on waypoints and on pages
  bool IsBuilded = false;        // made from the server's data
  double SurplusBuildTime = 0;   // seconds of construction left; 0 or less when built
  double m_buildFinishTime = 0;  // server time; 0 when nothing is being built
  RegionEarnType m_earnType = RegionEarnType::None;
  std::vector<int> m_earnTimeList;  // minutes of the game day
  int m_employeeType = 0;           // row of table "SceneAreaStaffSpecies"
  int m_dayEmployeeNum = 0, m_nightEmployeeNum = 0;
  std::vector<int> m_shiftTimeList;  // minutes of the game day
  WorkType m_curWorkType = WorkType::daytime;
  std::vector<ItemData> ItemDatas;

  bool Built() const { return SurplusBuildTime <= 0; }
  void CalBuildTime();
  void CheckBuildTime(bool unlock);  // reports the region when it is finished; with `unlock` also the time left

  void ReadTables();                                                          // again, when they have changed
  bool AddItem(const std::string& id, const std::string& itemId, int level);  // true when it is a new one
  void UpdateEmloy(int dayNum, int nightNum);
  void UpdateEmployNum(int addDay, int addNight);
  int CurEmployNum(WorkType workType) const;
  WorkType CurWorkType() const { return m_curWorkType; }
  int CurAccepNum() const;  // guests that the day shift serves at a time

  void CalCurWordType();  // by the game clock
  bool CalEarn(int totalMinutes) const;
  bool CalShift(int totalMinutes, WorkType& workType);  // true at a change of shift, with the new one

  float TotalIncome() const;
  float TotalPay() const;
  int TotalCapacity() const;

 private:
  WorkType ShiftAt(int totalMinutes) const;
};
