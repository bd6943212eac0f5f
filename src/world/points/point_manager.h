#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/names.h"
#include "player/kinds/work_type.h"
#include "world/layout/map_details.h"
#include "world/map_rules.h"
#include "world/points/npc_point_type.h"

class PointRecord;

// The waypoints of the current map. Each is a hidden marker in the scene with a PointRecord; characters take free ones
// and give them back with ResetMovePointTran. What finds nothing answers an empty handle, text or list.
//   Ref<Object> seat = PointManager::GetMovePointTran("bar", NPCPointType::GuestPoint, true);
class PointManager {
 public:
  using Points = std::vector<Ref<Object>>;
  using PointsByRegion = std::map<std::string, Points>;  // in the order they were made

  // Markers hang over the floor at the height of people's middles, so that whoever queues sees along them both the
  // markers and the guests ahead. Whoever is put on one stands on FloorUnder it.
  static constexpr float hightOffset = map_rules::kMarkerHeight;
  static Vec3 FloorUnder(Ref<Object> point) { return point->Position() - Vec3(0, hightOffset, 0); }

  // --- markers
  static const Points& AddMovePathPoints();  // makes those that the open regions lack; answers all of the map
  static Ref<Object> CreatePoint(Ref<Object> parent, Vec3 position, const std::string& regionName, int modelType,
                                 NPCPointType pointType, const std::string& relationID);
  static void OnDispose();  // at the end of the map

  static const PointsByRegion& GetMovePointsTransList() { return movePointsTransformList; }
  static const Points& GetPathPontsList() { return pathPointsList; }

  // --- open regions; a name stands for each that contains it
  static bool IsOpen(std::string_view regionName);
  static std::string GetCorrectRegionName(std::string_view rName);  // a random one, without rooms in use
  static int GetVipRoomOpenCount();
  static void SetRegionInfoBeFullOf(std::string_view regionName, bool beFullOf);

  // --- a random free waypoint; `mark` takes it
  static Ref<Object> GetMovePointTran(const std::string& regionName, NPCPointType pointType, bool mark);
  static Ref<Object> GetMovePointTran(const std::string& regionName, NPCPointType pointType, NPCPointType pointType2,
                                      bool mark);
  static Ref<Object> GetMovePointTran(const std::string& regionName, NPCPointType pointType, bool mark, bool rand);
  static Ref<Object> GetMovePointTran(const std::string& regionName, NPCPointType pointType);
  static Ref<Object> GetMovePointTran(const std::string& regionName);  // of any kind, taken or not
  static Ref<Object> GetOnePointByType(NPCPointType pointType);        // for onlookers; takes it
  // The free one nearest to `point`; `point` itself when there is none.
  static Ref<Object> GetNearPointByPointType(const std::string& regionName, Ref<Object> point, NPCPointType pointType);
  static Ref<Object> GetNearPointByPointType(Ref<Object> point, NPCPointType pointType);
  static void ResetMovePointTran(Ref<Object> sphere);  // gives it back

  // --- waypoints, taken or not
  static const Points& GetRoomTransformMovePoints(const std::string& regionName);
  static Points GetAllMovePointTran(const std::string& regionName, NPCPointType pointType);
  static Ref<Object> GetQueuedPointTran(const std::string& regionName);  // head of the queue
  static Ref<Object> GetMovePointByName(const std::string& regionName, std::string_view pointName);
  static void GetParkingPointNum(const std::string& regionName, int& total);

  // --- places of work: each shift holds them by itself
  static Ref<Object> GetRoomMovePointsInfo(const std::string& regionName, NPCPointType pointType, WorkType workType);
  static void ResetPointWorkType(Ref<Object> point, WorkType workType);
  static Points GetDealerPoints();  // where dealers stand

 private:
  using Test = std::function<bool(const PointRecord&)>;

  static void MakePoints(const std::string& regionName, bool loose_seats);
  static Points Select(const std::string& regionName, const Test& test);
  static Ref<Object> Choose(const std::string& regionName, const Test& test, bool mark, bool rand = true);

  inline static PointsByRegion movePointsTransformList, employerPointsList;
  inline static Points pathPointsList;  // their places in it are their numbers in the graph
  inline static Ref<Object> movePointParent;
  inline static std::map<std::string, size_t> records_done_;  // by region: layout records that have their markers
};
