#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/component.h"

namespace engine {
class ParticleSystem;
struct AnimationClip;
}  // namespace engine

// Starts the water particles again each time the washing animation begins.
class EffectPlayAnimation : public engine::Component {
 public:
  void Restart();

  void OnCreate() override;
  void OnClipEvent(const std::string& name) override;
  void OnDestroy() override;

 private:
  std::vector<engine::Ref<engine::ParticleSystem>> particleSystems;
  std::shared_ptr<engine::AnimationClip> animationClip;  // shared with every other copy of the effect
};
