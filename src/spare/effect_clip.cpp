/*
 * Hands the materials of an effect the edges of a rectangle, in world units, for their shader to
 * clip by. OnStart gathers the materials, switches their shader and sets "_Area" once, so a later
 * move or resize of the rectangle does not reach them. SetInit has to come before OnStart, which
 * uses the rectangle unchecked.
 */
#include "spare/effect_clip.h"

#include "engine/drawing/rendering.h"
#include "engine/ui/rect.h"
#include "engine/world.h"

using engine::Asset;
using engine::Material;
using engine::MeshRenderer;
using engine::ParticleSystem;
using engine::Ref;

ENGINE_COMPONENT(EffectClip);

namespace {

constexpr const char* kClippingShader = "PJ Particles/PJAdditive";

}  // namespace

void EffectClip::SetInit(Ref<engine::Rect> rectTrans, Ref<engine::Object> canvasTf) {
  rect_trans_ = rectTrans;
  canvas_ = canvasTf;
}

void EffectClip::OnStart() {
  canvas_ = engine::Find("Canvas");
  CollectMaterials();
  canvas_scale_ = canvas_->LocalScale().x;
  // Half the size, scaled to the world: a width of 200 at scale 0.01 gives 200 * 0.5 * 0.01 = 1 to
  // each side of the center.
  half_width_ = rect_trans_->Size().x * 0.5f * canvas_scale_;
  half_height_ = rect_trans_->Size().y * 0.5f * canvas_scale_;
  const engine::Vec3 center = rect_trans_->object()->Position();
  for (const Asset<Material>& material : material_list_)
    material->SetVector(
        "_Area", {center.x - half_width_, center.y - half_height_, center.x + half_width_, center.y + half_height_});
}

void EffectClip::CollectMaterials() {
  for (Ref<ParticleSystem> particles : object()->GetAllInChildren<ParticleSystem>()) {
    particles->SetMaterial(std::make_shared<Material>("EffectClip"));
    material_list_.push_back(particles->GetMaterial());
  }
  for (Ref<MeshRenderer> renderer : object()->GetAllInChildren<MeshRenderer>())
    for (const Asset<Material>& material : renderer->OwnMaterials()) material_list_.push_back(material);
  for (const Asset<Material>& material : material_list_) material->SetShader(kClippingShader);
}
