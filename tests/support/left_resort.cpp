/*
 * Makes an account whose owner left the map an hour ago. A real game is run first so that the
 * server itself writes the account; then its JSON is filled according to Built, with levels and
 * staff taken from the tables, and stored again.
 */
#include "tests/support/left_resort.h"

#include <algorithm>
#include <span>

#include "engine/json.h"
#include "frame/tables/row.h"
#include "rules/staff_places.h"
#include "tests/support/game.h"
#include "tests/support/kept_player.h"

namespace support {

namespace {

using engine::Json;

constexpr int kHour = 3600;  // seconds
constexpr int kHalfLevel = 3;

// An area with all its facilities and its staff.
Json Complete(const Row& area, Json region, Built state) {
  const bool activity = area.Text("scene_id") == "101";
  int tables = 0;
  Json facilities = Json::object();
  // An area has the hundred ids that begin with its own: area 201 has 20100 to 20199. Ids without
  // a row are skipped.
  for (int id = area.Int("id") * 100; id < area.Int("id") * 100 + 100; ++id) {
    const Row place("SceneAreaFacility", std::to_string(id));
    if (!place) continue;
    const Row first("SceneAreaFacilityLevel", place.Text("itemId"));
    // Half stops at level 3, or lower if the facility has fewer: of 10 levels it takes 3, of 2 it
    // takes 2.
    const int last = first.Int("lv_max"), level = state == Built::Half ? std::min(kHalfLevel, last) : last;
    tables += IsStaffedTable(first);
    facilities[place.Text("id")] = activity ? Json(level) : Json{{"i", place.Text("id")}, {"l", level}};
  }
  const int staff = StaffWithWork(area, tables);
  // Replaces these keys only; whatever else the region holds stays as the server wrote it.
  region.update({{"i", area.Text("id")},
                 {"s", area.Int("staff_id")},
                 {"dc", staff},
                 {"nc", staff},
                 {"bt", 0},
                 {"F", facilities}});
  return region;
}

// The account after a look at the new map, with what is built there.
Json Left(const std::string& folder, const std::string& map, Built state) {
  Game game({.data = folder, .map = map});
  game.EnterMap();
  // The state is read only after the server has stopped.
  game.real().Stop();
  Json player = KeptPlayer(folder);
  for (Json& one : player["maps"]) {
    if (one["i"] != map) continue;
    one["t"] = one["t"].get<std::int64_t>() - kHour;
    if (state == Built::New && map == "2")  // the lessons hire a second cashier and dealer there
      for (auto& [id, region] : one["A"].items())
        if (Row("SceneArea", id).Int("customer_num") > 0) region["dc"] = region["nc"] = 2;
    if (state == Built::New) continue;
    one["g"] = 1e6;  // for the wages
    std::vector<Row> areas;
    for (const Row& area : Rows("SceneArea", "scene_id", map))
      if (area.Int("showInUI") != 0) areas.push_back(area);
    // Cheapest first, so a half-built map has the areas that cost least; equal prices keep the
    // order of the table.
    std::ranges::stable_sort(areas, {}, [](const Row& area) { return area.Float("price"); });
    const auto given =
        static_cast<size_t>(std::ranges::count(areas, 0, [](const Row& area) { return area.Int("open_type"); }));
    // A copy, taken before the loop changes the regions; areas that the account lacks start from
    // it.
    const Json pattern = one["A"].front();
    // Half lies midway between the areas with open_type 0 and all of them: with 3 of 9 it builds
    // (3 + 9) / 2 = 6.
    for (const Row& area : std::span(areas).first(state == Built::Full ? areas.size() : (given + areas.size()) / 2)) {
      Json& region = one["A"][area.Text("id")];
      region = Complete(area, region.is_null() ? pattern : region, state);
    }
  }
  return player;
}

}  // namespace

void LeaveResort(const std::string& folder, const std::string& map, Built state) {
  KeepPlayer(folder, Left(folder, map, state));  // once the server has let go of the accounts
}

}  // namespace support
