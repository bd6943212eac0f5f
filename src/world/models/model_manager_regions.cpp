#include <algorithm>
#include <limits>

#include "engine/physics/collider.h"
#include "frame/tables/cs_extensions.h"
#include "frame/tables/excel_data_helper.h"
#include "net/global_data_manater.h"
#include "world/models/model.h"
#include "world/models/model_config.h"
#include "world/models/model_manager.h"

namespace {

const std::string& Map() { return GlobalDataManater::Instance().m_mapId; }

std::string AreaCell(const std::string& regionName, const char* column) {
  ExcelDataHelper& tables = ExcelDataHelper::Instance();
  return tables.GetValue(tables.GetRow("SceneArea", {"scene_id", Map(), "area_id", regionName}), column);
}

// Of the middle of a region's trigger, in layout metres.
float Height(const std::string& regionName) {
  struct Storey {
    const char* map;
    float height;
    std::vector<std::string_view> regions;
  };
  static const std::vector<Storey> storeys = {
      {"1", 7, {"nroom_1", "nroom_2", "nroom_3", "viproom", "guest_room_1", "guest_room_2"}},
      {"2", -20, {"ship_area"}},
      {"2",
       7.2f,
       {"chip_room", "black_jack", "roulette", "slot_machine", "pull_machine", "nroom_1", "nroom_2", "nroom_3",
        "manager_area"}},
      {"2", 16, {"swimming_pool", "bbq", "viproom_1", "viproom_2", "service_table"}},
      {"3",
       3.7f,
       {"nroom_1", "nroom_2", "nroom_3", "nroom_4", "nroom_5", "nroom_6", "nroom_7", "nroom_8", "viproom_1",
        "viproom_2", "viproom_3", "viproom_4"}},
      {"3", 4.28f, {"game_area"}},
      {"4", -2.86f, {"parking_area"}},
      {"4", 1.2f, {"chip_room"}},
      {"4", 0.69f, {"bar"}},
      {"4", 2.37f, {"restaurant", "nroom_1"}},
      {"4", 3.85f, {"oxygen_room", "nroom_2", "nroom_3"}},
      {"4", 5.5f, {"manager_area", "guest_room"}},
      {"4", 6.96f, {"viproom_1"}},
      {"4", 11.29f, {"viproom_2", "ski_resort"}},
      {"4", 1.54f, {"hot_spring", "texas_poker"}},
      {"5",
       4.43f,
       {"nroom_1", "nroom_2", "nroom_3", "nroom_4", "nroom_5", "nroom_6", "guest_room_1", "guest_room_2", "viproom_1",
        "viproom_2"}},
      {"5", 2.94f, {"future_race", "shuttle_time"}},
      {"5", 1.9f, {"slot_machine", "texas_poker", "pull_machine", "oxygen_room", "manager_area"}},
      {"5", 2.2f, {"service_table"}},
      {"101", 1.89f, {"chip_room", "service_table"}},
      {"101", 10.8f, {"dance_hall", "nroom_1", "nroom_2"}},
      {"101",
       6.17f,
       {"secret_room", "oxygen_room", "manager_area", "guest_room_1", "guest_room_2", "viproom_1", "viproom_2"}},
      {"101", -3.73f, {"haunted_house"}},
  };
  for (const Storey& storey : storeys)
    if (Map() == storey.map && std::ranges::count(storey.regions, regionName) > 0) return storey.height;
  return 0.7f;
}

}  // namespace

void ModelManager::CreatRegion(const RegionSaveInfo& regionSaveInfo, bool isLock) {
  const std::string& name = regionSaveInfo.RegionName;
  if (name == "other" || regionSaveInfo.AreaMeshData.empty()) return;
  if (AreaCell(name, "showInUI") == "0" && name != "manager_area") return;
  const auto [minX, maxX] = std::ranges::minmax(regionSaveInfo.AreaMeshData, {}, &AreaMeshData::x);
  const auto [minZ, maxZ] = std::ranges::minmax(regionSaveInfo.AreaMeshData, {}, &AreaMeshData::z);
  const int width = maxX.x - minX.x, depth = maxZ.z - minZ.z;
  const bool racecourse = Map() == "3" && name == "racecourse";

  const Ref<Object> region = engine::NewObject(name, EquipParent());
  region->SetTag(ModelConfig::EditorTagRegion);
  region->SetLayer("Region");
  const Ref<engine::BoxCollider> box = region->Add<engine::BoxCollider>();
  box->SetTrigger(true);
  box->SetSize(Vec3(racecourse ? 2 * width : width + 1, 1, depth + 1));
  region->SetLocalPosition(Vec3(minX.x + width * 0.5f, Height(name), minZ.z + depth * 0.5f) - GetMapShiftPos());
  region->SetActive(!isLock);
}

Ref<Object> ModelManager::Roof() const {
  static const std::map<std::string, std::string> roofs = {
      {"1", ModelConfig::Map1RoofPath}, {"2", ModelConfig::Map2RoofPath}, {"3", ModelConfig::Map3RoofPath},
      {"4", ModelConfig::Map4RoofPath}, {"5", ModelConfig::Map5RoofPath}, {"101", ModelConfig::Map101RoofPath}};
  const auto path = roofs.find(Map());
  return path == roofs.end() ? nullptr
                             : AllModel->Find(std::string_view(path->second).substr(0, path->second.size() - 1));
}

Ref<Object> ModelManager::RoofPiece(const std::string& regionName) const {
  const std::string piece = AreaCell(regionName, "roof");
  const Ref<Object> roof = Roof();
  return piece.empty() || !roof ? nullptr : roof->Find(piece);
}

void ModelManager::ShowRegionColliderAndItem(const std::string& regionName) {
  for (Ref<Object> child : EquipParent()->Children()) {
    if (child->Name() == "Jingpai_" + regionName) {
      child->SetActive(false);
    } else {
      const Ref<Model> item = child->Get<Model>();
      if (child->Name() == regionName || (item && item->RegionName == regionName)) child->SetActive(true);
    }
  }
  if (const Ref<Object> piece = RoofPiece(regionName)) piece->SetActive(false);
}

void ModelManager::ChangeRegionBuildType(const std::string& regionName, RegionBuildType regionBuildType) {
  const Ref<Object> roof = Roof();
  if (!roof) return;
  const std::string prefix = regionName + "|";
  const std::string state = CSExtensions::EnumToString(regionBuildType);
  for (Ref<Object> part : roof->Descendants()) {
    const std::string& name = part->Name();
    if (!name.starts_with(prefix)) continue;
    const std::string_view rest = std::string_view(name).substr(prefix.size());
    part->SetActive(rest.substr(0, rest.find('|')) == state);
  }
}

Ref<Object> ModelManager::GetRegionColliderByName(const std::string& regionName) {
  if (Map() != "1" || regionName != "service_table")
    if (const Ref<Object> piece = RoofPiece(regionName); piece && piece->ActiveInScene()) return piece;
  return RegionObject(regionName);
}

Vec3 ModelManager::GetRegionCentreByName(const std::string& regionName) {
  const Ref<Object> region = RegionObject(regionName);
  return region ? region->Position() : Vec3(0);
}

Ref<Object> ModelManager::RegionObject(const std::string& regionName) const {
  Ref<Object> last;
  for (Ref<Object> child : EquipParent()->Children())
    if (child->Name() == regionName) last = child;
  return last;
}
