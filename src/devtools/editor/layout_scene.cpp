/*
 * Copies the scenery of a map without the parts that run the game, and keeps one object for each
 * thing of the draft. Build has to come first, as it finds the parent below which Follow puts the
 * objects; Follow then compares the draft with shown_ and touches only what differs. Rays from the
 * pointer tell things from floors by layer: "Model" for things, "Mesh" for floors. Objects stand
 * in the coordinates of the scene, and GetMapShiftPos is added to get those of the layout.
 */
#include "devtools/editor/layout_scene.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/assets/bundle.h"
#include "engine/drawing/mesh_renderer.h"
#include "engine/physics/physics.h"
#include "engine/scenes.h"
#include "frame/assets/asset_manager.h"
#include "frame/copy.h"
#include "frame/game_configs.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "world/camera_controller.h"
#include "world/layout/data_manager.h"
#include "world/models/facility_rows.h"
#include "world/models/model_config.h"
#include "world/models/model_manager.h"

using engine::Camera;
using engine::Physics;
using Pellmora::Asset::AssetManager;

namespace {

constexpr float kFar = 1000;
// A place on its floor, or a little below it, still finds it: 0.2 m below, the ray starts 0.8 m
// above.
constexpr float kStep = 1;  // metres above a place from which its floor is looked for

// The parts of the scene that play the game.
bool BelongsToTheGame(const std::string& name) {
  static constexpr std::array names = {"Canvas", "ModelManager", "NPCManager", "GameManager", "SelectRegion"};
  return std::ranges::count(names, name) > 0;
}

Color ColorOf(NPCPointType kind) {
  switch (kind) {
    case NPCPointType::MovePoint:
      return {0.55f, 0.58f, 0.62f, 1};
    case NPCPointType::GuestPoint:
    case NPCPointType::SofaPoint:
    case NPCPointType::BedPoint:
      return {0.2f, 0.62f, 1, 1};
    case NPCPointType::StaffPoint:
    case NPCPointType::SecondStaffPoint:
      return {0.95f, 0.35f, 0.3f, 1};
    case NPCPointType::LineUpPoint:
      return {1, 0.78f, 0.2f, 1};
    case NPCPointType::BornPoint:
    case NPCPointType::GatePoint:
    case NPCPointType::LeavePoint:
    case NPCPointType::GetOffPoint:
      return {0.3f, 0.8f, 0.4f, 1};
    default:
      return {0.75f, 0.45f, 0.95f, 1};
  }
}

// Every part gets the layer, but only parts with a mesh get a collider. A ray therefore hits a
// part, and ThingAt climbs from there to the whole thing.
void MakeTouchable(const Ref<Object>& object) {
  std::vector<Ref<Object>> parts = object->Descendants();
  parts.push_back(object);
  for (const Ref<Object>& part : parts) {
    part->SetLayer("Model");
    if (part->Get<engine::MeshRenderer>()) part->Add<engine::MeshCollider>();
  }
}

}  // namespace

void LayoutScene::Build(const std::string& map) {
  const auto bundle = AssetManager::Instance().LoadBundle<engine::Bundle>(GameConfigs::GetScenePath("Level" + map));
  const auto scene = bundle ? bundle->Load<engine::SceneAsset>("Level" + map) : nullptr;
  if (!scene) throw std::runtime_error("there is no scene of map " + map);
  for (const Ref<Object>& part : scene->Tree()->Root()->Children()) {
    if (BelongsToTheGame(part->Name())) continue;
    // Keeps the name, because the lookups below go by name.
    Instantiate(part)->SetName(part->Name());
  }
  const Ref<Object> all = engine::Find("AllItem");
  things_ = all->Find(ModelConfig::MapTypeEquip);
  // The scene's own equipment goes, so that only things of the draft are seen.
  things_->DestroyChildren();
  if (const Ref<Object> roof = all->Find(Row("Scene", map).Text("roofs"))) roof->SetActive(false);
  CameraController::Instance->SetEnabled(false);
  // Walls go; floors stay, for things to be put on.
  for (const Ref<Object>& solid : engine::Find("Solids")->Children()) {
    // FloorAt and FloorUnder look at this layer alone, so only ground and ramps can carry things.
    if (solid->Name() == "ground" || solid->Name() == "ramp")
      solid->SetLayer("Mesh");
    else
      Destroy(solid);
  }
}

// --- things

Ref<Object> LayoutScene::NewItem(int model, Ref<Object> parent) {
  // Looks in the container shared by the maps, then in the one of this map; the first that has the
  // name wins. Null when neither has it, which callers must expect.
  const std::string& name = Row("Model", model).Text("model");
  const std::string& map = Player().m_mapId;
  for (const auto& container :
       {DataManager::Instance().Configuration<Template>("itemperfabs0"),
        AssetManager::Instance().LoadAsset<Template>(GameConfigs::GetLevelPrefabPath("itemperfabs" + map))}) {
    const Ref<Object> original = container && !name.empty() ? container->Root()->Find(name) : nullptr;
    if (!original) continue;
    const Ref<Object> item = Instantiate(original, parent);
    MakeTouchable(item);
    return item;
  }
  return nullptr;
}

