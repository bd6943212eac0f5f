#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "tools/plan/geometry.h"

namespace plan {

// What the game fixes for its maps; the same values stand in the game's own code.

enum PointKind {
  kBorn = 1,
  kMove,
  kGate,
  kGuest,
  kStaff,
  kLineUp,
  kLeave,
  kGetOff,
  kSofa,
  kWatch,
  kBed,
  kSwimming,
  kGoSwim,
  kWrite,
  kSecondStaff,
  kCard,
  kTailorSitting
};
int PointKindByName(std::string_view name);  // 0 when unknown
std::string_view PointName(int kind);

enum ModelType { kTable = 4, kChair = 5 };

struct MapRule {
  std::string_view id;
  double shift_x, shift_z;   // layout position = scene position + shift
  std::string_view roof;     // path of the roof object below "AllItem"
  std::string_view parking;  // region with the vehicle bays
};
const MapRule* FindMap(std::string_view id);

struct Bay {
  Vec at;  // scene coordinates
  double yaw = 0;
};
std::vector<Bay> Bays(const MapRule& map);

// An item's family is its template name up to the first "0".
std::string_view Family(std::string_view model);
int PointOfFamily(std::string_view family);  // kind of the waypoint that such an item makes; 0 for none
bool NeverSolid(std::string_view model, int item_id);
bool IsVipRoom(std::string_view region);

}  // namespace plan
