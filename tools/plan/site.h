#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "tools/plan/models.h"
#include "tools/plan/tables.h"
#include "world/map_rules.h"

namespace plan {

using enum NPCPointType;

// A plan file carried out: everything that stands on the map, in scene coordinates.

struct Waypoint {
  NPCPointType kind = NPCPointType::Null;
  Vec at{};  // on the floor
  double yaw = 0;
  std::string relation{};  // key of the table it belongs to
  int line = 0;
};

struct Item {
  std::string family{};
  int list = 0;   // facility family, "list_id"
  int level = 0;  // that the area comes with; 0: the player builds it
  int model = 0;  // model id at that level, or at the first
  Vec at{};
  double yaw = 0;
  std::string relation{};  // a seat: key of its table
  int line = 0;
  std::string rug{};  // colours of what lies below it
};

struct Area {
  std::string name;
  int id = 0;  // region id
  bool locked = false;
  bool room = true;  // with walls around it
  double x = 0, z = 0, width = 0, depth = 0, floor = 0;
  std::string color{}, wall{};  // of its floor and walls
  std::vector<Item> items{}, seats{};
  std::vector<Waypoint> points{};
  int line = 0;

  bool Holds(Vec p) const { return p.x >= x && p.x <= x + width && p.z >= z && p.z <= z + depth; }
};

// Ground where plants are scattered, one in about every `step` metres.
struct Grove {
  double x = 0, z = 0, width = 0, depth = 0, floor = 0, step = 0;
  std::vector<std::string> models{}, colors{};
};

struct Lamp {
  Vec at{};
};

// Something that the game finds in the scene by its name, or that carries a component.
struct Piece {
  std::string name{}, mesh{}, colors{}, component{};
  Vec at{}, size{};  // size: of a trigger
  double yaw = 0;
};

// Where a vehicle stands, in scene coordinates.
struct Bay {
  Vec at{};
  double yaw = 0;
};

// A row of table "Scene".
struct Map {
  std::string id;
  double shift_x, shift_z;  // layout place minus these is the scene place
  std::string roofs;        // object below "AllItem" that holds what covers the regions, and the build sites
  std::string parking;      // region with the vehicle bays
  map_rules::Traffic traffic;
  std::vector<Bay> bays{};
};

struct Site {
  std::optional<Map> map{};
  bool edited = false;  // what stands in the areas comes from the layout editor, which shows places of the layout
  std::string file;
  std::vector<Area> areas{};  // "other" is the last
  std::vector<Box> solids{};  // floors, walls, ramps
  std::vector<Lamp> lamps{};
  std::vector<Vec> props{};
  std::vector<Grove> groves{};
  std::vector<Box> paved{};  // painted ground and water
  std::vector<Piece> pieces{};
  std::string scenery{}, water{};  // shapes
  // Colours of the roofs over closed areas, of what lies around the map, and of the sun until the hour changes it.
  std::string roof = "#c7694a", sky = "#8fd3ea", sun = "#fff3dc";
  Vec view_low{}, view_high{}, first_look{};
  std::vector<std::string> mistakes{};

  void Mistake(int line, const std::string& reason);
};

// What ends sight between waypoints: walls a little wider than they are. Who grazes a corner may slide along the wall,
// and away from the door.
std::vector<Box> Blinds(const Site& site);

std::string PlanName(const std::filesystem::path& file);  // as mistakes tell it

class Edited;
// With an edited layout what stands in the areas, and how large they are, is taken from there.
Site Build(const std::filesystem::path& plan, const Tables& tables, Models& models, const Edited* edited = nullptr);

std::string PointName(NPCPointType kind);  // as plans write it

// The key that ties seats, dealers and onlookers to their table: its layout position, cut to whole numbers.
std::string RelationKey(const Map& map, Vec at);

// The game's code looks for certain waypoints in certain areas; reports what it would miss.
void CheckAreas(Site& site, const Tables& tables);

// Everywhere a character may be sent must be reachable; reports what is not.
void CheckWays(Site& site, const Tables& tables, Models& models);

}  // namespace plan
