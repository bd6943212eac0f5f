/*
 * Reads a saved layout and puts it in place of the plan. Read keeps the layout's text and, for
 * each region with cells, the rectangle around them; Resize and CompareWith carry these over to
 * planned areas, and TakeOver parses the text again to replace items, seats and waypoints.
 * CompareWith must run before CoversNow, which otherwise finds nothing. Places in the layout
 * include the map's shift, those of the site do not.
 */
#include "tools/plan/edited.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>
#include <numbers>

namespace plan {
namespace {

using Json = nlohmann::ordered_json;

std::u16string ToUtf16(const std::string& bytes) {
  std::u16string text;
  // Skips the two bytes of the mark and joins the rest low byte first; an odd byte at the end is
  // dropped.
  for (size_t i = 2; i + 1 < bytes.size(); i += 2)
    text += static_cast<char16_t>(static_cast<uint8_t>(bytes[i]) | static_cast<uint8_t>(bytes[i + 1]) << 8);
  return text;
}

Json Parse(const std::string& bytes) {
  return bytes.starts_with("\xff\xfe") ? Json::parse(ToUtf16(bytes)) : Json::parse(bytes);
}

Vec PlaceOf(const std::string& text, const Map& map) {
  const auto numbers = Split(text, ',');
  return {ToNumber(numbers.at(0)) - map.shift_x, ToNumber(numbers.at(1)), ToNumber(numbers.at(2)) - map.shift_z};
}

double YawOf(const Json& entry) {
  const auto numbers = Split(entry.at("StartRotation").get<std::string>(), ',');
  // The numbers are a quaternion x, y, z, w of a turn about the vertical axis, where y and w are
  // the sine and cosine of half the angle. With both at 0.7071, atan2 gives a quarter of pi, and
  // times 360 / pi that is 90 degrees.
  return std::atan2(ToNumber(numbers.at(1)), ToNumber(numbers.at(3))) * 360 / std::numbers::pi;
}

std::string RelationOf(const Json& entry) {
  const Json& relation = entry.at("RelationID");
  return relation.is_null() ? "" : relation.get<std::string>();
}

}  // namespace

std::optional<Edited> Edited::Read(const std::filesystem::path& content, std::string_view map) {
  Edited edited;
  edited.file_ = "Assets/Resources/Stage/Map" + std::string(map) + ".json";
  // The empty last part makes "Content" and "Content/" alike, so the second parent_path leads to
  // the folder around it.
  const auto file = std::filesystem::absolute(content / "").parent_path().parent_path() / edited.file_;
  if (!std::filesystem::exists(file)) return std::nullopt;
  const Json layout = Parse(ReadFile(file));
  edited.text_ = layout.dump() + "\n";
  for (const Json& region : layout.at("SaveRegionInfo")) {
    // The bounds start inside out, so a region without cells fails the test below and is not kept.
    // Cells 3 to 7 give a width of 5.
    int x0 = 1 << 30, z0 = x0, x1 = -x0, z1 = -x0, height = 0;
    for (const Json& cell : region.at("AreaMeshData")) {
      x0 = std::min(x0, cell.at("x").get<int>()), x1 = std::max(x1, cell.at("x").get<int>());
      z0 = std::min(z0, cell.at("z").get<int>()), z1 = std::max(z1, cell.at("z").get<int>());
      height = cell.at("y");
    }
    if (x1 >= x0) edited.painted_[region.at("RegionName")] = {x0, z0, x1 - x0 + 1, z1 - z0 + 1, height};
  }
  return edited;
}

// A cell is named by its middle.
Edited::Rectangle Edited::CellsOf(const Area& area, const Map& map) {
  return {static_cast<int>(std::lround(area.x + 0.5 + map.shift_x)),
          static_cast<int>(std::lround(area.z + 0.5 + map.shift_z)), static_cast<int>(area.width),
          static_cast<int>(area.depth), static_cast<int>(area.floor)};
}

void Edited::Resize(Area& area, const Map& map) const {
  const auto painted = painted_.find(area.name);
  if (painted == painted_.end()) return;
  const Rectangle now = painted->second, planned = CellsOf(area, map);
  // Moves by whole cells, so the area keeps its offset within a cell.
  area.x += now.x - planned.x;
  area.z += now.z - planned.z;
  area.width += now.width - planned.width;
  area.depth += now.depth - planned.depth;
}

void Edited::CompareWith(const Site& plan) {
  for (const Area& planned : plan.areas) {
    Area now = planned;
    Resize(now, *plan.map);
    if (CellsOf(now, *plan.map) != CellsOf(planned, *plan.map)) grown_.emplace_back(planned, now);
  }
}

bool Edited::CoversNow(Vec at) const {
  return std::ranges::any_of(grown_, [&](const auto& area) { return area.second.Holds(at) && !area.first.Holds(at); });
}

void Edited::TakeOver(Site& site, const Tables& tables) const {
  const Json layout = Json::parse(text_);
  site.edited = true;
  for (const Json& region : layout.at("SaveRegionInfo")) {
    const std::string name = region.at("RegionName");
    auto area = std::ranges::find(site.areas, name, &Area::name);
    if (area == site.areas.end()) {
      site.Mistake(0, "the plan has no area \"" + name + "\", so nothing is built around it");
      continue;
    }
    area->items.clear(), area->seats.clear(), area->points.clear();
    area->line = 0;
    for (const Json& entry : region.at("MapItemData")) {
      Item item{.list = entry.at("ModelKeyID"),
                .level = entry.at("ModelLevel"),
                .model = entry.at("ModelType"),
                .at = PlaceOf(entry.at("StartPosition"), *site.map),
                .yaw = YawOf(entry),
                .relation = RelationOf(entry)};
      item.family = tables["Model"].Get(item.model).Text("model");
      (item.relation.empty() ? area->items : area->seats).push_back(std::move(item));
    }
    // One entry may name several places, parted by "|"; each becomes a waypoint of the same kind,
    // yaw and relation.
    for (const Json& entry : region.at("MovePointData"))
      for (const std::string& place : Split(entry.at("StartPosition").get<std::string>(), '|'))
        area->points.push_back({static_cast<NPCPointType>(entry.at("ModelType").get<int>() - map_rules::kWaypoint),
                                PlaceOf(place, *site.map), YawOf(entry), RelationOf(entry), 0});
  }
}

}  // namespace plan
