#include <algorithm>

#include "frame/object_pool_manager.h"
#include "world/layout/data_manager.h"
#include "world/layout/layout_text.h"
#include "world/models/facility_rows.h"
#include "world/models/item_colliders.h"
#include "world/models/model.h"
#include "world/models/model_config.h"
#include "world/models/model_manager.h"
#include "world/models/model_type.h"
#include "world/points/parking_spots.h"

namespace {

// Items that people sit, lie or work at bring their waypoint along.
struct Seat {
  std::string_view family;  // or an item's id
  NPCPointType kind;
  int count = 1;  // places
  Vec3 shift{0}, turn{0};
};
const Seat kSeats[] = {
    {"KVX_K_xiaoshafa", NPCPointType::SofaPoint},
    {"KV3_G_xiaoshafa", NPCPointType::SofaPoint},
    {"KV2_K_xiaoshafa", NPCPointType::SofaPoint},
    {"KV5_G_xiaoshafa", NPCPointType::SofaPoint},
    {"KV6_G_xiaoshafa", NPCPointType::SofaPoint},
    {"KVX_K_dashafa", NPCPointType::SofaPoint, 2},
    {"KV2_K_dashafa", NPCPointType::SofaPoint, 2},
    {"KV6_G_dashafa", NPCPointType::SofaPoint, 2},
    {"KV3_G_tangyi", NPCPointType::GuestPoint},
    {"KV4_CT_yizi", NPCPointType::GuestPoint},
    {"KV4_WQ_tangyi", NPCPointType::GuestPoint},
    {"KV3_G_jiushengta", NPCPointType::StaffPoint},
    {"KV1_K_chuang", NPCPointType::BedPoint},
    {"KV3_SVIPF_dachuang", NPCPointType::BedPoint},
    {"KV4_G_chuang", NPCPointType::BedPoint},
    {"KV5_G_chuang", NPCPointType::BedPoint},
    {"KV6_K_chuang", NPCPointType::BedPoint},
    {"KV3_G_gangqing", NPCPointType::SecondStaffPoint, 1, Vec3(0), {0, 90, 0}},
    {"5080501", NPCPointType::SecondStaffPoint, 1, {0, 0, -2}},
};

const Seat* FindSeat(std::string_view family, int itemID) {
  const std::string id = std::to_string(itemID);
  const auto seat = std::ranges::find_if(kSeats, [&](const Seat& s) { return s.family == family || s.family == id; });
  return seat == std::end(kSeats) ? nullptr : seat;
}

}  // namespace

Ref<Object> ModelManager::CreatItem(const ItemInfo& itemInfo, bool init, const std::string& regionName, bool isLock,
                                    bool addMovePoint) {
  const RowData* row = FacilityRows::Instance().Model(itemInfo.ModelType);
  const size_t slot = static_cast<size_t>(FacilityRows::Number(row, "index"));
  if (!row || slot >= Models.size() || !Models[slot]) {
    LogInfo("Creat Model Error >>>> {} >> {}", itemInfo.RegionName, itemInfo.ItemID);
    return nullptr;
  }
  const Ref<Object> item = Instantiate(Models[slot], EquipParent());
  Model& model = *item->Get<Model>();
  model.ItemID = itemInfo.ItemID;
  model.ModelStateType = ModelStateType::Equip;

  DataManager& data = DataManager::Instance();
  if (FacilityRows::Number(row, "type") == static_cast<int>(ModelType::Table))
    data.GetRelationItem(itemInfo, addMovePoint, isLock, init);
  const Seat* seat = addMovePoint ? FindSeat(layout_text::Family(item->Name()), itemInfo.ItemID) : nullptr;
  if (seat)
    data.CreatPoint(itemInfo, seat->kind, seat->count, seat->shift, seat->turn);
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
    point.StartPosition = {spot.position - GetMapShiftPos()};
    point.StartRotation = engine::FromEuler({0, spot.angle, 0});
    point.RegionName = itemInfo.RegionName;
    DataManager::Instance().AddPoint(point);
  }
  if (!itemEff) return;
  item->Get<Model>()->YanwuEff = false;
  if (const Ref<Object> smoke = TakeSmoke()) {
    smoke->SetLocalPosition(spots.back().position - GetMapShiftPos());
    StartTask(Recycle(smoke, 2));
  }
}

Ref<Object> ModelManager::TakeSmoke() {
  const auto original = DataManager::Instance().Configuration<Template>("yanwu");
  if (!original) return nullptr;
  const Ref<Object> smoke = ObjectPoolManager::Instance().GetObject(original->Root()->Name());
  if (smoke) smoke->SetParent(EquipParent(), Keep::World);
  return smoke;
}
