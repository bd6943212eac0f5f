/*
 * Turns plan statements into text for the scene and into solid boxes that carry or stop people.
 * Nearly everything goes through Slab for what is seen and Solid for what is bumped into, and both
 * append to the one Site that the caller owns. Most rectangles are given by a corner and pass
 * through Middle first. Ramp and Bays also answer places to stand or stop, which the caller has to
 * use itself. Paint depends on the order of calls, because each coat is laid relative to the last.
 */
#include "tools/plan/terrain.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

#include "tools/plan/paint.h"

namespace plan {
namespace {

constexpr double kWall = 0.2, kLowWall = 1.1, kRamp = 0.4;

// The middle of the rectangle "x,z WxD h=", on its floor.
Vec Middle(const Statement& s, const Frame& frame, double h) {
  // The place is the corner with the lowest x and z: with the origin at 0, "2,3 4x6" has its
  // middle at 4,6. Only the frame's origin counts, not its yaw, so rectangles stay along the axes.
  const auto [x, z] = s.places.at(0);
  if (s.size.x <= 0 || s.size.z <= 0) throw std::runtime_error("\"" + s.word + "\" needs a size \"WxD\"");
  return Vec{frame.origin.x + x + s.size.x / 2, h, frame.origin.z + z + s.size.z / 2};
}
// A given h replaces the height of the frame's floor; it isn't added to it.
Vec Middle(const Statement& s, const Frame& frame) { return Middle(s, frame, s.Number("h", frame.origin.y)); }

std::string Finish(const std::string& pattern) { return pattern.empty() ? "" : " pattern=\"" + pattern + "\""; }
std::string Finish(const Statement& s) {
  const double glow = s.Number("glow", 0);
  return Finish(s.Text("pattern")) + (glow > 0 ? fmt::format(" glow=\"{}\"", glow) : "");
}

}  // namespace

void Terrain::Slab(Vec center, Vec size, const std::string& color, double yaw, double pitch, const std::string& more) {
  site_.scenery += WriteShape({"box", center, size, {pitch, yaw, 0}, color, more});
}

void Terrain::Solid(Vec center, Vec size, std::string what, double yaw) {
  site_.solids.push_back({center, size, yaw, 0, std::move(what)});
}

void Terrain::Wall(const Frame& frame, Statement::Place from, Statement::Place to, double high,
                   const std::string& color, const std::string& more) {
  const Vec a = frame.At(from), b = frame.At(to), middle = (a + b) * 0.5 + Vec{0, high / 2, 0};
  // The axis along which the wall doesn't run gets kWall as thickness: from 0,0 to 5,0 the box is
  // 5 by 0.2. Places that differ in both x and z would give a block filling the whole rectangle
  // between them, hence walls along the axes only.
  const Vec size{std::max(std::abs(a.x - b.x), kWall), high, std::max(std::abs(a.z - b.z), kWall)};
  Slab(middle, size, color, 0, 0, more);
  Solid(middle, size, "wall");
}

void Terrain::Walls(const Statement& s, const Frame& frame) {
  // Each place is joined to the next, so a closed ring must repeat its first place at the end. A
  // single place gives no wall.
  for (size_t i = 1; i < s.places.size(); ++i)
    Wall(frame, s.places[i - 1], s.places[i], s.Number("high", kLowWall), s.Text("color", frame.wall_color), Finish(s));
}

void Terrain::Carpet(const Area& area, const std::string& color, const std::string& pattern) {
  // With a thickness of 0.05 this reaches from 0.01 below the floor to 0.04 above it.
  const Vec middle{area.x + area.width / 2, area.floor + 0.015, area.z + area.depth / 2};
  Slab(middle, {area.width, 0.05, area.depth}, color);
  // The border is 0.9 wide on each side, so a carpet of 5 by 6 gets an inner one of 3.2 by 4.2.
  // The lift of 0.006 keeps the two tops from lying in one plane.
  if (area.width > 4 && area.depth > 4)  // brighter within a border
    Slab(middle + Vec{0, 0.006, 0}, {area.width - 1.8, 0.05, area.depth - 1.8}, Brighter(color), 0, 0, Finish(pattern));
}

void Terrain::Ground(const Statement& s, const Frame& frame) {
  const double thick = s.Number("thick", 1);
  // Lowered by half its thickness, so that the top, on which people walk, lies exactly at h.
  const Vec middle = Middle(s, frame) - Vec{0, thick / 2, 0}, size{s.size.x, thick, s.size.z};
  Slab(middle, size, s.Text("color", "#d9cba6"), 0, 0, Finish(s));
  Solid(middle, size, "ground");
}

void Terrain::Paint(const Statement& s, const Frame& frame) {
  // Each coat lies a little higher than the one before, so that crossing ones don't flicker.
  coat_ = coat_ < 0.06 ? coat_ + 0.002 : 0.03;
  // The paved box reaches half a unit beyond the paint on each side, and one unit above and below
  // the floor.
  site_.paved.push_back({Middle(s, frame), {s.size.x + 1, 2, s.size.z + 1}, 0, 0, "paint"});
  // The first coat lies at 0.032, and past about 0.06 the heights start again at 0.03. A given y
  // counts from the floor and replaces the coat's height, though coat_ has moved on all the same.
  Slab(Middle(s, frame) + Vec{0, s.Number("y", coat_), 0}, {s.size.x, 0.04, s.size.z}, s.Text("color", "#8a8f98"), 0, 0,
       Finish(s));
}

void Terrain::Block(const Statement& s, const Frame& frame) {
  const double high = s.Number("high", 3);
  const Vec middle = Middle(s, frame) + Vec{0, high / 2, 0}, size{s.size.x, high, s.size.z};
  Slab(middle, size, s.Text("color", "#cfc4ae"));
  Solid(middle, size, "building");
}

void Terrain::Water(const Statement& s, const Frame& frame) {
  const double deep = s.Number("deep", 0.45);
  // The underside stays 0.02 above the floor. No solid is added, so water neither carries nor
  // stops anyone.
  const Vec middle = Middle(s, frame) + Vec{0, deep / 2 + 0.02, 0};
  site_.water +=
      WriteShape({"box", middle, {s.size.x, deep, s.size.z}, {}, s.Text("color", "#3fb6d8"), " alpha=\"0.55\""});
}

void Terrain::Prop(const Statement& s, const Frame& frame) {
  const Model* model = models_.Find(s.names.at(0));
  if (!model) throw std::runtime_error("no model \"" + s.names[0] + "\"");
  const double scale = s.Number("scale", 1), yaw = frame.yaw + s.Number("rot", 0);
  for (const auto place : s.places) {
    const Vec at = frame.At(place, s.Number("y", 0));
    site_.props.push_back(at);
    site_.scenery += Place(*model, at, yaw, scale, Split(s.Text("colors"), ','));
    // A model's origin need not be its middle, so the box is centred on the scaled and turned
    // middle of its bounds. With bounds from 0 to 1 and scale 2, the centre lies at 1 and the size
    // is 2.
    if (s.Text("solid") == "yes")
      Solid(at + Turn((model->low + model->high) * (scale / 2), yaw), (model->high - model->low) * scale, s.names[0],
            yaw);
  }
}

void Terrain::Board(const Statement& s, const Frame& frame) {
  // Works on a copy, because Prop picks the model by the statement's first name.
  Statement board = s;
  board.names = {"notice_board"};
  Prop(board, frame);
  const double yaw = frame.yaw + s.Number("rot", 0);
  // The three texts hang at 3.3, 2.5 and 1.7, and their offset turns with the board.
  double high = 3.3;
  for (const char* text : {"CapacityText", "RoomText", "CarNumText"}) {
    site_.pieces.push_back(
        {text, "", "", "TextMesh", frame.At(s.places.at(0)) + Turn({0.35, high, -0.2}, yaw), {}, yaw});
    high -= 0.8;
  }
}

std::vector<Vec> Terrain::Ramp(const Statement& s, const Frame& frame) {
  static constexpr std::string_view sides = "nesw";
  const auto heights = Split(s.Text("h"), '>');
  const std::string to = s.Text("to", "n");
  // The length must be checked as well: find would accept an empty text at position 0, and also
  // "es" as a part of "nesw".
  if (heights.size() != 2 || to.size() != 1 || sides.find(to) == sides.npos)
    throw std::runtime_error("a ramp needs h=low>high and to=n, e, s or w");
  // The position in "nesw" counts quarter turns, so "e" gives 90 degrees. The slope is then built
  // along its own z axis, whatever side it rises to.
  const double low = ToNumber(heights[0]), high = ToNumber(heights[1]), yaw = 90.0 * sides.find(to);
  const bool along_z = to == "n" || to == "s";
  const double run = along_z ? s.size.z : s.size.x, wide = along_z ? s.size.x : s.size.z;
  // The slab is as long as the slope, not as the ground below it: a run of 4 and a rise of 3 give
  // a length of 5 and a pitch of about -36.9 degrees. The minus lifts the far end.
  const double length = std::hypot(run, high - low), pitch = -std::atan2(high - low, run) * 180 / std::numbers::pi;

  Box slope{Middle(s, frame, (low + high) / 2), {wide, kRamp, length}, yaw, pitch, "ramp"};
  // The box was centred on the walking surface. Moving it down by half its thickness along its own
  // tilted axis puts its top face there.
  slope.center = slope.ToWorld({0, -kRamp / 2, 0});
  Slab(slope.center, slope.size, s.Text("color", "#cdbf9f"), yaw, pitch, Finish(s));
  site_.solids.push_back(slope);
  for (double side : {-0.5, 0.5}) {
    // Measured from the slab's centre, this height sets the foot of the rail on the top face.
    const Vec middle = slope.ToWorld({side * wide, (kRamp + kLowWall) / 2, 0}), size{0.15, kLowWall, length};
    Slab(middle, size, s.Text("rail", "#f4efe4"), yaw, pitch);
    site_.solids.push_back({middle, size, yaw, pitch, "handrail"});
  }
  // People stand 0.6 beyond either end, on the level floor: for a run of 4, that is 2.6 from the
  // middle.
  const Vec end = Turn({0, 0, run / 2 + 0.6}, yaw);
  return {Middle(s, frame, low) - end, Middle(s, frame, high) + end};
}

std::vector<Vec> Terrain::Bays(const Statement& s) {
  const std::vector<Bay>& bays = site_.map->bays;
  if (bays.empty()) throw std::runtime_error("table ParkingSpot has none for this map");
  std::vector<Vec> stops;
  for (const Bay& bay : bays) {
    // The stop lies "lane" units in front of the bay; a negative lane puts it behind.
    const Vec stop = bay.at + Turn({0, 0, s.Number("lane", 7)}, bay.yaw);
    // Bays that face each other share a stop.
    if (std::ranges::none_of(stops, [&](Vec other) { return Length(other - stop) < 1; })) stops.push_back(stop);
    // The colour "none" leaves out the paint only; the hedges are still built.
    if (const std::string color = s.Text("color", "#c9ced6"); color != "none")
      Slab(bay.at + Vec{0, 0.03, 0}, {2.6, 0.04, 5}, color, bay.yaw);
    Hedge(bays, bay, 1, s);
    Hedge(bays, bay, -1, s);
  }
  return stops;
}

// Hides a bay from every stop but its own. Between two bays stands one hedge.
void Terrain::Hedge(const std::vector<Bay>& bays, const Bay& bay, double side, const Statement& s) {
  constexpr double row = 12;  // bays farther apart are no neighbours
  const Vec right = Turn({1, 0, 0}, bay.yaw), front = Turn({0, 0, 1}, bay.yaw);
  // Looks for the nearest bay on this side, measured along the bay's own right and at most 1 out
  // of line with it. A gap still equal to row means there is none.
  double gap = row;
  for (const Bay& other : bays)
    if (const double along = Dot(other.at - bay.at, right) * side;
        along > 0.1 && std::abs(Dot(other.at - bay.at, front)) < 1)
      gap = std::min(gap, along);
  // Of two neighbours that face the same way, each finds the other, one on side 1 and one on side
  // -1. Only side 1 builds, so the hedge halfway between them isn't doubled.
  if (gap < row && side < 0) return;  // the neighbour's
  const double lane = s.Number("lane", 7), reach = lane * 0.62, back = lane > 0 ? -1 : 1;
  // The hedge runs from 2 behind the bay's middle to reach in front of it. A lane of 7 gives a
  // reach of 4.34, a length of 6.34 and a middle 1.17 ahead. For a negative lane, back changes
  // sign and the whole is mirrored.
  const Vec size{0.3, 1, std::abs(reach - back * 2)};
  const Vec middle = bay.at + right * (side * (gap < row ? gap / 2 : 1.65)) + front * (reach / 2 + back);
  Slab(middle + Vec{0, 0.5, 0}, size, s.Text("hedge", "#4b8b3b"), bay.yaw);
  Solid(middle + Vec{0, 0.5, 0}, size, "hedge between bays", bay.yaw);
}

}  // namespace plan
