/*
 * Prepares the waypoint graphs for vehicles and visitors, sends a sightseer along one of them, and
 * picks a free spot in a room. InitPath numbers the waypoints and computes the graph; it must run
 * before a sightseer plans a way on it. The spot search relies on the same numbers, because
 * Offered describes its choices as ranges of `pathId`.
 */
#include "spare/sightseeing.h"

#include <algorithm>

#include "engine/random.h"
#include "player/global_data_manater.h"
#include "world/points/point_manager.h"
#include "world/points/point_record.h"
#include "world/probability_util.h"

using engine::Layers;

TourWays& TourWays::OfVehicles() {
  static TourWays ways;
  return ways;
}
TourWays& TourWays::OfVisitors() {
  static TourWays ways;
  return ways;
}

void TourWays::InitPath(FindPath::Points marked, const Sight& sight) {
  *points = std::move(marked);
  // The number is the point's place in the list, so reordering the marked points shifts what the
  // ranges in Offered refer to.
  for (size_t i = 0; i < points->size(); ++i) (*points)[i]->Get<PointRecord>()->pathId = static_cast<int>(i);
  graph.Compute(Join(*points, sight), static_cast<int>(points->size()));
}

Sight VehiclesSight() { return {Layers({"Water", "Region", "CarAndBoat", "AirWall"}), 20}; }

Sight VisitorsSight() {
  constexpr const char* kName = "visitPaLinecast";
  const std::string& map = Player().m_mapId;
  if (map == "1") return {Layers({"Point", "Region", "CarAndBoat", "Water", "AirWall"}), 20, kName};
  if (map == "2") return {~Layers({"Region"}), 11.8f, kName};
  return {0, 1e9f, kName};
}

void Sightseer::VisitCarBegin() {
  if (!SetOut(TourWays::OfVehicles().graph, false)) LogWarning("{}----->{}not enable path", ClassName(), id);
}

void Sightseer::VisitBegin() {
  if (!SetOut(TourWays::OfVisitors().graph, Player().m_mapId == "1"))
    LogWarning("{}----->{}not enable path", ClassName(), id);
}

// `on_foot`: past the places that are only there to be looked at.
bool Sightseer::SetOut(const PathGraph& ways, bool on_foot) {
  pathEnableList.clear();
  // A missing point is logged, but the method carries on.
  if (!startPoint) LogWarning("{}----->{}没有初始位置", ClassName(), id);
  if (!endPoint) LogWarning("{}----->{}没有最终目标位置", ClassName(), id);
  prePosition = object()->Position();
  // With nowhere to go, planning is skipped and the call counts as a success.
  if (startPoint == endPoint) {
    LogWarning("{}----->{} 起点与终点相同", ClassName(), id);
    BreastTheYarn();
    return true;
  }
  Plan(ways);
  if (on_foot)
    std::erase_if(pathEnableList, [last = endPoint](const Ref<Object>& point) {
      // The destination stays whatever its type, or the trip would end at the last point before
      // it.
      return point != last && point->Get<PointRecord>()->pointType != NPCPointType::VisitMovePoint;
    });
  return SetOff();
}

namespace {

// Numbers of waypoints in the visitors' graph.
struct Numbers {
  int first, last;
  // Both ends belong to the range.
  bool Hold(const PointRecord& record) const { return record.pathId >= first && record.pathId <= last; }
};
constexpr Numbers kSecondGroup{32, 46};  // of the photo spots on map 2

Numbers Offered(NPCPointType kind, const std::string& map, int region) {
  // The first number lies above the last, so no record fits.
  constexpr Numbers none{0, -1};
  switch (kind) {
    case NPCPointType::VisitGuestPoint:
      return {53, 58};
    case NPCPointType::VisitDeckChairPoint:
      return region == 1 ? Numbers{0, 3} : Numbers{25, 28};
    case NPCPointType::VisitPhotoPoint:
      if (map == "1") return region == 1 ? Numbers{10, 15} : Numbers{46, 52};
      return map == "2" ? Numbers{31, 60} : none;
    default:
      return none;
  }
}

}  // namespace

// Narrows a room's points to free ones of the wanted type, updates whether the room is full, then
// draws one from a preferred group. Returns null when the room has no points, none is left, or the
// map and region offer nothing.
Ref<Object> GetVistMovePointTran(const std::string& regionName, NPCPointType pointType, bool mark, int region) {
  PointManager::Points points = PointManager::GetRoomTransformMovePoints(regionName);
  if (points.empty()) return nullptr;
  const std::string& map = Player().m_mapId;
  const Numbers offered = Offered(pointType, map, region);
  std::erase_if(points, [&](const Ref<Object>& point) {
    const PointRecord& record = *point->Get<PointRecord>();
    // Get-off points pass even when in use, and whatever their number.
    const bool offers = pointType == NPCPointType::VisitGetOffPoint || (!record.useing && offered.Hold(record));
    return record.pointType != pointType || !offers;
  });
  // One remaining point counts as full if this call is about to take it. This is set before the
  // later return of null, so it is updated even when no point is handed out.
  PointManager::SetRegionInfoBeFullOf(regionName, points.empty() || (points.size() == 1 && mark));
  if (points.empty()) LogInfo("{} 房间已满！pointRecord.pathId", regionName);

  PointManager::Points first, second;
  for (const Ref<Object>& point : points) {
    const bool later =
        map == "2" && pointType == NPCPointType::VisitPhotoPoint && kSecondGroup.Hold(*point->Get<PointRecord>());
    (later ? second : first).push_back(point);
  }
  const bool chance = engine::Random::Int(0, 100) < 50;
  // Regions 3 and -2 prefer the second group, other positive regions do so about half the time,
  // and 0 and the remaining negative ones prefer the first.
  const bool second_first = region == 3 || region == -2 || (region > 0 && chance);
  const PointManager::Points& liked = second_first ? second : first;
  // Falls back on the other group when the preferred one is empty; on map 1, region 3 therefore
  // still draws from `first`.
  const PointManager::Points& group = liked.empty() ? (second_first ? first : second) : liked;
  const bool offers = map == "1" || (map == "2" && region != 0 && region >= -2);
  if (group.empty() || !offers) return nullptr;
  const Ref<Object> point = ProbabilityUtil::OneOf(group);
  PointRecord& record = *point->Get<PointRecord>();
  // Compares addresses, which works because `group` is a reference to one of the two lists and not
  // a copy.
  record.right = region > 0 && &group == &second;
  // Also written when `mark` is false, which clears the flag of a get-off point that was in use.
  record.useing = mark;
  return point;
}
