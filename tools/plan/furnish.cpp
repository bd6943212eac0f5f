/*
 * Decorates a built site by appending shape text to site.scenery. Candidate spots along room walls
 * or on a jittered grove grid are tested against items, seats, ways and earlier props, and a
 * blocked spot is simply dropped. Accepted wall pieces and plants are recorded in site.props,
 * which later candidates must keep away from, so the order of areas, sides and groves changes the
 * result. Rugs, panels, pictures and lamps are placed without that test and are not recorded.
 */
#include "tools/plan/furnish.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <string_view>

#include "tools/plan/paint.h"

namespace plan {
namespace {

constexpr double kFromWall = 0.85, kSpacing = 3.4;
constexpr double kQueue = 7;  // how far people queue behind a LineUp point
// What stays free around facilities, people, ways and other props.
constexpr double kWorkRoom = 2.3, kStandRoom = 1.5, kWalkRoom = 0.75, kPropRoom = 1.6;

// A model without a file adds nothing and reports nothing; callers that record the spot in
// site.props still do so.
void PlaceModel(Site& site, Models& models, const char* name, Vec at, double yaw,
                const std::vector<std::string>& colors, double scale = 1) {
  if (const Model* model = models.Find(name)) site.scenery += Place(*model, at, yaw, scale, colors);
}

double Flat(Vec a, Vec b) { return std::hypot(a.x - b.x, a.z - b.z); }

// Distance on the ground from p to the stretch between a and b, heights ignored. Clamping t keeps
// the nearest place between the ends: for p = (3,0,4), a = (0,0,0) and b = (10,0,0), t is 0.3 and
// the result 4. The lower bound of 1e-6 avoids a division by zero when a equals b, which then
// gives the plain distance to that point.
double ToLine(Vec p, Vec a, Vec b) {
  const Vec way{b.x - a.x, 0, b.z - a.z}, off{p.x - a.x, 0, p.z - a.z};
  const double t = std::clamp(Dot(off, way) / std::max(Dot(way, way), 1e-6), 0.0, 1.0);
  return Flat(p, a + way * t);
}

bool Free(const Site& site, const Area& area, Vec spot) {
  const auto near = [&](const Item& item) { return Flat(item.at, spot) < kWorkRoom; };
  if (std::ranges::any_of(area.items, near) || std::ranges::any_of(area.seats, near)) return false;
  if (std::ranges::any_of(site.props, [&](Vec prop) { return Flat(prop, spot) < kPropRoom; })) return false;
  std::vector<Vec> stops;
  for (const Waypoint& point : area.points) stops.push_back(point.at);
  for (const Item& seat : area.seats) stops.push_back(seat.at);
  // People may walk straight between two stops of the area, so each pair counts as a way. The pair
  // a == b is the stop itself and needs 1.5 of room instead of 0.75.
  for (size_t a = 0; a < stops.size(); ++a)
    for (size_t b = a; b < stops.size(); ++b)
      if (ToLine(spot, stops[a], stops[b]) < (a == b ? kStandRoom : kWalkRoom)) return false;
  // The queue stretches backwards from the point, against its yaw: at yaw 90 it covers the 7 units
  // towards smaller x.
  return std::ranges::none_of(area.points, [&](const Waypoint& p) {
    return p.kind == NPCPointType::LineUpPoint && ToLine(spot, p.at, p.at - Turn({0, 0, kQueue}, p.yaw)) < kStandRoom;
  });
}

// Between the camera, which looks from south-west, and the board with the price of an area.
bool HidesPrice(const Area& area, Vec spot) {
  // Measured from the low corner of the area: x + z runs along the camera's diagonal and x - z
  // across it. A spot 2 before the corner on both axes gives 4 and 0 and hides the board; one 5
  // before it gives 10 and does not.
  const double x = area.x - spot.x, z = area.z - spot.z;
  return area.locked && x + z > -1 && x + z < 8 && std::abs(x - z) < 3;
}

// Where nothing was built and nobody passes.
bool Wild(const Site& site, const std::vector<Vec>& stops, Vec spot) {
  constexpr double margin = 1.4, sight = 25;
  const auto covers = [&](const Area& area) {
    return spot.x > area.x - margin && spot.x < area.x + area.width + margin && spot.z > area.z - margin &&
           spot.z < area.z + area.depth + margin;
  };
  if (std::ranges::any_of(site.areas, covers)) return false;
  if (std::ranges::any_of(site.areas, [&](const Area& area) { return HidesPrice(area, spot); })) return false;
  // Contains also looks at height, so paving counts only where its box reaches spot.y.
  if (std::ranges::any_of(site.paved, [&](const Box& box) { return box.Contains(spot); })) return false;
  // The ground must be level with the spot at four places around it, which rejects edges, steps
  // and walls. Where no solid lies below, top stays far under spot.y and the spot is rejected as
  // well.
  for (const Vec off : {Vec{-1, 0, -1}, Vec{1, 0, -1}, Vec{-1, 0, 1}, Vec{1, 0, 1}}) {
    double top = -1e9;
    for (const Box& solid : site.solids) top = std::max(top, solid.TopAt(spot.x + off.x, spot.z + off.z));
    if (std::abs(top - spot.y) > 0.05) return false;
  }
  if (std::ranges::any_of(site.props, [&](Vec prop) { return Flat(prop, spot) < 2.5; })) return false;
  // Stops 25 or more from the spot start no pair, and stops that far apart do not count as a way.
  // This also keeps the number of pairs small, as the stops come from the whole map.
  for (size_t a = 0; a < stops.size(); ++a)
    if (Flat(stops[a], spot) < sight)
      for (size_t b = a; b < stops.size(); ++b)
        if (Flat(stops[a], stops[b]) < sight && ToLine(spot, stops[a], stops[b]) < 1) return false;
  return true;
}

bool HasPool(const Area& area) {
  return std::ranges::any_of(area.points, [](const Waypoint& p) { return p.kind == NPCPointType::SwimmingPoint; });
}

// Lifted 0.05 so that it does not share a plane with the floor, and scaled by the shorter side: a
// room of 10 by 6 gives 2.52.
void Rug(Site& site, Models& models, const Area& area) {
  const Vec middle{area.x + area.width / 2, area.floor + 0.05, area.z + area.depth / 2};
  PlaceModel(site, models, "rug", middle, 0,
             {Mix(area.color, "#ffd27a", 0.6), Mix(area.color, "#20243a", 0.25), Mix(area.color, "#ffffff", 0.25)},
             std::min(area.width, area.depth) * 0.42);
}

// Pieces stand with their back to the wall.
void AlongWalls(Site& site, Models& models, const Area& area) {
  static constexpr const char* kPieces[] = {"plant_pot", "small_sofa", "floor_lamp", "flower_vase", "side_board"};
  struct Side {
    Vec from, way;
    double length = 0, yaw = 0;
  };
  const double w = area.width, d = area.depth, in = kFromWall;
  const Vec corner{area.x, area.floor, area.z};
  // Starting at the area's id makes rooms with consecutive ids begin with different pieces. It
  // advances only when a piece that is not in a corner is placed.
  auto piece = static_cast<size_t>(area.id);
  for (const Side& side :
       {Side{{in, 0, d - in}, {1, 0, 0}, w - 2 * in, 0}, Side{{w - in, 0, in}, {0, 0, 1}, d - 2 * in, 90},
        Side{{in, 0, in}, {0, 0, 1}, d - 2 * in, 270}, Side{{in, 0, in}, {1, 0, 0}, w - 2 * in, 180}}) {
    // Rounding down keeps the pieces at least 3.4 apart on sides that are long enough: a room 12
    // wide has 10.3 between its corners, so 3 steps and 4 spots about 3.43 apart. A shorter side
    // still gets its two corners.
    const int steps = std::max(static_cast<int>(side.length / kSpacing), 1);
    for (int i = 0; i <= steps; ++i) {
      const Vec spot = corner + side.from + side.way * (side.length * i / steps);
      // Neighbouring sides share a corner. Once its plant is in site.props, the second visit is
      // turned away here, so corners are not filled twice.
      if (!Free(site, area, spot)) continue;
      const bool in_corner = i == 0 || i == steps;
      const char* name = in_corner ? "plant_pot" : kPieces[piece++ % std::size(kPieces)];
      const double front = std::string_view(name) == "small_sofa" ? 180 : 0;  // chairs look the other way
      PlaceModel(site, models, name, spot, side.yaw + front, {Mix(area.color, "#ffd27a", 0.35), area.wall});
      site.props.push_back(spot);
    }
  }
}

}  // namespace

void FurnishWall(Site& site, Models& models, const Area& area, Vec from, Vec to, Vec inwards) {
  // Each hall has pictures of its own, in colours that go with its floor.
  static constexpr const char* kPaintings[][2] = {
      {"#8fd3ea", "#3f9142"}, {"#ffc27a", "#c0392b"}, {"#2b3a67", "#ffd84d"}, {"#f6dfe4", "#8c3b52"},
      {"#fff2d0", "#2f7fa8"}, {"#d7f0e2", "#e0704a"}, {"#4b3b8c", "#f2a7c3"}, {"#ffe27a", "#3b6e8c"}};
  const Vec way = to - from, middle = (from + to) * 0.5 + inwards * 0.12;
  const double length = Length(way), yaw = inwards.x < 0 ? 90 : 0;
  // Has to come before the first Mix, which throws on an empty colour.
  if (length < 1 || area.color.empty()) return;
  // The wall runs along one axis; on the other the panel gets a thickness of 0.06. A wall of 8
  // along x gives 8 by 0.9 by 0.06.
  const Vec size{std::max(std::abs(way.x), 0.06), 0.9, std::max(std::abs(way.z), 0.06)};
  site.scenery += WriteShape({"box", middle + Vec{0, 0.45, 0}, size, {}, Mix(area.wall, area.color, 0.5), ""});
  // A wall of 8 gets 3 pieces, at 1/6, 1/2 and 5/6 of its length; one shorter than 2.4 gets only
  // the panel. Even places hold lamps and odd ones pictures.
  const int count = static_cast<int>(length / 2.4);
  for (int i = 0; i < count; ++i) {
    const Vec at = from + way * ((i + 0.5) / count) + inwards * 0.14;
    // Pictures on a wall alternate between two neighbouring entries. As 3 and 8 share no factor,
    // eight consecutive ids start at eight different entries: id 3 uses entries 1 and 2.
    const auto& colors = kPaintings[(static_cast<size_t>(area.id) * 3 + i / 2 % 2) % std::size(kPaintings)];
    if (i % 2) {
      PlaceModel(site, models, "wall_picture", at, yaw, {Mix(colors[0], area.color, 0.25), colors[1]});
    } else {
      PlaceModel(site, models, "wall_lamp", at, yaw, {});
    }
  }
}

void FurnishRooms(Site& site, Models& models) {
  for (const Area& area : site.areas) {
    // Comes before the room test, so tables outside rooms get theirs too. The lift of 0.09 is more
    // than the 0.05 in Rug, which keeps this one on top when the item stands on the floor.
    for (const Item& item : area.items)
      if (!item.rug.empty())
        PlaceModel(site, models, "floor_table", item.at + Vec{0, 0.09, 0}, item.yaw, Split(item.rug, ','));
    if (!area.room || area.color.empty()) continue;
    if (!HasPool(area)) Rug(site, models, area);
    AlongWalls(site, models, area);
  }
}

void PlantGroves(Site& site, Models& models) {
  std::vector<Vec> stops;
  for (const Area& area : site.areas)
    for (const Waypoint& point : area.points) stops.push_back(point.at);
  // A fixed seed and wrapping 32-bit arithmetic give the same plants on every run, so an unchanged
  // plan yields unchanged text.
  uint32_t dice = 7;
  // Uses the upper 24 bits and stays below 1, which keeps the model index below within range.
  const auto roll = [&dice] { return ((dice = dice * 1664525 + 1013904223) >> 8) / static_cast<double>(1 << 24); };
  for (const Grove& grove : site.groves) {
    // The step must be above zero, or these loops never end.
    for (double x = 0; x < grove.width; x += grove.step) {
      for (double z = 0; z < grove.depth; z += grove.step) {
        // Braces evaluate from left to right, so x takes its roll before z. With a step of 4 the
        // offset stays below 3.2.
        const Vec spot{grove.x + x + roll() * grove.step * 0.8, grove.floor, grove.z + z + roll() * grove.step * 0.8};
        const double yaw = roll() * 360, scale = 0.85 + 0.4 * roll();
        // The last of five rolls per cell. They all happen before the Wild test, so a spot that
        // becomes blocked does not change the rolls of the cells after it. The grove must name at
        // least one model.
        const std::string& name = grove.models[static_cast<size_t>(roll() * static_cast<double>(grove.models.size()))];
        if (!Wild(site, stops, spot)) continue;
        PlaceModel(site, models, name.c_str(), spot, yaw, grove.colors, scale);
        site.props.push_back(spot);
      }
    }
  }
}

}  // namespace plan
