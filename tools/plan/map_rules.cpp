/*
 * Holds fixed facts about maps, waypoints and item families as constant tables, and answers
 * lookups by scanning them. Something unknown yields 0, a null pointer or an empty list instead of
 * an exception, so callers have to test for it. Bays joins two of the tables: it picks a map's
 * rows and moves them from layout to scene coordinates with that map's shift.
 */
#include "tools/plan/map_rules.h"

#include <algorithm>
#include <array>
#include <string>

namespace plan {
namespace {

// The two numbers are the shift: the scene's origin on map 1 lies at x 77.9, z 335.3 in the
// layout.
constexpr MapRule kMaps[] = {
    {"1", 77.9, 335.3, "KVX_G_dizuo/KVX_G_wudingxiagai", "parking_area"},
    {"2", 112.1, 39.4, "KV3_G_dizuo/KV3_G_wuding", "ship_area"},
    {"3", 75.7, 123.4, "KV2_G_dizuo/KV2_G_dizuo/KV2_G_wuding", "parking_area"},
    {"4", 16.6, -117.7, "KV4_G_dizuo/KV4_G_wuding", "parking_area"},
    {"5", 65.2, 79.7, "KV5_G_dizuo/KV5_G_wuding", "parking_area"},
    {"101", -448, -201, "KV6_G_dizuo/KV6_G_wuding", "parking_area"},
};

// The index is the value of PointKind, for example "Gate" at 3 for kGate, so the order must follow
// that enum. The empty name at 0 stands for no kind.
constexpr std::string_view kPointNames[] = {"",         "Born",   "Move",   "Gate",        "Guest", "Staff",
                                            "LineUp",   "Leave",  "GetOff", "Sofa",        "Watch", "Bed",
                                            "Swimming", "GoSwim", "Write",  "SecondStaff", "Card",  "TailorSitting"};

// Bays in layout coordinates: one axis fixed, the other listed in the order of the facility's levels.
struct BayRow {
  std::string_view map;
  char along;
  double fixed, y, yaw;
  std::vector<double> places;
};
const std::vector<BayRow>& BayRows() {
  // Built on the first call; the language makes this happen once even if several threads arrive
  // together.
  static const std::vector<BayRow> rows = {
      {"1", 'z', 21.69, 0.66, -90, {60.95, 64.3, 67.93, 38.25, 35.1, 31.9}},
      {"2", 'x', 99.77, -19.68, 0, {31, 38.16, 45.49, 52.55, 59.72, 66.84}},
      {"3", 'x', 212.46, 0.78, 180, {70, 73.2, 76.4, 79.5, 82.76, 85.89, 88.96}},
      {"4",
       'z',
       18.85,
       -2.86,
       -90,
       {58.98, 62.13, 65.3, 68.88, 72.05, 75.31, 37.15, 33.98, 30.07, 26.9, 24, 20.83, 16.97}},
      {"5", 'x', 18.09, 0, -180, {55.85, 51.4, 47, 42.67, 38.3}},
      {"5", 'x', 5.2, 0, 0, {38.3, 42.67, 47, 51.4, 55.85, 60.23}},
      {"5", 'x', 18.09, 0, -180, {69.84, 74.22, 78.59, 82.97, 87.4, 91.77}},
      {"5", 'x', 5.2, 0, 0, {69.84, 74.22, 78.59, 82.97, 87.4, 91.77}},
      {"101", 'x', 69.87, 0.6, 0, {132.8, 136.1, 139.4, 142.7, 146}},
      {"101", 'x', 53.96, 0.6, 180, {129.5, 132.8, 136.1, 139.4, 142.7, 146}},
  };
  return rows;
}

struct FamilyPoint {
  std::string_view family;
  int kind;
};
// Compared with whole family names, which end before the first "0"; an entry that contains a "0"
// could not match a result of Family.
constexpr FamilyPoint kFamilyPoints[] = {
    {"KVX_K_xiaoshafa", kSofa}, {"KV3_G_xiaoshafa", kSofa},   {"KV2_K_xiaoshafa", kSofa},
    {"KV5_G_xiaoshafa", kSofa}, {"KV6_G_xiaoshafa", kSofa},   {"KVX_K_dashafa", kSofa},
    {"KV2_K_dashafa", kSofa},   {"KV6_G_dashafa", kSofa},     {"KV3_G_tangyi", kGuest},
    {"KV4_CT_yizi", kGuest},    {"KV4_WQ_tangyi", kGuest},    {"KV3_G_jiushengta", kStaff},
    {"KV1_K_chuang", kBed},     {"KV3_SVIPF_dachuang", kBed}, {"KV4_G_chuang", kBed},
    {"KV5_G_chuang", kBed},     {"KV6_K_chuang", kBed},       {"KV3_G_gangqing", kSecondStaff},
};

// First and last item id, both included; a single id is written twice. Ids are list * 100 + level,
// so the first pair covers levels 1 to 6 of list 30704.
constexpr std::array<int, 2> kNeverSolidItems[] = {{3070401, 3070406}, {2070301, 2070301}, {2080301, 2080301},
                                                   {4020401, 4020405}, {3141301, 3141301}, {3070501, 3070506},
                                                   {1087101, 1087101}, {5020101, 5020124}};
constexpr std::string_view kNeverSolidFamilies[] = {"KVX_CT_zhuozii", "KV4_CT_chugui",   "KV4_G_pingfeng",
                                                    "KV5_G_dashafa",  "KV5_G_zhishitai", "KV4_G_chayizhuo",
                                                    "KV4_JB_zhuozi"};

}  // namespace

int PointKindByName(std::string_view name) {
  const auto found = std::ranges::find(kPointNames, name);
  return found == std::end(kPointNames) ? 0 : static_cast<int>(found - kPointNames);
}

// The kind must lie between 0 and 17, as the index is not tested.
std::string_view PointName(int kind) { return kPointNames[kind]; }

// Points into a constant table, so the result stays valid for the whole run.
const MapRule* FindMap(std::string_view id) {
  const auto found = std::ranges::find(kMaps, id, &MapRule::id);
  return found == std::end(kMaps) ? nullptr : found;
}

std::vector<Bay> Bays(const MapRule& map) {
  std::vector<Bay> bays;
  // Rows of one map are joined in table order: the four rows of map 5 give 23 bays, and moving a
  // row would renumber them.
  for (const BayRow& row : BayRows()) {
    if (row.map != map.id) continue;
    for (double place : row.places) {
      const Vec layout = row.along == 'x' ? Vec{place, row.y, row.fixed} : Vec{row.fixed, row.y, place};
      // The first bay of map 1 is at x 21.69, z 60.95 in the layout, which becomes x -56.21, z
      // -274.35 in the scene.
      bays.push_back({layout - Vec{map.shift_x, 0, map.shift_z}, row.yaw});
    }
  }
  return bays;
}

// "KV1_K_chuang01" gives "KV1_K_chuang"; a name without "0" is returned whole. The result is a
// view into the argument and must not outlive its text.
std::string_view Family(std::string_view model) { return model.substr(0, model.find('0')); }

int PointOfFamily(std::string_view family) {
  const auto found = std::ranges::find(kFamilyPoints, family, &FamilyPoint::family);
  return found == std::end(kFamilyPoints) ? 0 : found->kind;
}

bool NeverSolid(std::string_view model, int item_id) {
  // Either match is enough: the exact item id or the family of the model.
  return std::ranges::any_of(kNeverSolidItems, [&](auto r) { return r[0] <= item_id && item_id <= r[1]; }) ||
         std::ranges::count(kNeverSolidFamilies, Family(model)) > 0;
}

bool IsVipRoom(std::string_view region) {
  // Matches anywhere in the name and minds upper and lower case, so "viproom2" counts and
  // "VIProom" does not.
  return region.find("viproom") != region.npos || region.find("nroom") != region.npos ||
         region.find("vip_room") != region.npos;
}

}  // namespace plan
