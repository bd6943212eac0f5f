#pragma once

#include <string>
#include <vector>

#include "tools/plan/plan_file.h"
#include "tools/plan/site.h"

namespace plan {

// Where statements work: places are relative to the origin and turned with it.
struct Frame {
  Vec origin{};
  double yaw = 0;
  size_t area = 0;  // index into Site::areas; 0: outside of all
  std::string wall_color = "#e8dcc8";
  int groups = 0;  // within each other, around this place

  Vec At(Statement::Place place, double y = 0) const { return origin + Turn({place.x, y, place.z}, yaw); }
};

// What the ground and the buildings are made of: shapes to see and solids to walk on or bump into.
class Terrain {
 public:
  Terrain(Site& site, Models& models) : site_(site), models_(models) {}

  // Upright walls along the axes, standing on the frame's floor.
  void Wall(const Frame& frame, Statement::Place from, Statement::Place to, double high, const std::string& color,
            const std::string& more = {});
  void Walls(const Statement& s, const Frame& frame);
  void Carpet(const Area& area, const std::string& color, const std::string& pattern);

  void Ground(const Statement& s, const Frame& frame);
  void Paint(const Statement& s, const Frame& frame);
  void Block(const Statement& s, const Frame& frame);
  void Water(const Statement& s, const Frame& frame);
  void Prop(const Statement& s, const Frame& frame);
  void Board(const Statement& s, const Frame& frame);

  // "h=low>high to=n": rises towards that side. Answers where people stand at its foot and at its head.
  std::vector<Vec> Ramp(const Statement& s, const Frame& frame);
  // Places and hedges for the map's vehicles. Answers the stops on the lane from which they turn in.
  std::vector<Vec> Bays(const Statement& s);

 private:
  void Slab(Vec center, Vec size, const std::string& color, double yaw = 0, double pitch = 0,
            const std::string& more = {});
  void Solid(Vec center, Vec size, std::string what, double yaw = 0);
  void Hedge(const std::vector<Bay>& bays, const Bay& bay, double side, const Statement& s);

  Site& site_;
  Models& models_;
  double coat_ = 0.03;  // height of the last paint
};

}  // namespace plan
