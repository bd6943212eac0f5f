#pragma once

#include "player/kinds/car_type.h"
#include "world/data_area_manager.h"
#include "world/points/npc_point_type.h"

// What tells the kinds of vehicles apart; unless said otherwise each is like an ordinary car. Places are regions of the
// map.
struct VehicleKind {
  using Area = DataAreaManager::RegionId;
  enum class Group { car, vip, luxury, bus };
  enum class Way {
    gate,      // in line to the gate, through it, and on to a free place
    straight,  // to the stop without a gate
    appears,   // at its stop, and vanishes from there
    flies
  };

  CarType type = {};
  Group group = Group::car;
  Way way = Way::gate;
  const char* born = Area::parking_area;          // where it comes from
  const char* stop = "";                          // where its guests get off
  NPCPointType place = NPCPointType::GuestPoint;  // where it stands
  const char* leave = Area::parking_area;         // where it goes
  bool counted = false;                           // among the parked vehicles
  bool reverses = false;                          // into its place
  bool holds_up = true;                           // others wait behind it at the gate
  float hover = 0;                                // metres above the road
  const char* driving = nullptr;                  // parts shown while it drives …
  const char* standing = nullptr;                 // … while it stands at its stop …
  const char* boarding = nullptr;                 // … and from when its guests are back until it is gone
  const char* drive_clip = "";                    // sounds: on its way in …
  const char* stop_clip = nullptr;                // … at its stop, unless it goes on …
  const char* leave_clip = "";                    // … on its way out …
  const char* horn = "";                          // … and once as it sets off

  static const VehicleKind& Of(CarType type);
};
