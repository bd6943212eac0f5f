/*
 * Turns a player with his maps and areas into JSON and back. Writing nests the ToJson functions
 * from player to map to area, and reading takes the same path with PlayerFromJson, MapFromJson and
 * RegionFromJson. Reading is the strict side: Stored checks the range of numbers and Take the
 * shape of members kept as JSON, and damage leaves as an exception instead of a half-read player.
 * Both directions share the table kMembers, while the other keys are spelled out on each side and
 * must be changed together.
 */
#include "server/player.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <stdexcept>

#include "rules/player_value.h"

namespace server {
namespace {

// Some 31,700 years, and so far below the end of 64 bits that adding or subtracting a few such
// times can't overflow.
constexpr Seconds kMostSeconds = 1'000'000'000'000;
constexpr int kMostOfAny = 10'000;  // staff of an area, levels of a facility

// A stored number, refused when it is damaged beyond what later sums can bear.
class Stored {
 public:
  // The type of the variable assigned to picks the conversion and so the check. `most` bounds only
  // int; a Seconds has its own bound.
  explicit Stored(const Json& json, int most = std::numeric_limits<int>::max()) : json_(json), most_(most) {}

  // The cast loses nothing, since `most_` is an int and Whole has refused anything beyond it on
  // either side.
  operator int() const { return static_cast<int>(Whole(most_)); }
  operator Seconds() const { return Whole(kMostSeconds); }
  operator double() const {
    const auto number = json_.get<double>();
    // An infinite amount or a nan would spread through every sum it enters.
    if (!std::isfinite(number)) throw std::out_of_range("amount out of range");
    return number;
  }

 private:
  Seconds Whole(Seconds most) const {
    // Asked first because get would silently cut 3.7 to 3. Even 3.0 is refused.
    if (!json_.is_number_integer()) throw std::invalid_argument("no whole number");
    const auto number = json_.get<Seconds>();
    // The bound holds both ways: with 10'000, -10'000 passes and -10'001 throws. Negative numbers
    // as such are let through.
    if (number > most || number < -most) throw std::out_of_range("number out of range");
    return number;
  }

