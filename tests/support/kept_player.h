#pragma once

#include <string>

#include "engine/json.h"

namespace support {

// The only player in a data folder, as the server keeps him. Change him only while no server is there.
engine::Json KeptPlayer(const std::string& folder);
void KeepPlayer(const std::string& folder, const engine::Json& player);

}  // namespace support
