#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math.h"

// Places as layout texts write them: numbers parted by ",". Reading throws std::invalid_argument.
namespace layout_text {

engine::Vec3 ToVector(std::string_view text);
engine::Quat ToRotation(std::string_view text);                // x, y, z, w
std::vector<engine::Vec3> ToPositions(std::string_view text);  // parted by "|"
std::string ToText(engine::Vec3 vector);
std::string ToText(engine::Quat rotation);

// What ties a table to its chairs and waypoints.
std::string RelationKey(engine::Vec3 position);

}  // namespace layout_text
