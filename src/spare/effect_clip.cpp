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
  m_rectTrans = rectTrans;
  m_canvas = canvasTf;
}

void EffectClip::OnStart() {
  m_canvas = engine::Find("Canvas");
  CollectMaterials();
  m_canvasScale = m_canvas->LocalScale().x;
  m_halfWidth = m_rectTrans->Size().x * 0.5f * m_canvasScale;
  m_halfHeight = m_rectTrans->Size().y * 0.5f * m_canvasScale;
  const engine::Vec3 center = m_rectTrans->object()->Position();
  for (const Asset<Material>& material : m_materialList)
    material->SetVector(
        "_Area", {center.x - m_halfWidth, center.y - m_halfHeight, center.x + m_halfWidth, center.y + m_halfHeight});
}

void EffectClip::CollectMaterials() {
  for (Ref<ParticleSystem> particles : object()->GetAllInChildren<ParticleSystem>()) {
    particles->SetMaterial(std::make_shared<Material>("EffectClip"));
    m_materialList.push_back(particles->GetMaterial());
  }
  for (Ref<MeshRenderer> renderer : object()->GetAllInChildren<MeshRenderer>())
    for (const Asset<Material>& material : renderer->OwnMaterials()) m_materialList.push_back(material);
  for (const Asset<Material>& material : m_materialList) material->SetShader(kClippingShader);
}
