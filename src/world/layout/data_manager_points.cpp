/*
 * Adds what placed items bring along: single waypoints through CreatPoint, and the chairs and
 * waypoints of a table through GetRelationItem. A table finds its parts in mapInfo by a key made
 * from its own position, which they carry as RelationID. New waypoints go through AddPoint, which
 * drops one whose spot is taken, so placing a table again at the same spot does not double them.
 * The layout must be loaded first, as it supplies mapInfo and the region lists.
 */
#include <algorithm>

#include "engine/log.h"
#include "world/layout/data_manager.h"
#include "world/layout/layout_text.h"
#include "world/map_rules.h"
#include "world/models/facility_rows.h"
#include "world/models/model.h"
#include "world/models/model_manager.h"

using engine::Quat;
using engine::Vec3;

namespace {

// The kind is stored as type and as level. RelationID stays empty, and callers with a table fill
// it in.
ItemDetails PointOf(int kind, const std::string& region, Vec3 position, Quat rotation) {
  ItemDetails point;
  point.ModelType = kind;
  point.ModelKeyID = DataManager::kItemWaypoint;
  point.ModelLevel = kind;
  point.StartPosition = {position};
  point.StartRotation = rotation;
  point.RegionName = region;
  return point;
}

// Uses the first position and takes off the map's shift, as is done for the waypoints read with
// the layout, so distances between the two are meaningful.
Vec3 ScenePlace(const ItemInfo& entry) {
  return layout_text::ToPositions(entry.StartPosition).front() - ModelManager::GetMapShiftPos();
}

// What guests do on the chairs of a table.
NPCPointType SeatKind(const ItemInfo& table) {
  const Row level("SceneAreaFacilityLevel", table.ItemID);
  // The model is looked at before "table_dec", so these two families give TailorSittingPoint even
  // where that column is 3.
  const std::string_view family = map_rules::Family(Row("Model", level.Int("model_id")).Text("model"));
  if (family == "KV4_G_chayizhuo" || family == "KV4_JB_zhuozi") return NPCPointType::TailorSittingPoint;
  return level.Int("table_dec") == 3 ? NPCPointType::SofaPoint : NPCPointType::GuestPoint;
}

// A chair has the level of its table, as far as it has that many.
void FollowTable(ItemInfo& chair, const ItemInfo& table) {
  if (chair.ModelLevel == table.ModelLevel) return;
  chair.ModelLevel = table.ModelLevel;
  // A table at level 0 gives its chairs level 0 but the model of level 1. If the chair has no row
  // for the table's level, say 5, it falls back to the model of level 1, not to the highest it
  // has.
  int model = LevelRow(chair.ModelKeyID, std::max(table.ModelLevel, 1)).Int("model_id");
  if (model == 0) model = LevelRow(chair.ModelKeyID, 1).Int("model_id");
  chair.ModelType = model;
}

}  // namespace

void DataManager::AddPoint(const ItemDetails& point) {
  const auto list = MapDetails.MovePointDetails.find(point.RegionName);
  if (list == MapDetails.MovePointDetails.end()) {
    engine::LogWarning("a waypoint belongs to the unknown region \"{}\"", point.RegionName);
    return;
  }
  // Compares first positions and ignores the kind: the point that came first keeps the spot.
  const bool taken = std::ranges::any_of(list->second, [&](const Item& other) {
    return glm::distance(other->StartPosition.front(), point.StartPosition.front()) <= map_rules::kSameSpot;
  });
  if (!taken) list->second.push_back(std::make_shared<ItemDetails>(point));
}

void DataManager::CreatPoint(const ItemInfo& itemInfo, NPCPointType pointType, int /*count*/, Vec3 shiftPos,
                             Vec3 shiftRot) {
  // Both shifts are subtracted: x 5 with a map shift of 2 and `shiftPos` 1 ends at 2.
  const Vec3 position = ScenePlace(itemInfo) - shiftPos;
  const Vec3 angles = engine::ToEuler(layout_text::ToRotation(itemInfo.StartRotation)) - shiftRot;
  ItemDetails point = PointOf(static_cast<int>(pointType), itemInfo.RegionName, position, engine::FromEuler(angles));
  AddPoint(point);
}

void DataManager::GetRelationItem(const ItemInfo& itemInfo, bool addMovePoint, bool isLock, bool init) {
  // Made from the position as the text has it, before the map's shift comes off. It is built from
  // the parsed numbers, so a different spelling of the same number gives the same key.
  const std::string key = layout_text::RelationKey(layout_text::ToVector(itemInfo.StartPosition));
  const auto region = std::ranges::find(mapInfo.SaveRegionInfo, itemInfo.RegionName, &RegionSaveInfo::RegionName);
  if (region == mapInfo.SaveRegionInfo.end()) {
    engine::LogWarning("item {} belongs to the unknown region \"{}\"", itemInfo.ItemID, itemInfo.RegionName);
    return;
  }
  const NPCPointType seat = SeatKind(itemInfo);
  // Held by reference, so the level and model set by FollowTable stay in mapInfo for the next
  // call.
  for (ItemInfo& chair : region->MapItemData) {
    if (chair.RelationID != key) continue;
    FollowTable(chair, itemInfo);
    const engine::Ref<engine::Object> placed =
        ModelManager::Instance->CreatItem(chair, init, region->RegionName, false, addMovePoint);
    // A chair without an object gets no seat either.
    if (!placed) continue;
    if (isLock) placed->SetActive(false);
    if (!addMovePoint) continue;
    if (!init) placed->Get<Model>()->UpgradeItemEff(true);
    // The seat is where the chair is and turns as it does; its kind comes from the table.
    ItemDetails point = PointOf(static_cast<int>(seat), chair.RegionName, ScenePlace(chair),
                                layout_text::ToRotation(chair.StartRotation));
    point.RelationID = chair.RelationID;
    AddPoint(point);
  }
  if (!addMovePoint) return;
  // Comes after the chairs, so where a waypoint of the table shares a spot with a seat, the seat
  // stays.
  for (const ItemInfo& entry : region->MovePointData) {
    if (entry.RelationID != key) continue;
    ItemDetails point = PointOf(entry.ModelType - map_rules::kWaypoint, entry.RegionName, ScenePlace(entry),
                                layout_text::ToRotation(entry.StartRotation));
    point.RelationID = key;
    AddPoint(point);
  }
}
