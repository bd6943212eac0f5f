#pragma once

#include <string>
#include <vector>

#include "engine/names.h"

namespace support {

std::vector<std::string> Pages();  // templates with a frame of their own
// What this page can't open without.
engine::Values GivenTo(const std::string& page);

}  // namespace support
