/*
 * Creates, replaces and highlights placed items when a facility is previewed or upgraded, and
 * converts between items and facility ids. UpgradeItem either creates a first-level item or finds
 * the placed one and hands it to ReplaceItem or Highlight. Items that belong together are tied by
 * a key: a dependent item's RelationID equals the key made from its owner's StartPosition.
 * Facility ids are built from the order of a region's items in the layout, so that order must stay
 * as it is.
 */
#include <algorithm>
#include <cmath>

#include "engine/motion/animator.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "world/layout/data_manager.h"
#include "world/layout/layout_text.h"
#include "world/map_rules.h"
#include "world/models/model.h"
#include "world/models/model_manager.h"
#include "world/scene_helper.h"

using engine::Animator;

namespace {

constexpr const char* kCableCar = "KV4_HXC_lanche";

// Items that would come apart if each part bounced by itself.
bool BouncesAsOne(int itemID) {
  static constexpr int kItems[] = {3077101,   4127101,   5140701,   101130101, 101130201,
                                   101130301, 101130401, 101130501, 101131201};
  static constexpr std::string_view kFamilies[] = {kCableCar,       "KV6_CT_shiwuzhuo", "KV6_G_shafazhuo",
                                                   "KV6_WH_zhuozi", "KV6_JT_fazhen",    "KV6_CT_zhuozi"};
  static constexpr std::string_view kNames[] = {
      "KV4_G_mao",           "KV1_G_yugang",       "KV3_G_yugang",   "KV5_G_touyingshijian",
      "KV5_G_biaobenrongqi", "KV5_G_touyingdiqiu", "KV6_G_lizhutai", "KV6_G_guazhutai"};
  // The item id is a row of SceneAreaFacilityLevel, which leads to the model row. Ids, name
  // families, full names and the column one_piece are alternatives: one match is enough.
  const Row model("Model", Row("SceneAreaFacilityLevel", itemID).Int("model_id"));
  const std::string& name = model.Text("model");
  return (itemID >= 2050301 && itemID <= 2050307) || std::ranges::count(kItems, itemID) > 0 ||
         std::ranges::count(kFamilies, map_rules::Family(name)) > 0 || std::ranges::count(kNames, name) > 0 ||
         model.Bool("one_piece");
}

// Lights and effects never take part in a highlight.
bool KeepsItsLook(const std::string& name) {
  static constexpr std::string_view kNames[] = {"faguang01", "diqiuguang01", "diqiuguang02", "diqiu01", "diqiu02"};
  // Without an underscore the whole name is the kind, so "DG" and "DG_01" are treated alike.
  const std::string_view kind = std::string_view(name).substr(0, name.find('_'));
  return kind == "DG" || kind == "BXWP" || std::ranges::count(kNames, name) > 0;
}

void AddParts(std::vector<Ref<Object>>& list, Ref<Object> item) {
  std::vector<Ref<Object>> parts = item->Descendants(false);
  // The item joins its own descendants at the front and passes the same name test, so it too can
  // be left out of the list.
  parts.insert(parts.begin(), item);
  for (Ref<Object> part : parts)
    if (!KeepsItsLook(part->Name())) list.push_back(part);
}

// The item, and those of its parts that an effect has moved elsewhere.
void Remove(const Ref<Model>& item) {
  if (!item) return;
  const Ref<Object> object = item->object();
  // The loop runs over a copy, so that destroying parts can't disturb it if the list changes. The
  // item's own object is passed over here because it goes last, once.
  for (Ref<Object> part : std::vector(item->grandFa))
    if (part != object) Destroy(part);
  Destroy(object);
}

std::string KeyOf(const ItemDetails& item) { return layout_text::RelationKey(item.StartPosition.front()); }

const std::vector<DataManager::Item>& ItemsOf(const std::string& regionName) {
  // Static, because the function returns a reference that must outlive the call.
  static const std::vector<DataManager::Item> none;
  const auto& regions = DataManager::Instance().MapDetails.MapItemDetails;
  const auto region = regions.find(regionName);
  return region == regions.end() ? none : region->second;
}

// Region id × 100 + the place of the last item that fits; 0 when none does.
template <class Test>
int FacilityID(int regionId, const std::string& regionName, const Test& fits) {
  const std::vector<DataManager::Item>& items = ItemsOf(regionName);
  // Counting down makes the last match win. Place 3 in region 12 gives 1203; a region therefore
  // has room for places 0 to 99 before its ids run into those of the next.
  for (size_t i = items.size(); i-- > 0;)
    if (fits(*items[i])) return regionId * 100 + static_cast<int>(i);
  return 0;
}

}  // namespace

std::vector<Ref<Model>> ModelManager::PlacedItems() const { return EquipParent()->GetAllInChildren<Model>(); }

