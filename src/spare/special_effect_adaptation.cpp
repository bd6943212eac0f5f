/*
 * Remembers the scale of each particle object when it is first met, and sets the current scale
 * from that value on creation and after every change of children. Because the factor multiplies
 * the remembered scale and not the current one, repeated runs don't shrink an effect further.
 */
#include "spare/special_effect_adaptation.h"

#include <algorithm>

#include "engine/drawing/rendering.h"

using engine::Object;
using engine::ParticleSystem;
using engine::Ref;

ENGINE_COMPONENT(SpecialEffectAdaptation);

void SpecialEffectAdaptation::OnCreate() { Adapt(); }
void SpecialEffectAdaptation::OnChildrenChanged() { Adapt(); }

void SpecialEffectAdaptation::Adapt() {
  std::erase_if(scale_data_, [](const ScaleData& data) { return !data.transform; });
  for (Ref<ParticleSystem> particles : object()->GetAllInChildren<ParticleSystem>(true)) {
    const Ref<Object> transform = particles->object();
    if (!std::ranges::count(scale_data_, transform, &ScaleData::transform))
      scale_data_.push_back({transform, transform->LocalScale()});
  }
  const float aspect = static_cast<float>(engine::Screen::Width()) / engine::Screen::Height();
  // The design's ratio is 1080 / 1920 = 0.5625. A screen of 1080 x 2400 has 0.45, which gives 0.8;
  // wider screens are held at 1.
  const float scale = std::min(aspect / (DESIGN_WIDTH / DESIGN_HIGHT), 1.0f);
  for (const ScaleData& data : scale_data_) data.transform->SetLocalScale(data.beginScale * scale);
}
