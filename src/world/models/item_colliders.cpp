/*
 * Decides from table rows, the item's name and the current map what blocks people and taps at a
 * placed item. Items that let people through leave early without a collider. The others get either
 * one box or mesh colliders on themselves and their parts.
 */
#include "world/models/item_colliders.h"

#include <algorithm>

#include "engine/physics/collider.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "world/map_rules.h"
#include "world/models/model_type.h"

using engine::BoxCollider;
using engine::Object;
using engine::Ref;

namespace {

bool IsOpen(std::string_view name, int itemID, const Row& level, int function) {
  return map_rules::LetsThrough(name, itemID) || level.Int("price_type") == 2 ||
         function == static_cast<int>(ModelType::Chair);
}

// A box around the mesh; as high as told, and pulled in so that people get closer to the table.
void AddBox(const Ref<Object>& item, float table_height) {
  const Ref<BoxCollider> box = item->Add<BoxCollider>();
  box->FitToMesh();
  // Height 0 leaves the box as the mesh gives it, and the layer as it was.
  if (table_height == 0) return;
  // A width of 3 becomes 2, while 2 or less stays, so that a small table keeps a box.
  const auto narrow = [](float width) { return width > 2 ? width - 1 : width; };
  item->SetLayer("Model");
  box->SetSize({narrow(box->Size().x), table_height, narrow(box->Size().z)});
}

}  // namespace

void AddItemColliders(Ref<Object> item, const ItemInfo& itemInfo) {
  const Row level("SceneAreaFacilityLevel", itemInfo.ItemID), model("Model", itemInfo.ModelType);
  const int function = model.Int("type");
  if (IsOpen(item->Name(), itemInfo.ItemID, level, function)) return;

  const bool first_resort = Player().m_mapId == "1";
  if (level.Bool("table_dec")) {
    AddBox(item, first_resort && function == static_cast<int>(ModelType::Table) ? 3 : 0);
  } else if (const std::string& name = model.Text("model");
             std::ranges::count(map_rules::kLowTables, map_rules::Family(name)) > 0) {
    // On the other maps such a table gets no collider at all.
    if (first_resort) AddBox(item, 4);
  } else {
    item->Add<engine::MeshCollider>();
    for (Ref<Object> part : item->Descendants(false)) part->Add<engine::MeshCollider>();
  }
}
