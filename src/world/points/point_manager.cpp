/*
 * Turns the layout's waypoint records into point objects for the unlocked regions.
 * AddMovePathPoints can be called again after more regions or records have come in: records_done_
 * remembers how far each region has got, so only new records make points. The points hang under
 * one parent and are listed by region, by staff use and all together, until OnDispose clears
 * everything.
 */
#include "world/points/point_manager.h"

#include <algorithm>

#include "engine/physics/collider.h"
#include "frame/define.h"
#include "world/data_area_manager.h"
#include "world/layout/data_manager.h"
#include "world/models/model_config.h"
#include "world/points/point_record.h"

namespace {

MapDetails& Layout() { return DataManager::Instance().MapDetails; }

Ref<Object> NewParent() {
  Ref<Object> parent = engine::NewObject(Define::ParentName::point_parent);
  // Layout positions are local, so this parent has to stand where the parent of the items stands
  // for points and items to line up.
  if (const Ref<Object> items = Find(ModelConfig::MapTypeEquip)) parent->SetPosition(items->Position());
  return parent;
}

// In VIP rooms only the seats of tables count.
bool IsLooseSeat(const ItemDetails& record) {
  return record.ModelType == static_cast<int>(NPCPointType::GuestPoint) && record.RelationID.empty();
}

}  // namespace

const PointManager::Points& PointManager::AddMovePathPoints() {
  for (const auto& region : Layout().UnlockRegionInfo)
    MakePoints(region->RegionName, !DataAreaManager::IsPlayVipRoomArea(region->RegionName));
  return pathPointsList;
}

void PointManager::MakePoints(const std::string& regionName, bool loose_seats) {
  const auto layout = Layout().MovePointDetails.find(regionName);
  if (layout == Layout().MovePointDetails.end()) return;
  if (!movePointParent) movePointParent = NewParent();
  Points& points = movePointsTransformList[regionName];
  const auto& records = layout->second;
  // The counter is a reference into records_done_, so the next call goes on from here. Skipped
  // seats count as done too and aren't looked at again.
  for (size_t& number = records_done_[regionName]; number < records.size(); ++number) {
    const ItemDetails& record = *records[number];
    if (!loose_seats && IsLooseSeat(record)) continue;
    for (size_t place = 0; place < record.StartPosition.size(); ++place) {
      const Ref<Object> point = CreatePoint(movePointParent, record.StartPosition[place], regionName, record.ModelType,
                                            static_cast<NPCPointType>(record.ModelType), record.RelationID);
      // Region, record and place in a row: "bar", 12 and 0 give "bar120".
      point->SetName(regionName + std::to_string(number) + std::to_string(place));
      point->SetLocalRotation(record.StartRotation);
      points.push_back(point);
      pathPointsList.push_back(point);
    }
  }
}

Ref<Object> PointManager::CreatePoint(Ref<Object> parent, Vec3 position, const std::string& regionName, int modelType,
                                      NPCPointType pointType, const std::string& relationID) {
  Ref<Object> point = engine::NewObject(regionName, parent);
  point->SetLocalPosition(position + Vec3(0, hightOffset, 0));
  point->SetLayer(Define::LayerName::point);
  // Sight between points is tested with line casts that must hit the target, so a point needs a
  // collider.
  point->Add<engine::SphereCollider>();
  PointRecord& record = *point->Add<PointRecord>();
  record.regionName = regionName;
  record.modelType = modelType;
  record.pointType = pointType;
  record.relationID = relationID;
  // Staff points are listed here, whereas the path lists are filled by MakePoints; a point made by
  // a direct call isn't in those.
  if (pointType == NPCPointType::StaffPoint) employerPointsList[regionName].push_back(point);
  return point;
}

void PointManager::OnDispose() {
  // The points are children of this object and go with it.
  if (movePointParent) Destroy(movePointParent);
  movePointParent = nullptr;
  movePointsTransformList.clear();
  employerPointsList.clear();
  pathPointsList.clear();
  // Without this, the next AddMovePathPoints would take the old records for done and make no
  // points for them.
  records_done_.clear();
}
