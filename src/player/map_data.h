#pragma once

#include <map>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "player/buff_data.h"
#include "player/kinds/work_type.h"

class AchieveGroupData;
class RegionData;
struct ItemData;

// The player's state in one map.
class MapData {
 public:
  using Json = nlohmann::ordered_json;

  MapData();
  explicit MapData(const Json& data);  // a map as the server sends it; throws when something is missing
  ~MapData();

  std::string MapId = "1";
  bool IsUnLock = false;
  bool IsNewUnlock = false;  // not yet reported by UpdateCapacity
  bool IsActivityScene = false;
  int ActivityID = 0;

  float CashNum = 0;
  float TempCash = 0;  // a gain that isn't shown yet
  int ChestGoldNum = 0;
  int OxygenNum = 0, MaxOxygenNum = 0;            // in use, and the limit
  float ProsperityNum = 0, ProsperityAddNum = 0;  // the value, and its last change
  int StarNum = 0;
  std::vector<int> FinishedStarRewards;
  BuffData ADDoubleBuffData;  // double income by ad

  // What happened while the player was away.
  bool IsShowOffline = false;
  float OfflineCashNum = 0, OfflinePay = 0;
  int LeftTime = 0;            // server time at which the player was last here
  int OfflineSeconds() const;  // since then
  int OfflineTimeHour = 0, OfflineTimeMinute = 0, OfflineTimeSecond = 0;
  int OfflinePaidSeconds = 0;  // of that time, what the resort earned in; it has a limit
  std::vector<std::pair<std::string, int>> OfflineUnemployDatas;  // region id and staff gone, as the server lists them
  void TakeOfflineReport(const MapData& other);
  void ReadTables();  // again, when they have changed

  std::vector<std::shared_ptr<RegionData>> RegionDatas;  // handlers may add to it while you walk: use an index
  float TotalIncome = 0, GambleIncome = 0, ServiceIncome = 0, ParkIncome = 0, EmployeePay = 0;  // a game day
  int CurrentCapacity = 0, CurrentRoomNum = 0;  // guests and guest rooms of the finished regions
  int GuestPlaces() const;                      // outside the rooms
  int FreeOxygen() const;

  std::optional<std::vector<std::string>> FinishTasks;  // ids; nothing when the server sent no list
  std::map<std::string, int> AchieveDataDic;            // achievement progress by target type

  void ClearTempCash();
  void UpdateStarRewards(const Json& list);
  void UpdateStarRewards(const std::string& text);  // "[1,2]"

  std::shared_ptr<RegionData> Region(std::string_view regionId) const;  // empty when there is none
  bool ContrainRegion(std::string_view regionId) const { return Region(regionId) != nullptr; }
  void AddRegion(const std::shared_ptr<RegionData>& region);
  void AddItem(std::string_view regionId, const ItemData& item);
  void UpdateCapacity(const RegionData& region, bool post);
  void RecountCapacity(const RegionData* without = nullptr);  // from all finished regions
  float IncomeOf(const RegionData& region) const;             // of a game day, with what cards and packs add
  void UpdateIncomeAndPay();

  void UpdateEmploy(std::string_view regionId, int dayNum, int nightNum);
  void UpdateEmployNum(std::string_view regionId, int addDay, int addNight);
  int CurEmployNum(std::string_view areaName, WorkType workType) const;
  int TotalEmployNum() const;

  AchieveGroupData& CurAchieveGroup();
  void InitAchieveGroup(const Json& data, const std::vector<int>& finishedGroups, const std::vector<int>& finishedSub);
  void UpdateAchieveGroups(const std::vector<int>& finishedGroups);
  void UpdateFinishSubAchieve(const std::vector<int>& finishedSub);
  void UpdateAchieveData(const Json& data);

 private:
  std::shared_ptr<AchieveGroupData> cur_achieve_group_;
};
