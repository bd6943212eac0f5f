/*
 * Writes the areas of a site as a single line of JSON. Text makes a region of each area; Region
 * lists its cells and sends items and seats through Facility, and waypoints straight, to Entry, so
 * they share one form of record. Positions are changed from scene to layout coordinates by adding
 * the map's shift. The site must have a map, as it is dereferenced without a test.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>
#include <numbers>

#include "tools/plan/edited.h"
#include "tools/plan/emit.h"

namespace plan {
namespace {

using Json = nlohmann::ordered_json;

class Layout {
 public:
  Layout(const Site& site, const Tables& tables) : site_(site), tables_(tables) {}

  // Compared as a whole with the text of the editor's layout in plan.cpp, so key order, number
  // format and the final line break all matter. The ordered JSON type keeps the keys as written
  // here.
  std::string Text() const {
    Json regions = Json::array();
    for (const Area& area : site_.areas) regions.push_back(Region(area));
    const Vec size = site_.view_high - site_.view_low;
    return Json{{"SaveRegionInfo", std::move(regions)},
                {"MapMeshLength", std::to_string(static_cast<int>(size.x))},
                {"MapMeshWidth", std::to_string(static_cast<int>(size.z))}}
               .dump() +
           "\n";
  }

 private:
  Json Region(const Area& area) const {
    Json cells = Json::array(), items = Json::array(), points = Json::array();
    const Edited::Rectangle r = Edited::CellsOf(area, *site_.map);
    // Cells go row by row, with x running fastest.
    for (int z = 0; z < r.depth; ++z)
      for (int x = 0; x < r.width; ++x)
        cells.push_back({{"x", r.x + x}, {"y", r.height}, {"z", r.z + z}, {"name", ""}});
    for (const Item& item : area.items) items.push_back(Facility(item, area));
    for (const Item& seat : area.seats) items.push_back(Facility(seat, area));
    for (const Waypoint& p : area.points)
      points.push_back(
          Entry(map_rules::kWaypoint + static_cast<int>(p.kind), 0, 0, p.at, p.yaw, p.relation, area.name));
    return {{"RegionName", area.name},
            {"RegionLevel", 1},
            {"AreaMeshData", std::move(cells)},
            {"MapItemData", std::move(items)},
            {"MovePointData", std::move(points)},
            {"NpcPointData", Json::array()},
            {"Look", area.locked},
            {"BeFullOf", false},
            {"ShowLevel", tables_["SceneArea"].Get(area.id).Int("show_level")}};
  }

  Json Facility(const Item& item, const Area& area) const {
    return Entry(item.model, item.list, item.level, item.at, item.yaw, item.relation, area.name);
  }

  // A facility, or a waypoint when it belongs to no family.
  Json Entry(int model, int list, int level, Vec at, double yaw, const std::string& relation,
             const std::string& region) const {
    // Half the angle in radians, as a quaternion about y needs: yaw 90 gives sine and cosine of 45
    // degrees, written "0,0.70711,0,0.70711".
    const double half = yaw * std::numbers::pi / 360;
    // An item of list 30704 at level 0 or 1 gets ItemID 3070401, at level 3 it gets 3070403;
    // waypoints pass list 0 and get 0. Adding 0.0 turns a negative zero into a plain one before it
    // is formatted. An empty relation is written as null, not as an empty string.
    return {{"ModelType", model},
            {"ItemID", list == 0 ? 0 : list * 100 + std::max(level, 1)},
            {"ModelKeyID", list},
            {"ModelLevel", level},
            {"StartPosition",
             fmt::format("{:.2f},{:.2f},{:.2f}", at.x + site_.map->shift_x, at.y + 0.0, at.z + site_.map->shift_z)},
            {"StartRotation", fmt::format("0,{:.5f},0,{:.5f}", std::sin(half) + 0.0, std::cos(half) + 0.0)},
            {"StartScale", "1,1,1"},
            {"RelationID", relation.empty() ? Json() : Json(relation)},
            {"RegionName", region}};
  }

  // Held by reference, so both must outlive the object; LayoutText uses it only within one
  // expression.
  const Site& site_;
  const Tables& tables_;
};

}  // namespace

std::string LayoutText(const Site& site, const Tables& tables) { return Layout(site, tables).Text(); }

}  // namespace plan
