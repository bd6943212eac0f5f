/*
 * Builds trigger boxes for map regions and switches a region from its locked look to its open one.
 * CreatRegion derives the box from the region's mesh points and leaves it inactive while the
 * region is locked; ShowRegionColliderAndItem later turns it on and hides the roof piece above.
 * Lookups go by object name under EquipParent, and by the roof names that tables Scene and
 * SceneArea give for the current map.
 */
#include <algorithm>
#include <limits>

#include "engine/physics/collider.h"
#include "frame/tables/cs_extensions.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "world/models/model.h"
#include "world/models/model_config.h"
#include "world/models/model_manager.h"

namespace {

const std::string& Map() { return Player().m_mapId; }

Row AreaRow(const std::string& regionName) {
  return Row::With("SceneArea", {{"scene_id", Map()}, {"area_id", regionName}});
}

}  // namespace

void ModelManager::CreatRegion(const RegionSaveInfo& regionSaveInfo, bool isLock) {
  const std::string& name = regionSaveInfo.RegionName;
  // The minmax calls below need at least one point, so a region without mesh data has to leave
  // here.
  if (name == "other" || regionSaveInfo.AreaMeshData.empty()) return;
  const Row area = AreaRow(name);
  if (area.Text("showInUI") == "0" && name != "manager_area") return;
  const auto [minX, maxX] = std::ranges::minmax(regionSaveInfo.AreaMeshData, {}, &AreaMeshData::x);
  const auto [minZ, maxZ] = std::ranges::minmax(regionSaveInfo.AreaMeshData, {}, &AreaMeshData::z);
  const int width = maxX.x - minX.x, depth = maxZ.z - minZ.z;
  const bool racecourse = Map() == "3" && name == "racecourse";

  const Ref<Object> region = engine::NewObject(name, EquipParent());
  region->SetTag(ModelConfig::EditorTagRegion);
  region->SetLayer("Region");
  const Ref<engine::BoxCollider> box = region->Add<engine::BoxCollider>();
  box->SetTrigger(true);
  // The extra 1 lets the box reach half a unit past the outermost points: x from 3 to 7 gives
  // width 4, a box 5 wide and a centre at 5. The racecourse of map 3 gets 8 for the same points,
  // about the same centre.
  box->SetSize(Vec3(racecourse ? 2 * width : width + 1, 1, depth + 1));
  region->SetLocalPosition(Vec3(minX.x + width * 0.5f, area.Float("height"), minZ.z + depth * 0.5f) - GetMapShiftPos());
  region->SetActive(!isLock);
}

Ref<Object> ModelManager::Roof() const {
  const std::string& roofs = Row("Scene", Map()).Text("roofs");
  return roofs.empty() ? nullptr : AllModel->Find(roofs);
}

Ref<Object> ModelManager::RoofPiece(const std::string& regionName) const {
  const std::string piece = AreaRow(regionName).Text("roof");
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
  // The bar belongs to the prefix so that region "a" doesn't pick up parts named "ab|...".
  const std::string prefix = regionName + "|";
  const std::string state = CSExtensions::EnumToString(regionBuildType);
  for (Ref<Object> part : roof->Descendants()) {
    const std::string& name = part->Name();
    if (!name.starts_with(prefix)) continue;
    const std::string_view rest = std::string_view(name).substr(prefix.size());
    // The state is the text up to the next bar, or all the rest when there is none: "a|X|2" and
    // "a|X" both show for state X and hide for the others.
    part->SetActive(rest.substr(0, rest.find('|')) == state);
  }
}

Ref<Object> ModelManager::GetRegionColliderByName(const std::string& regionName) {
  // While the roof piece is visible it stands in for the region; once it is hidden, the region's
  // own object is returned. The service table of map 1 skips the roof.
  if (Map() != "1" || regionName != "service_table")
    if (const Ref<Object> piece = RoofPiece(regionName); piece && piece->ActiveInScene()) return piece;
  return RegionObject(regionName);
}

Vec3 ModelManager::GetRegionCentreByName(const std::string& regionName) {
  const Ref<Object> region = RegionObject(regionName);
  // An unknown region gives the zero vector, the same as a region that stands at the origin.
  return region ? region->Position() : Vec3(0);
}

Ref<Object> ModelManager::RegionObject(const std::string& regionName) const {
  // When several children share the name, the last one wins.
  Ref<Object> last;
  for (Ref<Object> child : EquipParent()->Children())
    if (child->Name() == regionName) last = child;
  return last;
}
