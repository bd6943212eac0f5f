#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/assets/asset.h"

namespace engine {

// One channel of 16-bit sound.
class AudioClip final : public AnyAsset {
 public:
  static constexpr int kRate = 22050;  // samples a second

  AudioClip(std::string name, std::vector<int16_t> samples) : AnyAsset(std::move(name)), samples_(std::move(samples)) {}
  float Length() const { return static_cast<float>(samples_.size()) / kRate; }  // seconds
  const std::vector<int16_t>& Samples() const { return samples_; }

 private:
  std::vector<int16_t> samples_;
};

}  // namespace engine