  // Only a reference, so a Stored must be used up in the statement that makes it; a Json(0) given
  // as default is gone after that.
  const Json& json_;
  int most_;
};

bool Any(const Json& /*json*/) { return true; }
bool Text(const Json& json) { return json.is_string(); }
bool Number(const Json& json) { return json.is_number(); }
bool Record(const Json& json) { return json.is_object(); }
// A gift without "T" passes, as the default is text. A "T" of another type would make OwnsManager
// throw later.
bool Gift(const Json& json) { return json.is_object() && json.value("T", Json("")).is_string(); }
bool Claim(const Json& json) { return json.is_array() && json.size() == 2; }
// An array or an object, as the lists and the record inside `achievements` are.
bool Several(const Json& json) { return json.is_structured(); }

// Takes what is stored in the place of an empty one; refused when it is something else.
void Take(const Json& stored, Json& json, bool (*holds)(const Json& json)) {
  // The empty value already in `json` tells which type is expected. In an object the check sees
  // the values, not the keys: fragments {"7": 3} pass, {"7": "3"} are refused. An empty one of the
  // right type passes.
  if (stored.type() != json.type() || !std::all_of(stored.begin(), stored.end(), holds))
    throw std::invalid_argument("a member of another type");
  json = stored;
}

// `activity` must be what ToJson was given, since the two kinds of map store facilities in
// different forms.
Region RegionFromJson(const Json& json, bool activity) {
  Region region;
  region.id = ToInt(json.at("i").get<std::string>());
  region.staff_kind = Stored(json.at("s"));
  region.day_staff = Stored(json.at("dc"), kMostOfAny);
  region.night_staff = Stored(json.at("nc"), kMostOfAny);
  region.built_at = Stored(json.at("bt"));
  region.earned_until = Stored(json.at("earned"));
  region.paid_until = Stored(json.at("paid"));
  // `bars`, `bars_at` and `higher` may be missing and then count as 0 or empty. The keys read with
  // `at` throw instead.
  region.bars = json.value("bars", 0.0);
  region.bars_at = Stored(json.value("bars_at", Json(0)));
  for (const auto& [id, facility] : json.at("F").items())
    region.facilities[ToInt(id)] = Stored(activity ? facility : facility.at("l"), kMostOfAny);
  // A list of pairs [facility, level], not an object.
  for (const Json& facility : json.value("higher", Json::array()))
    region.higher[Stored(facility.at(0))] = Stored(facility.at(1), kMostOfAny);
  return region;
}

Map MapFromJson(const Json& json) {
  Map map;
  map.id = json.at("i");
  // Only activities have this key. It must be read before the areas, whose form depends on
  // `map.activity`.
  if (json.contains("a")) {
    map.activity = Stored(json.at("a"));
    map.activity_unlocked = Stored(json.at("ut"));
    map.activity_opened = Stored(json.at("ot"));
    map.activity_income = Stored(json.at("te"));
    Take(json.at("br"), map.activity_chests, Number);
    map.activity_ranked = json.value("ranked", false);
  }
  map.cash = Stored(json.at("g"));
  map.oxygen = Stored(json.at("o"));
  map.max_oxygen = Stored(json.at("mo"));
  map.prosperity = Stored(json.at("p"));
  map.stars = Stored(json.at("s"));
  Take(json.at("sr"), map.star_rewards, Number);
  map.chest_gold = Stored(json.at("gb"));
  map.active_at = Stored(json.at("t"));
  // The key "1" is missing when there was no double income; "B" itself must be there.
  map.buff_until = Stored(json.at("B").value("1", Json(0)));
  Take(json.at("tf"), map.finished_tasks, Text);
  map.spare_oxygen = Stored(json.at("spare"));
  map.away_income = Stored(json.at("away"));
  for (const auto& [id, stored] : json.at("A").items()) {
    const Region region = RegionFromJson(stored, map.activity != 0);
    // Otherwise two keys could hold areas of the same id, and emplace would drop the second
    // without a word. It also refuses a key like "07".
    if (std::to_string(region.id) != id) throw std::invalid_argument("area under another's number");
    map.regions.emplace(region.id, region);
  }
  return map;
}

// The members that are stored as they stand, and what each holds.
struct Member {
  const char* key;
  Json Player::*json;
  // Asked of each element inside the member, not of the member itself.
  bool (*holds)(const Json& json);
};
// One line here makes a member both written and read. One that is missing from the stored form
// keeps the default of Player.
constexpr std::array kMembers = {
    Member{"values", &Player::values, Text},
    Member{"day", &Player::day, Number},
    Member{"achievements", &Player::achievements, Several},
    Member{"gifts", &Player::gifts, Gift},
    Member{"fragments", &Player::fragments, Number},
    Member{"cards", &Player::cards, Record},
    Member{"card_effects", &Player::card_effects, Number},
    Member{"mails", &Player::mails, Record},
    Member{"claims", &Player::claims, Claim},
    Member{"memory", &Player::memory, Any},
};

}  // namespace

// Looks through the lists "h" of the gifts that hold managers, up to the first match. A gift
// without "h" counts as an empty list.
bool Player::OwnsManager(ManagerType manager) const {
  for (const Json& gift : gifts)
    if (gift.value("T", "") == gift_type::kManagers)
      for (const Json& owned : gift.value("h", Json::array()))
        if (owned == RowOf(manager)) return true;
  return false;
}

Json ToJson(const Region& region, bool activity) {
  Json facilities = Json::object();
  for (const auto& [id, level] : region.facilities) {
    const std::string key = std::to_string(id);
    // Facility 5 at level 3 is "5": 3 in an activity and "5": {"i": "5", "l": 3} on a regular map.
    facilities[key] = activity ? Json(level) : Json{{"i", key}, {"l", level}};
  }
  Json json = {{"i", std::to_string(region.id)}, {"s", region.staff_kind},    {"dc", region.day_staff},
               {"nc", region.night_staff},       {"bt", region.built_at},     {"F", std::move(facilities)},
               {"earned", region.earned_until},  {"paid", region.paid_until}, {"bars", region.bars},
               {"bars_at", region.bars_at}};
  // The keys of this map are numbers, so the library writes it as pairs: {5: 12} becomes [[5,
  // 12]].
  if (!region.higher.empty()) json["higher"] = region.higher;
  return json;
}

Json ToJson(const Map& map) {
  Json regions = Json::object();
  for (const auto& [id, region] : map.regions) regions[std::to_string(id)] = ToJson(region, map.activity != 0);
  Json buffs = Json::object();
  // Written as long as a time is set, even if that has passed; whoever reads it compares with the
  // clock.
  if (map.buff_until > 0) buffs["1"] = map.buff_until;
  Json json = {{"i", map.id},
               {"g", map.cash},
               {"o", map.oxygen},
               {"mo", map.max_oxygen},
               {"p", map.prosperity},
               {"s", map.stars},
               {"sr", map.star_rewards},
               {"gb", map.chest_gold},
               {"t", map.active_at},
               {"B", std::move(buffs)},
               {"tf", map.finished_tasks},
               {"A", std::move(regions)},
               {"spare", map.spare_oxygen},
               {"away", map.away_income}};
  if (map.activity != 0) {
    json["a"] = map.activity;
    json["ut"] = map.activity_unlocked;
    json["ot"] = map.activity_opened;
    json["te"] = map.activity_income;
    json["br"] = map.activity_chests;
    json["ranked"] = map.activity_ranked;
  }
  return json;
}

// `number` and `asked` are not written, so a player who is read back has their defaults.
Json ToJson(const Player& player) {
  Json maps = Json::array();
  for (const auto& [id, map] : player.maps) maps.push_back(ToJson(map));
  Json json = {{"account", player.account}, {"device", player.device},
               {"guid", player.guid},       {"name", player.name},
               {"id", player.id},           {"created", player.created_at},
               {"map", player.map_id},      {"diamonds", player.diamonds},
               {"gold", player.gold},       {"day_at", player.day_at},
               {"maps", std::move(maps)}};
  for (const Member& member : kMembers) json[member.key] = player.*member.json;
  return json;
}

Player PlayerFromJson(const Json& json) {
  Player player;
  // Assigning to a string throws when the stored value isn't text.
  player.account = json.at("account");
  player.device = json.at("device");
  player.guid = json.at("guid");
  player.name = json.at("name");
  player.id = Stored(json.at("id"));
  player.created_at = Stored(json.at("created"));
  player.map_id = json.at("map");
  player.diamonds = Stored(json.at("diamonds"));
  player.gold = Stored(json.at("gold"));
  player.day_at = Stored(json.at("day_at"));
  // Of two maps with the same id the first one stays.
  for (const Json& map : json.at("maps")) player.maps.emplace(map.at("i"), MapFromJson(map));
  for (const Member& member : kMembers)
    if (json.contains(member.key)) Take(json.at(member.key), player.*member.json, member.holds);
  player.CurrentMap();  // throws when the file names a map that the player doesn't have
  return player;
}

}  // namespace server
