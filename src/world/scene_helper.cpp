/*
 * Makes objects and regions glow, and answers small questions about pointer, screen and night
 * lights. There is one highlight at a time: each new one first calls DisableHightLight, which
 * stops the tweens and then either restores the saved materials or destroys the previews. The
 * region box has a tween of its own and falls back on the object highlight when the region has no
 * box collider.
 */
#include "world/scene_helper.h"

#include <algorithm>

#include "engine/assets/bundle.h"
#include "engine/drawing/rendering.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/ui/pointer.h"
#include "world/models/model_manager.h"

namespace Pellmora::Utils {
namespace {

using engine::Asset;
using engine::Ease;
using engine::Loop;
using engine::Material;
using engine::MeshRenderer;
using engine::Tween;

constexpr const char* kGlow = "_EmissionColor";
constexpr const char* kGlows = "_EMISSION";

// Between the material's glow and `to`, for ever.
Tween& Pulse(Ref<engine::Tracked> owner, const Asset<Material>& material, Color to) {
  // Captured by value, so the tween holds on to the material it colours.
  const auto set = [material](Color color) { material->SetColor(kGlow, color); };
  // The start colour is read from the material now, so callers set it beforehand. Unscaled time
  // keeps the glow going while the game is paused.
  return Tween::Value(owner, material->GetColor(kGlow), to, 0.8f, set).Loops(-1, Loop::YoYo).Unscaled();
}

}  // namespace

void SceneHelper::EnableHighLight(const std::vector<Ref<Object>>& objList, int /*id*/) {
  // Must come first: otherwise the glowing copies would be saved as the originals.
  DisableHightLight();
  for (Ref<Object> object : objList) {
    const Ref<MeshRenderer> renderer = object ? object->Get<MeshRenderer>() : nullptr;
    // An object listed twice is skipped, since its second entry would save the copies that Glow
    // has just put on.
    if (!renderer || std::ranges::count(prev_objs_, object, &Highlighted::object) > 0) continue;
    prev_objs_.push_back({object, renderer->Materials()});
    Glow(renderer, renderer->Materials());
  }
}

void SceneHelper::Glow(Ref<MeshRenderer> renderer, std::vector<Asset<Material>> materials) {
  for (Asset<Material>& material : materials) {
    if (!material || material->Shader() == "Custom/LEDScreen") continue;
    // Other objects may share the material, so only a copy is changed. LED screens and empty slots
    // keep what they have.
    material = material->Copy();
    material->SetShader(Material::kStandard);
    material->EnableKeyword(kGlows);
    material->SetColor(kGlow, {0, 0, 0, 1});
    highlight_tweens_.push_back(Pulse(renderer, material, {0.7f, 0.7f, 0.7f, 1}));
  }
  renderer->SetMaterials(std::move(materials));
}

// Takes over the objects: they are previews, and the next DisableHightLight destroys them.
void SceneHelper::EnableAlphaHighLight(const std::vector<Ref<Object>>& objList, int /*id*/) {
  DisableHightLight();
  // Set after the call above, which resets it and would otherwise destroy the objects of an
  // ordinary highlight.
  is_alpha_ = true;
  if (!highlight_) highlight_ = engine::BuiltIn<Material>("AlphaMat");
  if (!highlight_) highlight_ = std::make_shared<Material>("AlphaMat");
  highlight_->SetColor({0.988f, 0.76f, 0.4f, 0.3f});
  // The material is reused, so the glow left by the last pulse goes back to black.
  highlight_->SetColor(kGlow, {0, 0, 0, 1});
  for (Ref<Object> object : objList) {
    if (!object) continue;
    prev_objs_.push_back({object, {}});
    if (const Ref<MeshRenderer> renderer = object->Get<MeshRenderer>())
      renderer->SetMaterials(std::vector(renderer->Materials().size(), highlight_));
  }
  // All previews share the one material, so a single tween moves them all.
  if (!prev_objs_.empty())
    highlight_tweens_.push_back(Pulse(prev_objs_.front().object, highlight_, {0.7f, 0.7f, 0.3f, 1}));
}

void SceneHelper::DisableHightLight() {
  // Tweens stop before the materials they colour are taken off.
  for (engine::TweenId tween : highlight_tweens_) engine::KillTween(tween);
  highlight_tweens_.clear();
  const bool previews = std::exchange(is_alpha_, false);
  // The list is emptied before the loop. An object may have gone in the meantime, hence the check
  // for null.
  for (Highlighted& shown : std::exchange(prev_objs_, {})) {
    if (previews)
      Destroy(shown.object);
    else if (const Ref<MeshRenderer> renderer = shown.object ? shown.object->Get<MeshRenderer>() : nullptr)
      renderer->SetMaterials(std::move(shown.materials));
  }
}

void SceneHelper::SetRegionHighLight(const std::string& regionName, bool show) {
  if (!region_high_light_obj_) region_high_light_obj_ = Find("SelectRegion");
  if (!region_high_light_obj_) return;
  if (show) DisableHightLight();
  // A second tween on the same material would fight with the first.
  engine::KillTween(region_tween_);
  region_high_light_obj_->SetActive(show);
  if (!show) return;

  ModelManager& scene = *ModelManager::Instance;
  const Ref<Object> region = scene.GetRegionColliderByName(regionName);
  if (!region) return;
  if (const auto box = region->Get<engine::BoxCollider>()) {
    // Half a unit is added to the height of the box.
    region_high_light_obj_->SetLocalScale(box->Size() + Vec3(0, 0.5f, 0));
    region_high_light_obj_->SetPosition(scene.GetRegionCentreByName(regionName));
    const Ref<MeshRenderer> renderer = region_high_light_obj_->Get<MeshRenderer>();
    const Asset<Material> material = renderer->OwnMaterials().front();
    material->SetColor(kGlow, {0.2f, 0.45f, 1, 1});
    region_tween_ = Pulse(renderer, material, {0.1f, 0.2f, 0.4f, 1}).Ease(Ease::InOutSine);
    return;
  }
  // Without a box its roof glows.
  region_high_light_obj_->SetActive(false);
  std::vector<Ref<Object>> parts = region->Descendants(false);
  parts.insert(parts.begin(), region);
  // Parts with a bar in their name are left out of the glow.
  std::erase_if(parts, [](const Ref<Object>& part) { return part->Name().find('|') != std::string::npos; });
  EnableHighLight(parts, 0);
}

bool SceneHelper::IsPointerOnUI() {
  if (engine::Pointer::OverInterface()) return true;
  for (int i = 0; i < engine::Input::TouchCount(); ++i)
    if (engine::Pointer::OverInterface(engine::Input::GetTouch(i).finger)) return true;
  return false;
}

bool SceneHelper::IsPad() {
  // A screen of 1536 by 2048 gives 1.33 and counts as a pad, one of 1080 by 1920 gives 1.78 and
  // does not. Any screen wider than high counts too.
  return static_cast<float>(engine::Screen::Height()) / static_cast<float>(engine::Screen::Width()) < 1.5f;
}

void SceneHelper::SetLightObjState(Ref<Object> tf, WorkType workType) {
  std::vector<Ref<Object>> parts = tf->Descendants();
  parts.push_back(tf);
  // Compares the name up to the first underscore: "DG_2" and plain "DG" match, "DGA_2" does not.
  for (Ref<Object> part : parts)
    if (part->Name().substr(0, part->Name().find('_')) == "DG") part->SetActive(workType == WorkType::night);
}

}  // namespace Pellmora::Utils
