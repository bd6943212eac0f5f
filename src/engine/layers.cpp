/*
 * Translates between layer names, their numbers and bit masks through one table, in which the
 * place of a name is its number; reordering it changes what stored numbers and masks mean.
 */
#include "engine/layers.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "engine/log.h"

namespace engine {

namespace {
// A layer's number is its place here.
constexpr std::string_view kNames[32] = {
    "Default",       "TransparentFX",
    "IgnoreRaycast", "Model",
    "Water",         "UI",
    "Region",        "Point",
    "CarAndBoat",    "Welcome",
    "AirWall",       "AirWallInorgeRole",
    "Player",        "ServerButton",
    "Outdoor",       "Indoor",
    "Editor",        "DreamHouse",
    "Effect",        "DreamHouse_needle",
    "DreamHouse_bg", "SmallGame",
    "Mesh",          "Stage",
};
}  // namespace

int LayerNumber(std::string_view name) {
  const auto at = std::find(std::begin(kNames), std::end(kNames), name);
  // Places 24 to 31 have no name, so an empty name would match the first of them without this
  // check.
  if (at != std::end(kNames) && !name.empty()) return static_cast<int>(at - std::begin(kNames));
  LogMissing("there is no layer '" + std::string(name) + "'");
  return 0;
}

std::string_view LayerName(int layer) { return layer >= 0 && layer < 32 ? kNames[layer] : ""; }

// "Water" and "UI" are 4 and 5, which gives 16 + 32 = 48. An unknown name adds layer 0.
LayerMask Layers(std::initializer_list<std::string_view> names) {
  LayerMask mask = 0;
  for (std::string_view name : names) mask |= 1u << LayerNumber(name);
  return mask;
}

}  // namespace engine
