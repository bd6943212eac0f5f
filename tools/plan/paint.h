#pragma once

#include <string>

namespace plan {

// Colours are written "#rrggbb"; both throw on anything else.
std::string Brighter(const std::string& color);
std::string Mix(const std::string& color, const std::string& other, double share);  // so much of the other

}  // namespace plan
