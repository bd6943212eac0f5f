#include "world/models/item_colliders.h"

#include <algorithm>

#include "engine/physics/collider.h"
#include "net/global_data_manater.h"
#include "world/layout/layout_text.h"
#include "world/models/facility_rows.h"
#include "world/models/model_type.h"

using engine::BoxCollider;
using engine::Object;
using engine::Ref;

namespace {

struct Range {
  int first, last;
};
constexpr Range kOpenItems[] = {{3070401, 3070406}, {2070301, 2070301}, {2080301, 2080301}, {4020401, 4020405},
                                {3141301, 3141301}, {3070501, 3070506}, {1087101, 1087101}, {5020101, 5020124}};
constexpr std::string_view kOpenFamilies[] = {"KVX_CT_zhuozii", "KV4_CT_chugui", "KV4_G_pingfeng", "KV5_G_dashafa",
                                              "KV5_G_zhishitai"};
constexpr std::string_view kOpenNames[] = {"KV1_K_chaji",      "KV1_G_zhuomian", "KV1_G_shuban",
                                           "KV1_G_yanhuigang", "KV1_G_shuiguo",  "KV1_G_hongjiu"};
constexpr std::string_view kLowTables[] = {"KV4_G_chayizhuo", "KV4_JB_zhuozi"};

bool IsOpen(std::string_view name, int itemID, const RowData* level, int function) {
  return std::ranges::any_of(kOpenItems, [&](Range r) { return r.first <= itemID && itemID <= r.last; }) ||
         std::ranges::count(kOpenFamilies, layout_text::Family(name)) > 0 ||
         name.substr(0, name.find('(')) == "KV6_G_lizhutai" ||
         std::ranges::any_of(kOpenNames, [&](std::string_view part) { return name.find(part) != name.npos; }) ||
         FacilityRows::Number(level, "price_type") == 2 || function == static_cast<int>(ModelType::Chair);
}

// A box around the mesh; as high as told, and pulled in so that people get closer to the table.
void AddBox(const Ref<Object>& item, float table_height) {
  const Ref<BoxCollider> box = item->Add<BoxCollider>();
  box->FitToMesh();
  if (table_height == 0) return;
  const auto narrow = [](float width) { return width > 2 ? width - 1 : width; };
  item->SetLayer("Model");
  box->SetSize({narrow(box->Size().x), table_height, narrow(box->Size().z)});
}

}  // namespace

void AddItemColliders(Ref<Object> item, const ItemInfo& itemInfo) {
  FacilityRows& rows = FacilityRows::Instance();
  const RowData* level = rows.Level(itemInfo.ItemID);
  const RowData* model = rows.Model(itemInfo.ModelType);
  const int function = FacilityRows::Number(model, "type");
  if (IsOpen(item->Name(), itemInfo.ItemID, level, function)) return;

  const bool first_resort = GlobalDataManater::Instance().m_mapId == "1";
  if (FacilityRows::Cell(level, "table_dec") == "1") {
    AddBox(item, first_resort && function == static_cast<int>(ModelType::Table) ? 3 : 0);
  } else if (const std::string name = FacilityRows::Cell(model, "model");
             std::ranges::count(kLowTables, layout_text::Family(name)) > 0) {
    if (first_resort) AddBox(item, 4);
  } else {
    item->Add<engine::MeshCollider>();
    for (Ref<Object> part : item->Descendants(false)) part->Add<engine::MeshCollider>();
  }
}
