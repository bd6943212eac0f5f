/*
 * Puts tip markers over regions, on objects or at free positions, and takes the first two kinds
 * away again. The three CreatTips overloads get their marker from CreatTipsModel, which copies the
 * "tips" template and gives its first child the material for the type. Hiding looks the marker up
 * by the name kTips, so that name must stay on its root.
 */
#include <algorithm>

#include "engine/drawing/material.h"
#include "engine/drawing/rendering.h"
#include "engine/physics/collider.h"
#include "frame/tables/extension_string.h"
#include "player/global_data_manater.h"
#include "world/layout/data_manager.h"
#include "world/models/model_manager.h"

namespace {

constexpr const char* kTips = "Tips";
// Indexed by TipsType, so the order must follow that enum. The empty entry holds the place of
// Null, which CreatTipsModel turns down before it reads the table.
constexpr const char* kMaterials[] = {"",           "ui_shijian", "ui_jiushui", "ui_peiwang",
                                      "ui_pinqing", "ui_weixian", "ui_youxi"};

// Above what stands there.
float TipHeight(const std::string& regionName) {
  const std::string& map = Player().m_mapId;
  const bool high = (map == "2" && (regionName == "black_jack" || regionName == "roulette")) ||
                    (map == "1" && regionName == "restaurant");
  return high ? 4.5f : 2;
}

}  // namespace

void ModelManager::CreatTips(const std::string& regionName, TipsType tipsType, bool show) {
  for (Ref<Object> region : EquipParent()->Children()) {
    if (region->Name() != regionName) continue;
    // Hiding goes through all regions of that name, whereas showing ends at the first one.
    if (!show) {
      Destroy(region->Find(kTips));
      continue;
    }
    // Any child at all counts as a marker already there, so showing twice adds nothing, and
    // another type needs a hide first.
    if (region->ChildCount() > 0) return;
    if (const Ref<Object> tips = CreatTipsModel(tipsType)) {
      tips->SetParent(region, Keep::Local);
      tips->SetLocalPosition({-5, TipHeight(regionName), -5});
    }
    return;
  }
}

// There is no test for an earlier marker here, unlike in the region overload: each show adds one.
void ModelManager::CreatTips(Ref<Object> go, TipsType tipsType, bool show) {
  if (!show) return Destroy(go->Find(kTips));
  const Ref<Object> tips = CreatTipsModel(tipsType);
  if (!tips) return;
  tips->SetParent(go, Keep::Local);
  tips->SetLocalPosition({0, 1, 0});
}

Ref<Object> ModelManager::CreatTips(Vec3 position, TipsType tipsType, const std::string& area_id,
                                    const std::string& gameID) {
  const Ref<Object> tips = CreatTipsModel(tipsType);
  if (!tips) return nullptr;
  tips->SetPosition(position + Vec3(-0.5f, 0, -1));
  tips->SetEuler({0, tipsType == TipsType::SmallGame ? 0 : -90, 0});
  const Ref<Object> face = tips->Child(0);
  // The name carries both ids, for example "bar|3", or "bar|" without a game. Only the first child
  // is renamed, not the root.
  face->SetName(area_id + "|" + gameID);
  if (gameID.empty()) return tips;
  // Games count from 1 and children from 0: game 3 turns on child 2. Numbers outside the range
  // turn on nothing.
  if (const int game = ToInt(gameID); game >= 1 && game <= tips->ChildCount()) tips->Child(game - 1)->SetActive(true);
  const Ref<engine::BoxCollider> touch = face->GetOrAdd<engine::BoxCollider>();
  touch->FitToMesh();
  touch->SetTrigger(true);  // nobody bumps into it
  face->SetLayer("SmallGame");
  return tips;
}

Ref<Object> ModelManager::CreatTipsModel(TipsType tipsType) {
  const int kind = static_cast<int>(tipsType);
  if (kind < 1 || kind >= static_cast<int>(std::size(kMaterials))) return nullptr;
  const DataManager& data = DataManager::Instance();
  const auto original = data.Configuration<Template>("tips");
  const auto material = data.Configuration<engine::Material>(kMaterials[kind]);
  // Both assets are checked before anything is instantiated, so a failure leaves no half-made
  // marker in the scene.
  if (!original || !material) return nullptr;
  const Ref<Object> tips = Instantiate(original->Root());
  tips->SetName(kTips);
  tips->Child(0)->GetOrAdd<engine::MeshRenderer>()->SetMaterials({material});
  return tips;
}
