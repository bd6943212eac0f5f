/*
 * Answers questions about the game's tables and derives a map's numbers from them. Most of it
 * rests on FacilityLevel, which finds the row for a facility at a level and gives an empty one
 * where there is none. NewMap builds the first state of a map, KeepToLevels fits saved levels to
 * the tables, and Recount renews the sums that follow from the regions, so it has to run after
 * they change.
 */
#include "server/rules.h"

#include <algorithm>
#include <cmath>

#include "rules/building_cost.h"
#include "rules/pack_income.h"
#include "rules/staff_places.h"

namespace server {
namespace {

constexpr double kStartingCash = 5000;
constexpr int kSpareOxygen = 20;

}  // namespace

// Only an explicit "0" hides an area; a row that leaves the field empty counts as a business.
bool IsBusiness(const Row& area) { return area && area.Text("showInUI") != "0"; }

double Rounded(double amount) { return std::round(amount * 100) / 100; }

Rules::Rules(const Tables& tables) : tables_(tables) {
  // Indexed by family and level, so that FacilityLevel needn't search the whole table each time.
  for (const Row& row : tables_["SceneAreaFacilityLevel"].Rows())
    levels_.emplace(std::pair(row.Text("list_id"), row.Int("lv")), row);
}

float Rules::WithCards(const Player& player, const Map& map, int region, float value,
                       std::initializer_list<CardEffect> kinds) const {
  const auto effect = [this](const std::string& id) { return tables_["SceneEffect"].Get(id); };
  // Region 0 stands for no particular area; the cards then get an empty row, as with building
  // times.
  return AfterCards(value, player.card_effects.items(), effect, map.id, region == 0 ? Row() : Area(region), kinds);
}

float Rules::Packs(const Player& player, const Map& map) const {
  // A factor for the income: 1, which changes nothing, on regular maps and for players without
  // packs.
  if (map.activity == 0 || !player.gifts.contains("packs")) return 1;
  return PackIncome(player.gifts["packs"].at("h"),
                    [this](const Json& pack) { return tables_["RechargeGoogle"].Get(pack.get<std::string>()); });
}

int Rules::Cost(int row) const { return tables_["Cost"].Get(row).Int("numValue"); }

Row Rules::Area(int region) const { return tables_["SceneArea"].Get(region); }

Row Rules::HiredManager(const Player& player, ManagerType manager) const {
  return player.OwnsManager(manager) ? tables_["GeneralManager"].Get(RowOf(manager)) : Row();
}

Row Rules::FacilityLevel(int region, int facility, int level) const {
  const Row place = tables_["SceneAreaFacility"].Get(facility);
  // A facility's number begins with its region: 1203 belongs to region 12. One from elsewhere
  // gives an empty row.
  if (!place || facility / 100 != region) return {};
  // The place names one item, whose list_id is the family; the wanted level is then looked up in
  // that family.
  const std::string& family = tables_["SceneAreaFacilityLevel"].Get(place.Text("itemId")).Text("list_id");
  const auto found = levels_.find({family, level});
  return found == levels_.end() ? Row() : found->second;
}

Row Rules::NextLevel(const Region& region, int facility) const {
  const auto standing = region.facilities.find(facility);
  // Something not yet standing starts at level 1, and level 3 leads to 4. After the last level the
  // row is empty.
  return FacilityLevel(region.id, facility, standing == region.facilities.end() ? 1 : standing->second + 1);
}

float Rules::UpgradePrice(const Player& player, const Map& map, const Region& region, const Row& level) const {
  return ::UpgradePrice(level,
                        [&](float price, CardEffect kind) { return WithCards(player, map, region.id, price, {kind}); });
}

int Rules::BuildingSeconds(const Player& player, const Map& map, const Row& area) const {
  return ::BuildingSeconds(area, HiredManager(player, ManagerType::buildType),
                           [&](float time, CardEffect kind) { return WithCards(player, map, 0, time, {kind}); });
}

int Rules::AreasBuilt(const Map& map, Seconds now) const {
  // Areas with another open_type stand from the start (see NewMap) and don't count as built by the
  // player.
  return static_cast<int>(std::count_if(map.regions.begin(), map.regions.end(), [&](const auto& entry) {
    return entry.second.Built(now) && Area(entry.first).Text("open_type") == "1";
  }));
}

int Rules::StaffPlaces(const Region& region) const { return ::StaffPlaces(Area(region.id)); }

Region Rules::NewRegion(const Row& area) const {
  Region region;
  region.id = ToInt(area.Id());
  region.staff_kind = area.Int("staff_id");
  int first = 0;
  // A region owns the hundred numbers from its id times 100; gaps among them are skipped.
  for (int facility = region.id * 100; facility < region.id * 100 + 100; ++facility) {
    const Row place = tables_["SceneAreaFacility"].Get(facility);
    if (!place) continue;
    if (first == 0) first = facility;
    const int level = tables_["SceneAreaFacilityLevel"].Get(place.Text("itemId")).Int("lv");
    // Other facilities are left out and have to be bought, starting with level 1.
    if (place.Text("isOpen") == "0" && level > 0) region.facilities[facility] = level;
  }
  // An area without anything in it could never earn its first upgrade.
  if (region.facilities.empty() && first != 0) region.facilities[first] = 1;
  return region;
}

Map Rules::NewMap(const std::string& id, Seconds now) const {
  Map map;
  map.id = id;
  map.active_at = now;
  map.cash = kStartingCash;
  std::vector<Row> areas;
  for (const Row& area : tables_["SceneArea"].Rows())
    if (area.Text("scene_id") == id && IsBusiness(area)) areas.push_back(area);

  for (const Row& area : areas) {
    // These are for the player to build later; all others are put up right away.
    if (area.Text("open_type") == "1") continue;
    Region region = NewRegion(area);
    region.FinishAt(now, now);
    // A table without a dealer would stand idle.
    region.day_staff = region.night_staff = std::min(std::max(1, area.Int("staff_num")), StaffPlaces(region));
    map.regions.emplace(region.id, region);
  }

  // Room for any one of the areas still to be built.
  int spare = kSpareOxygen;
  // Each area is made on trial just to measure what it would use; the hungriest one sets the room,
  // with kSpareOxygen as the least.
  for (const Row& area : areas) spare = std::max(spare, Oxygen(NewRegion(area)));
  Recount(map, now);
  // The first Recount shows use and supply without any spare. If 70 are used, 50 supplied and 30
  // wanted as room, spare becomes 20 + 30 = 50, and the second Recount gives a maximum of 100 with
  // 30 free.
  map.spare_oxygen = std::max(0, map.oxygen - map.max_oxygen) + spare;
  Recount(map, now);
  return map;
}

// The area's own use and that of each facility at its present level, whether or not the region is
// finished.
int Rules::Oxygen(const Region& region) const {
  int used = Area(region.id).Int("consume");
  for (const auto& [facility, level] : region.facilities)
    used += FacilityLevel(region.id, facility, level).Int("consume");
  return used;
}

void Rules::KeepToLevels(Map& map) const {
  for (auto& [id, region] : map.regions)
    for (auto& [facility, level] : region.facilities) {
      // Without even a first level the tables don't know the facility, and its saved level is left
      // alone.
      if (!FacilityLevel(id, facility, 1)) continue;
      // Remembers levels that the tables no longer reach. With 5 saved and 3 the highest, the
      // level becomes 3 and higher keeps 5; if the tables later reach 5 again, the level returns
      // to 5 and the note is gone.
      const auto higher = region.higher.extract(facility);
      const int raised = higher ? higher.mapped() : level;
      level = raised;
      while (level > 1 && !FacilityLevel(id, facility, level)) --level;
      if (level < raised) region.higher[facility] = raised;
    }
}

void Rules::Recount(Map& map, Seconds now) const {
  map.oxygen = 0;
  // Starts from the fixed spare amount and builds the sums from nothing, so repeated calls give
  // the same result.
  map.max_oxygen = map.spare_oxygen;
  map.prosperity = 0;
  for (const auto& [id, region] : map.regions) {
    map.oxygen += Oxygen(region);
    // A region under construction already uses oxygen, but supplies none and adds no prosperity
    // yet.
    if (!region.Built(now)) continue;
    for (const auto& [facility, level] : region.facilities) {
      const Row row = FacilityLevel(id, facility, level);
      if (row.Int("profit_type") == 2) map.max_oxygen += static_cast<int>(row.Float("profit"));
      if (!row) continue;
      // Each level passed counts, not just the present one: level 3 adds the prosperity of levels
      // 1, 2 and 3.
      for (int reached = 1; reached <= level; ++reached)
        map.prosperity += FacilityLevel(id, facility, reached).Int("add_prosperity");
    }
  }
  map.stars = 0;
  const std::string& group = tables_["Scene"].Get(map.id).Text("star_id");
  // Takes the highest star whose need is met, so the order of the rows doesn't matter; with none
  // met it stays 0.
  for (const Row& star : tables_["SceneStar"].Rows())
    if (star.Text("star_id") == group && map.prosperity >= star.Int("need_prosperity"))
      map.stars = std::max(map.stars, star.Int("lv"));
}

}  // namespace server