Ref<Object> LayoutScene::NewWaypoint(NPCPointType kind, Ref<Object> parent) {
  const Ref<Object> marker = Copy("LayoutPoint", parent);
  if (const auto renderer = marker->Get<engine::MeshRenderer>()) renderer->SetColors({ColorOf(kind)});
  MakeTouchable(marker);
  return marker;
}

// Facilities are shown as they will be one day.
int LayoutScene::ModelOf(const LayoutDraft::Thing& thing, int higher) const {
  const int levels = LevelRow(thing.entry.ModelKeyID, 1).Int("lv_max");
  if (thing.waypoint || levels < 1) return thing.entry.ModelType;
  // Starts at the last level and goes round. With 3 levels, higher 0 gives 3, 1 gives 1 and -1
  // gives 2. The second + levels is for negative numbers, whose remainder is negative in C++: -3
  // gives -1, then 2, which is level 3 again.
  const int model =
      LevelRow(thing.entry.ModelKeyID, ((levels - 1 + higher) % levels + levels) % levels + 1).Int("model_id");
  return model ? model : thing.entry.ModelType;
}

void LayoutScene::Show(const LayoutDraft::Thing& thing, Shown& shown) {
  const int model = ModelOf(thing, shown.higher);
  // A new object only for a new model; a mere move or turn keeps the old one.
  if (!shown.object || shown.model != model) {
    Destroy(shown.object);
    // Forgets place and turn, so that both are set on the new object below, but keeps the level
    // chosen for viewing.
    shown = {.model = model, .higher = shown.higher};
    shown.object = thing.waypoint ? NewWaypoint(thing.Kind(), things_) : NewItem(model, things_);
    if (!shown.object) {
      shown.object = Copy("LayoutUnknown", things_);
      MakeTouchable(shown.object);
    }
    shown.object->SetName(std::to_string(thing.id));
  }
  // Compares the text of the entry with the one shown last and stores the new one in the same
  // step.
  if (std::exchange(shown.place, thing.entry.StartPosition) != thing.entry.StartPosition)
    shown.object->SetLocalPosition(thing.Place() - ModelManager::GetMapShiftPos());
  if (std::exchange(shown.turn, thing.entry.StartRotation) != thing.entry.StartRotation)
    shown.object->SetLocalRotation(thing.Turned());
}

void LayoutScene::Follow(const LayoutDraft& draft) {
  std::erase_if(shown_, [&](auto& one) {
    if (draft.Find(one.first)) return false;
    Destroy(one.second.object);
    return true;
  });
  unknown_ = 0;
  for (const LayoutDraft::Thing& thing : draft.Things()) {
    // A number seen for the first time gets an empty entry here, and Show makes its object.
    Show(thing, shown_[thing.id]);
    // Counts items whose model has no row in the table, not those whose prefab wasn't found.
    unknown_ += !thing.waypoint && !Row("Model", thing.entry.ModelType);
  }
}

// Only notes the number; the object changes with the next Follow.
void LayoutScene::ShowHigher(int id, int levels) { shown_[id].higher += levels; }

Ref<Object> LayoutScene::ObjectOf(int id) const {
  const auto found = shown_.find(id);
  return found == shown_.end() ? nullptr : found->second.object;
}

// --- the pointer

int LayoutScene::ThingAt(Vec2 screen) const {
  const engine::Ray ray = Camera::Main()->ScreenRay(screen);
  const auto hit = Physics::RayCast(ray.origin, ray.direction, kFar, engine::Layers({"Model"}));
  if (!hit) return 0;
  Ref<Object> thing = hit->object;
  while (thing->Parent() && thing->Parent() != things_) thing = thing->Parent();
  // A new thing that is still carried has the same parent but no entry here, so it gives 0, as
  // does scenery.
  for (const auto& [id, shown] : shown_)
    if (shown.object == thing) return id;
  return 0;
}

std::optional<Vec3> LayoutScene::FloorAt(Vec2 screen) const {
  const engine::Ray ray = Camera::Main()->ScreenRay(screen);
  const auto hit = Physics::RayCast(ray.origin, ray.direction, kFar, engine::Layers({"Mesh"}));
  if (!hit) return std::nullopt;
  return hit->point + ModelManager::GetMapShiftPos();
}

// Goes along the ray until it reaches the height: from 10 with direction.y -0.5 down to 0 takes 20
// units. The ray must not be level, as direction.y is the divisor.
Vec3 LayoutScene::OnHeight(Vec2 screen, float height) {
  const engine::Ray ray = Camera::Main()->ScreenRay(screen);
  return ray.origin + ray.direction * ((height - ray.origin.y) / ray.direction.y) + ModelManager::GetMapShiftPos();
}

std::optional<float> LayoutScene::FloorUnder(Vec3 place) const {
  // From the layout back to the scene, the opposite of FloorAt, and then up by kStep.
  const Vec3 from = place - ModelManager::GetMapShiftPos() + Vec3(0, kStep, 0);
  const auto hit = Physics::RayCast(from, {0, -1, 0}, kFar, engine::Layers({"Mesh"}));
  if (!hit) return std::nullopt;
  return hit->point.y;
}
