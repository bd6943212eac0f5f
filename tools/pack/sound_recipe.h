#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/assets/content_text.h"

namespace pack {

// Plays a sound recipe into samples of engine::AudioClip::kRate. Mistakes throw ContentError.
//   tempo 120
//   voice bell sine decay 0.5 partial 2 0.3
//   bell C5 E5 (G5 C6):2
std::vector<int16_t> MakeSound(const engine::ContentFile& recipe);

std::string ToBytes(const std::vector<int16_t>& samples);  // as bundles hold them

}  // namespace pack
