#pragma once

#include <string>
#include <vector>

#include "engine/component.h"

namespace engine {
class ParticleSystem;
}

// Starts the splashes anew in each round of the paddling animation.
class EffectPlayAnimation : public engine::Component {
 public:
  void Restart();

  void OnCreate() override;
  void OnClipEvent(const std::string& name) override;

 private:
  std::vector<engine::Ref<engine::ParticleSystem>> particle_systems_;
};