void ModelManager::UpgradeItem(const ItemInfo& itemInfo, const ItemDetails& itemDetails, bool upgrade, bool init) {
  if (itemDetails.ModelLevel > 0) {
    const Vec3 place = itemDetails.StartPosition.front();
    // PlacedItems makes its list once, before the loop, so the items that ReplaceItem creates
    // aren't visited in turn.
    for (Ref<Model> item : PlacedItems()) {
      // The match is on x and z alone; a different height doesn't rule an item out. The loop goes
      // on after a match, so several items on the same spot are all handled.
      if (!item || item->ModelType != itemDetails.ModelType || item->ItemID != itemDetails.ItemID ||
          item->RegionName != itemDetails.RegionName || item->StartPosition.x != place.x ||
          item->StartPosition.z != place.z) {
        continue;
      }
      if (upgrade)
        ReplaceItem(item, itemInfo, init);
      else
        Highlight(item->object(), itemInfo.ModelType);
    }
    return;
  }
  const Ref<Object> item = CreatItem(itemInfo, init, itemDetails.RegionName, false, upgrade);
  if (!item) return;
  if (upgrade) {
    if (!init) PlayUpgrade(item, itemInfo.ItemID);
    Highlight(item, itemInfo.ModelType);
  } else {
    // A first-level item that isn't being upgraded is a preview: it gets the alpha highlight and
    // no upgrade effect.
    engine::Guard(
        [] { return std::string("load map eception"); },
        [&] { SceneHelper::Instance().EnableAlphaHighLight(GetHighLightModelList(item), itemInfo.ModelType); });
  }
}

void ModelManager::ReplaceItem(Ref<Model> old, const ItemInfo& itemInfo, bool init) {
  // Everything that the new item takes over is read before Remove, which destroys the old one.
  const std::string region = old->RegionName, key = layout_text::RelationKey(old->StartPosition);
  const bool cable_car = map_rules::Family(old->object()->Name()) == kCableCar;
  const float ride = cable_car ? old->Get<Animator>()->NormalizedTime() : 0;
  const int announced = old->LancheSwitch;
  Remove(old);
  // Items tied to the old one by its key go as well, before the new one is created.
  for (Ref<Model> other : PlacedItems())
    if (other && other->RelationID == key) Remove(other);

  const Ref<Object> item = CreatItem(itemInfo, init, region, false, true);
  if (!item) return;
  if (cable_car) {
    // Only the fraction of the animation time is kept, so a car at 3.25 rounds carries on from
    // 0.25 instead of jumping back to the start.
    item->Get<Animator>()->Play("ani_lanche", ride - std::floor(ride));
    item->Get<Model>()->LancheSwitch = announced;
  }
  Highlight(item, itemInfo.ModelType);
  if (!init) PlayUpgrade(item, itemInfo.ItemID);
}

void ModelManager::PlayUpgrade(Ref<Object> item, int itemID) {
  // The flag is the reverse of BouncesAsOne: true lets the parts move separately.
  item->Get<Model>()->UpgradeItemEff(!BouncesAsOne(itemID));
}

void ModelManager::Highlight(Ref<Object> item, int id) {
  SceneHelper::Instance().EnableHighLight(GetHighLightModelList(item), id);
}

// Collects the subject and the direct children of EquipParent whose RelationID is its key, each
// with its parts. The subject comes last and must have a Model.
std::vector<Ref<Object>> ModelManager::GetHighLightModelList(Ref<Object> subject) {
  std::vector<Ref<Object>> list;
  const std::string key = layout_text::RelationKey(subject->Get<Model>()->StartPosition);
  for (Ref<Object> child : EquipParent()->Children())
    if (const Ref<Model> item = child->Get<Model>(); item && item->RelationID == key) AddParts(list, child);
  AddParts(list, subject);
  return list;
}

// Compares all three coordinates exactly, so it relies on the model's StartPosition and not on
// where the object stands now.
int ModelManager::GetSceneAreaFacilityID(Ref<Object> modelTransform, const std::string& regionName) {
  const Row area = Row::With("SceneArea", {{"scene_id", Player().m_mapId}, {"area_id", regionName}});
  const Vec3 place = modelTransform->Get<Model>()->StartPosition;
  return FacilityID(area.Int("id"), regionName,
                    [place](const ItemDetails& item) { return item.StartPosition.front() == place; });
}

// Finds the owner that a dependent item's RelationID refers to; 0 when the region has none.
int ModelManager::GetSceneAreaFacilityID(const std::string& relationID, int regionId) {
  const std::string region = Row("SceneArea", regionId).Text("area_id");
  return FacilityID(regionId, region, [&](const ItemDetails& item) { return KeyOf(item) == relationID; });
}

Vec3 ModelManager::GetModelPosition(int sceneAreaFacilityID) {
  const int region = Row("SceneAreaFacility", sceneAreaFacilityID).Int("regionId");
  const std::vector<DataManager::Item>& items = ItemsOf(Row("SceneArea", region).Text("area_id"));
  // The reverse of FacilityID: with region 12, id 1203 gives place 3. The region comes from table
  // SceneAreaFacility, and a place outside the list gives the zero vector.
  const int index = sceneAreaFacilityID - region * 100;
  return index >= 0 && index < static_cast<int>(items.size()) ? items[index]->StartPosition.front() : Vec3(0);
}

Ref<Object> ModelManager::GetModelBySceneAreaFacilityID(int sceneAreaFacilityID) {
  const Vec3 place = GetModelPosition(sceneAreaFacilityID);
  for (Ref<Model> item : PlacedItems())
    if (item->StartPosition == place) return item->object();
  return nullptr;
}
