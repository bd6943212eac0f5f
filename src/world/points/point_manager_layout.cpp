/*
 * Answers places and chair directions from the layout records of the map instead of from the
 * markers in the scene. The records are shared with the rest of the program, so a change to
 * FullCount is seen by whoever reads them. A region marked full offers no places until
 * SetRoomMovePoint clears its flag.
 */
#include <algorithm>

#include "world/layout/data_manager.h"
#include "world/points/point_manager.h"
#include "world/probability_util.h"

namespace {

using Records = std::vector<std::shared_ptr<ItemDetails>>;

MapDetails& Layout() { return DataManager::Instance().MapDetails; }

// An unknown region reads as one without records, which lets the loops below run without a check.
const Records& RecordsOf(const MapDetails::Items& items, const std::string& regionName) {
  static const Records kNone;
  const auto found = items.find(regionName);
  return found == items.end() ? kNone : found->second;
}

// Compares whole names among the open regions; one that is not open never counts as full.
bool IsFull(const std::string& regionName) {
  return std::ranges::any_of(Layout().UnlockRegionInfo,
                             [&](const auto& region) { return region->BeFullOf && region->RegionName == regionName; });
}

}  // namespace

std::vector<Vec3> PointManager::GetRoomMovePointsInfo(const std::string& regionName) {
  std::vector<Vec3> places;
  if (IsFull(regionName)) return places;
  for (const auto& record : RecordsOf(Layout().MovePointDetails, regionName))
    places.insert(places.end(), record->StartPosition.begin(), record->StartPosition.end());
  return places;
}

Vec3 PointManager::GetRoomRandomMovePoint(const std::string& regionName, bool mask) {
  struct Place {
    // Points at the layout's own record, so that `mask` can raise the count there.
    ItemDetails* record;
    Vec3 position;
  };
  std::vector<Place> free;
  if (!IsFull(regionName))
    for (const auto& record : RecordsOf(Layout().MovePointDetails, regionName))
      for (size_t i = record->FullCount; i < record->StartPosition.size(); ++i)
        free.push_back({record.get(), record->StartPosition[i]});
  // The origin stands for "no place".
  if (free.empty()) return Vec3(0);
  const Place place = ProbabilityUtil::OneOf(free);
  if (mask) ++place.record->FullCount;
  return place.position;
}

void PointManager::SetRoomMovePoint(const std::string& regionName, Vec3 point) {
  for (const auto& record : RecordsOf(Layout().MovePointDetails, regionName)) {
    for (const Vec3& position : record->StartPosition) {
      // Half a metre of tolerance, as the caller passes a position and not an index.
      if (glm::distance(position, point) > 0.5f) continue;
      // Stops at zero, so giving back too often cannot make the count negative.
      record->FullCount = std::max(record->FullCount - 1, 0);
      SetRegionInfoBeFullOf(regionName, false);
    }
  }
}

Quat PointManager::GetChairRotation(const std::string& regionName, Vec3 point) {
  if (!Layout().MapItemDetails.contains(regionName)) {
    LogInfo("not contain :{}", regionName);
    return engine::kNoTurn;
  }
  for (const auto& item : RecordsOf(Layout().MapItemDetails, regionName)) {
    for (const Vec3& position : item->StartPosition) {
      // The chair takes the height of `point`, which leaves the horizontal distance: a chair at
      // (2, 0, 3) fits a point at (2.6, 1.2, 3), being 0.6 away.
      if (glm::distance(Vec3(position.x, point.y, position.z), point) > 1) continue;
      const Quat& turn = item->StartRotation;
      LogInfo("({}, {}, {}, {})", turn.x, turn.y, turn.z, turn.w);
      return turn;
    }
  }
  LogInfo("not find chiar rotation");
  return engine::kNoTurn;
}
