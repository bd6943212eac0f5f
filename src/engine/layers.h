#pragma once

#include <cstdint>
#include <initializer_list>
#include <string_view>

namespace engine {

// Named layers, 0 to 31. Unknown names are layer 0 ("Default") with one log line.
int LayerNumber(std::string_view name);
std::string_view LayerName(int layer);

using LayerMask = uint32_t;
inline constexpr LayerMask kAllLayers = ~0u;
LayerMask Layers(std::initializer_list<std::string_view> names);

}  // namespace engine
