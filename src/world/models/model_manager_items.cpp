/*
 * Makes a placed item from its template, together with what belongs to it: related items,
 * waypoints or colliders, and parking places. CreatItem takes the template from Models by the
 * item's table row and leaves relations and waypoints to DataManager. Places come in layout
 * coordinates: the item's own is shifted later by Model, those of parking spots right here. Smoke
 * is borrowed from a pool, and each borrower has to see that it goes back.
 */
#include <algorithm>

#include "frame/object_pool_manager.h"
#include "frame/tables/row.h"
#include "world/layout/data_manager.h"
#include "world/layout/layout_text.h"
#include "world/map_rules.h"
#include "world/models/item_colliders.h"
#include "world/models/model.h"
#include "world/models/model_config.h"
#include "world/models/model_manager.h"
#include "world/models/model_type.h"
#include "world/points/parking_spots.h"

Ref<Object> ModelManager::CreatItem(const ItemInfo& itemInfo, bool init, const std::string& regionName, bool isLock,
                                    bool addMovePoint) {
  const Row row("Model", itemInfo.ModelType);
  // A negative index turns into a huge number here, so the one comparison below catches it along
  // with those past the end.
  const size_t slot = static_cast<size_t>(row.Int("index"));
  if (!row || slot >= Models.size() || !Models[slot]) {
    LogInfo("Creat Model Error >>>> {} >> {}", itemInfo.RegionName, itemInfo.ItemID);
    return nullptr;
  }
  const Ref<Object> item = Instantiate(Models[slot], EquipParent());
  Model& model = *item->Get<Model>();
  model.ItemID = itemInfo.ItemID;
  model.ModelStateType = ModelStateType::Equip;

  DataManager& data = DataManager::Instance();
  if (row.Int("type") == static_cast<int>(ModelType::Table)) data.GetRelationItem(itemInfo, addMovePoint, isLock, init);
  const map_rules::Seat* seat =
      addMovePoint ? map_rules::FindSeat(map_rules::Family(item->Name()), itemInfo.ItemID) : nullptr;
  // A seat gets waypoints in place of colliders, so that people can reach it. Both offsets change
  // sign: `ahead` 2 is passed as z -2, and `turned` -90 as 90. Without `addMovePoint` no seat is
  // looked up, and even a sofa goes on to AddItemColliders.
  if (seat)
    data.CreatPoint(itemInfo, seat->kind, seat->places, {0, 0, -seat->ahead}, {0, -seat->turned, 0});
  else
    AddItemColliders(item, itemInfo);
  if (itemInfo.RegionName == "parking_area" || itemInfo.RegionName == "ship_area") {
    CreatParkingPoint(itemInfo, 0, true, item);
    item->SetLayer("Outdoor");
    for (Ref<Object> part : item->Descendants(false)) part->SetLayer("Outdoor");
  }
  if (item->Tag() != ModelConfig::EditorTagMovePoint) item->SetTag(ModelConfig::EditorTagModel);

  model.StartPosition = layout_text::ToVector(itemInfo.StartPosition);
  model.StartRotation = layout_text::ToRotation(itemInfo.StartRotation);
  model.StartScale = layout_text::ToVector(itemInfo.StartScale);
  model.RegionName = regionName;
  model.RelationID = itemInfo.RelationID;
  // Still the layout place; Model::OnStart takes off the map shift. Subtracting it here as well
  // would move the item twice.
  item->SetLocalPosition(model.StartPosition);
  item->SetRotation(model.StartRotation);
  item->SetActive(!isLock);
  return item;
}

void ModelManager::CreatParkingPoint(const ItemInfo& itemInfo, int itemID, bool itemEff, Ref<Object> item) {
  const std::vector<ParkingSpot> spots = ParkingSpots(itemID ? itemID : itemInfo.ItemID);
  if (spots.empty()) return;
  for (const ParkingSpot& spot : spots) {
    ItemDetails point;
    point.ModelType = point.ModelLevel = static_cast<int>(NPCPointType::GuestPoint);
    point.ModelKeyID = DataManager::kItemWaypoint;
    // A waypoint has no Model to shift it later, so the shift comes off at once.
    point.StartPosition = {spot.position - GetMapShiftPos()};
    point.StartRotation = engine::FromEuler({0, spot.angle, 0});
    point.RegionName = itemInfo.RegionName;
    DataManager::Instance().AddPoint(point);
  }
  // From here on `item` must not be empty; a caller without effects may pass an empty one.
  if (!itemEff) return;
  // The smoke at the last spot replaces that of the item, whose later upgrades bounce without any.
  item->Get<Model>()->YanwuEff = false;
  if (const Ref<Object> smoke = TakeSmoke()) {
    smoke->SetLocalPosition(spots.back().position - GetMapShiftPos());
    StartTask(Recycle(smoke, 2));
  }
}

Ref<Object> ModelManager::TakeSmoke() {
  const auto original = DataManager::Instance().Configuration<Template>("yanwu");
  if (!original) return nullptr;
  // The pool goes by the name of the template's root, so SortItems must have filled it from the
  // same template.
  const Ref<Object> smoke = ObjectPoolManager::Instance().GetObject(original->Root()->Name());
  if (smoke) smoke->SetParent(EquipParent(), Keep::World);
  return smoke;
}
