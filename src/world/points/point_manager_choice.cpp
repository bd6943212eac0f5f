/*
 * Finds waypoints among the markers of the current map and keeps account of who holds them. Select
 * copies a region's list and keeps what passes a test. Choose draws from that, marks the record
 * and notes in the region whether such places have run out; ResetMovePointTran undoes both. Plain
 * look-ups such as GetQueuedPointTran go through First and change nothing. Characters hold a place
 * by `useing`, staff by a flag for each shift, and the two are kept apart.
 */
#include <algorithm>
#include <limits>

#include "frame/tables/extension_string.h"
#include "world/data_area_manager.h"
#include "world/layout/data_manager.h"
#include "world/points/point_manager.h"
#include "world/points/point_record.h"
#include "world/probability_util.h"

namespace {

constexpr float kBesideLine = 1.5f;  // metres from its head

// The marker must exist and carry a PointRecord, since the result is dereferenced at once.
PointRecord& Record(const Ref<Object>& point) { return *point->Get<PointRecord>(); }

// The kind is captured by value because the test outlives this call.
auto Free(NPCPointType kind) {
  return [kind](const PointRecord& record) { return !record.useing && record.pointType == kind; };
}

// Goes by the order in which the markers were made; a null handle when none fits.
template <class Fits>
Ref<Object> First(const PointManager::Points& points, Fits fits) {
  const auto found = std::ranges::find_if(points, fits);
  return found == points.end() ? nullptr : *found;
}

}  // namespace

// Works on a copy, so that erasing leaves the map's own list whole. The order is kept.
PointManager::Points PointManager::Select(const std::string& regionName, const Test& test) {
  Points points = GetRoomTransformMovePoints(regionName);
  std::erase_if(points, [&](const Ref<Object>& point) { return !test(Record(point)); });
  return points;
}

// Also notes when the region has no other such waypoint.
Ref<Object> PointManager::Choose(const std::string& regionName, const Test& test, bool mark, bool rand) {
  // A region without markers leaves here, before its full flag is touched.
  if (GetRoomTransformMovePoints(regionName).empty()) return nullptr;
  const Points points = Select(regionName, test);
  // One free place left and `mark` set means full; the same place with `mark` unset does not. The
  // flag belongs to the region, not to a kind, so it tells of the kind asked for last.
  SetRegionInfoBeFullOf(regionName, points.empty() || (points.size() == 1 && mark));
  if (points.empty()) return nullptr;
  const Ref<Object> point = rand ? ProbabilityUtil::OneOf(points) : points.front();
  // The tests passed in here accept free places alone, so an unset `mark` leaves the record as it
  // was.
  Record(point).useing = mark;
  return point;
}

Ref<Object> PointManager::GetMovePointTran(const std::string& regionName, NPCPointType pointType, bool mark) {
  return Choose(regionName, Free(pointType), mark);
}

Ref<Object> PointManager::GetMovePointTran(const std::string& regionName, NPCPointType pointType,
                                           NPCPointType pointType2, bool mark) {
  // Both kinds go into one pool and the chance follows the number of places: with three free ones
  // of the first kind and one of the second, the second comes up one time in four.
  const auto fits = [=](const PointRecord& record) { return Free(pointType)(record) || Free(pointType2)(record); };
  return Choose(regionName, fits, mark);
}

Ref<Object> PointManager::GetMovePointTran(const std::string& regionName, NPCPointType pointType, bool mark,
                                           bool rand) {
  return Choose(regionName, Free(pointType), mark, rand);
}

// Only looks: neither the record nor the region's full flag changes, so two calls may answer the
// same place.
Ref<Object> PointManager::GetMovePointTran(const std::string& regionName, NPCPointType pointType) {
  return ProbabilityUtil::OneOf(Select(regionName, Free(pointType)));
}

Ref<Object> PointManager::GetMovePointTran(const std::string& regionName) {
  const Ref<Object> point = ProbabilityUtil::OneOf(GetRoomTransformMovePoints(regionName));
  // A region that is not in the map at all is passed over silently; only a known one with an empty
  // list is logged.
  if (!point && movePointsTransformList.contains(regionName)) LogInfo("{} 没有位置！", regionName);
  return point;
}

