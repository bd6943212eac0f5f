#pragma once

#include <nlohmann/json.hpp>

namespace engine {

using Json = nlohmann::ordered_json;  // objects keep the order of their keys

}  // namespace engine
