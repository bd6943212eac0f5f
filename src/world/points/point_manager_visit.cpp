/*
 * Picks a waypoint for a sightseeing visitor. Offered gives the range of graph numbers for the
 * kind, map and region; the free places within it are split into two groups, and `region` decides
 * which is tried first. The numbers must match the graph built last, because pathId refers to
 * that.
 */
#include <algorithm>

#include "engine/random.h"
#include "player/global_data_manater.h"
#include "world/points/point_manager.h"
#include "world/points/point_record.h"
#include "world/probability_util.h"

namespace {

// Numbers of waypoints in the visitors' graph.
struct Numbers {
  int first, last;
  bool Hold(const PointRecord& record) const { return record.pathId >= first && record.pathId <= last; }
};
constexpr Numbers kSecondGroup{32, 46};  // of the photo spots on map 2

Numbers Offered(NPCPointType kind, const std::string& map, int region) {
  // Last lies before first, so no number is held.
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

Ref<Object> PointManager::GetVistMovePointTran(const std::string& regionName, NPCPointType pointType, bool mark,
                                               int region) {
  if (GetRoomTransformMovePoints(regionName).empty()) return nullptr;
  const std::string& map = Player().m_mapId;
  const Numbers offered = Offered(pointType, map, region);
  const Points points = Select(regionName, [&](const PointRecord& record) {
    if (record.pointType != pointType) return false;
    // A VisitGetOffPoint may be shared: neither its number nor its being taken matters.
    return pointType == NPCPointType::VisitGetOffPoint || (!record.useing && offered.Hold(record));
  });
  SetRegionInfoBeFullOf(regionName, points.empty() || (points.size() == 1 && mark));
  if (points.empty()) LogInfo("{} 房间已满！pointRecord.pathId", regionName);

  Points first, second;
  for (const Ref<Object>& point : points) {
    // On map 2 the photo range 31 to 60 splits into 32 to 46 as second group and 31 with 47 to 60
    // as first.
    const bool later =
        map == "2" && pointType == NPCPointType::VisitPhotoPoint && kSecondGroup.Hold(*point->Get<PointRecord>());
    (later ? second : first).push_back(point);
  }
  const bool chance = engine::Random::Int(0, 100) < 50;
  // Regions 3 and -2 try the second group first, other positive ones half the time, the rest
  // never.
  const bool second_first = region == 3 || region == -2 || (region > 0 && chance);
  const Points& liked = second_first ? second : first;
  // An empty preferred group gives way to the other one.
  const Points& group = liked.empty() ? (second_first ? first : second) : liked;
  const bool offers = map == "1" || (map == "2" && region != 0 && region >= -2);
  if (group.empty() || !offers) return nullptr;
  const Ref<Object> point = ProbabilityUtil::OneOf(group);
  PointRecord& record = *point->Get<PointRecord>();
  // Must compare addresses, as it asks which group was drawn from, not what it contains.
  record.right = region > 0 && &group == &second;
  record.useing = mark;
  return point;
}