// Beside the games, or else on the ways between the areas; never where others stand in line.
Ref<Object> PointManager::GetOnePointByType(NPCPointType pointType) {
  struct Line {
    Vec3 head;
    float length;  // metres
  };
  // Lines are gathered from all regions, not just the one searched, because a neighbour's queue
  // may reach into it.
  std::vector<Line> lines;
  for (const auto& [region, all] : movePointsTransformList) {
    const Ref<Object> head = GetQueuedPointTran(region);
    // The value is a text: "4" gives 4 + 1 = 5 metres to keep clear. This length counts for
    // MovePoint only; other kinds keep 1.5 metres from the head.
    const float longest = ToFloat(DataAreaManager::GetWaitPerNumValue(region)) + 1;
    if (head) lines.push_back({head->Position(), pointType == NPCPointType::MovePoint ? longest : kBesideLine});
  }
  Points points;
  // Adds to `points` the free places of one region that lie outside every line.
  const auto look_in = [&](const std::string& region) {
    for (const Ref<Object>& point : Select(region, Free(pointType))) {
      const auto here = [&](const Line& line) { return glm::distance(line.head, point->Position()) < line.length; };
      if (std::ranges::none_of(lines, here)) points.push_back(point);
    }
  };
  const auto& games = DataAreaManager::GetAllPlayGameAreaName();
  for (const auto& region : DataManager::Instance().MapDetails.UnlockRegionInfo)
    if (std::ranges::count(games, region->RegionName) > 0) look_in(region->RegionName);
  // The fallback runs only when no open game area had a place, and the same lines are kept clear
  // there.
  if (points.empty()) look_in(DataAreaManager::RegionId::other);
  const Ref<Object> point = ProbabilityUtil::OneOf(points);
  if (point) Record(point).useing = true;
  return point;
}

// Does not take what it finds. If `point` is itself free and of this kind, it competes too, at
// distance 0.
Ref<Object> PointManager::GetNearPointByPointType(const std::string& regionName, Ref<Object> point,
                                                  NPCPointType pointType) {
  Ref<Object> nearest = point;
  float shortest = std::numeric_limits<float>::max();
  for (const Ref<Object>& other : Select(regionName, Free(pointType))) {
    const float distance = glm::distance(other->Position(), point->Position());
    // With distances 3, 2 and 2 the third place wins, since an equal distance still replaces the
    // earlier one.
    if (distance > shortest) continue;  // of equal ones the last
    nearest = other;
    shortest = distance;
  }
  return nearest;
}

Ref<Object> PointManager::GetNearPointByPointType(Ref<Object> point, NPCPointType pointType) {
  return GetNearPointByPointType(Record(point).regionName, point, pointType);
}

// A null handle is accepted. One place given back is enough to make the region no longer full. The
// shift flags stay as they are.
void PointManager::ResetMovePointTran(Ref<Object> sphere) {
  if (!sphere) return;
  Record(sphere).useing = false;
  SetRegionInfoBeFullOf(Record(sphere).regionName, false);
}

// Uses find rather than [], so that asking for an unknown region does not add it. The shared empty
// list keeps the returned reference valid.
const PointManager::Points& PointManager::GetRoomTransformMovePoints(const std::string& regionName) {
  static const Points kNone;
  const auto found = movePointsTransformList.find(regionName);
  return found == movePointsTransformList.end() ? kNone : found->second;
}

PointManager::Points PointManager::GetAllMovePointTran(const std::string& regionName, NPCPointType pointType) {
  return Select(regionName, [&](const PointRecord& record) { return record.pointType == pointType; });
}

// The head is the LineUpPoint made first, so this relies on the order in which markers were
// created.
Ref<Object> PointManager::GetQueuedPointTran(const std::string& regionName) {
  return First(GetRoomTransformMovePoints(regionName),
               [](const Ref<Object>& point) { return Record(point).pointType == NPCPointType::LineUpPoint; });
}

Ref<Object> PointManager::GetMovePointByName(const std::string& regionName, std::string_view pointName) {
  return First(GetRoomTransformMovePoints(regionName),
               [&](const Ref<Object>& point) { return point->Name() == pointName; });
}

void PointManager::GetParkingPointNum(const std::string& regionName, int& total) {
  total = static_cast<int>(GetAllMovePointTran(regionName, NPCPointType::GuestPoint).size());
}

// Looks only at the flag of the shift asked for: a place held by day is still offered for the
// night. The flag is not set here.
Ref<Object> PointManager::GetRoomMovePointsInfo(const std::string& regionName, NPCPointType pointType,
                                                WorkType workType) {
  return First(GetRoomTransformMovePoints(regionName), [&](const Ref<Object>& point) {
    const PointRecord& record = Record(point);
    return record.pointType == pointType &&
           !(workType == WorkType::night ? record.haveNightEmploy : record.haveDayEmploy);
  });
}

void PointManager::ResetPointWorkType(Ref<Object> point, WorkType workType) {
  (workType == WorkType::night ? Record(point).haveNightEmploy : Record(point).haveDayEmploy) = false;
}

PointManager::Points PointManager::GetDealerPoints() {
  Points dealers;
  for (const auto& [region, points] : employerPointsList) {
    // The game may stand anywhere in the region's name.
    const auto plays = [&](const char* game) { return region.find(game) != region.npos; };
    if (!plays("baccarat") && !plays("roulette") && !plays("texas_poker")) continue;
    std::ranges::copy_if(points, std::back_inserter(dealers), [](const Ref<Object>& point) {
      const PointRecord& record = Record(point);
      // A place counts as soon as a character or the staff of either shift holds it.
      return record.useing || record.haveDayEmploy || record.haveNightEmploy;
    });
  }
  return dealers;
}
