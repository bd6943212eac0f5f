#include "server/player.h"

#include <array>

namespace server {
namespace {

Region RegionFromJson(const Json& json, bool activity) {
  Region region;
  region.id = ToInt(json.at("i").get<std::string>());
  region.staff_kind = json.at("s");
  region.day_staff = json.at("dc");
  region.night_staff = json.at("nc");
  region.built_at = json.at("bt");
  region.earned_at = json.at("earned");
  region.paid_at = json.at("paid");
  for (const auto& [id, facility] : json.at("F").items())
    region.facilities[ToInt(id)] = activity ? facility.get<int>() : facility.at("l").get<int>();
  return region;
}

Map MapFromJson(const Json& json) {
  Map map;
  map.id = json.at("i");
  if (json.contains("a")) {
    map.activity = json.at("a");
    map.activity_unlocked = json.at("ut");
    map.activity_opened = json.at("ot");
    map.activity_income = json.at("te");
    map.activity_chests = json.at("br");
  }
  map.cash = json.at("g");
  map.oxygen = json.at("o");
  map.max_oxygen = json.at("mo");
  map.prosperity = json.at("p");
  map.stars = json.at("s");
  map.star_rewards = json.at("sr");
  map.chest_gold = json.at("gb");
  map.active_at = json.at("t");
  map.buff_until = json.at("B").value("1", Seconds{0});
  map.finished_tasks = json.at("tf");
  map.spare_oxygen = json.at("spare");
  map.away_income = json.at("away");
  for (const auto& [id, region] : json.at("A").items())
    map.regions[ToInt(id)] = RegionFromJson(region, map.activity != 0);
  return map;
}

// The members that are stored as they stand.
struct Member {
  const char* key;
  Json Player::*json;
};
constexpr std::array kMembers = {
    Member{"values", &Player::values},
    Member{"day", &Player::day},
    Member{"achievements", &Player::achievements},
    Member{"gifts", &Player::gifts},
    Member{"fragments", &Player::fragments},
    Member{"cards", &Player::cards},
    Member{"card_effects", &Player::card_effects},
    Member{"mails", &Player::mails},
    Member{"memory", &Player::memory},
};

}  // namespace

bool Player::OwnsManager(int manager) const {
  static constexpr std::array kKeys = {"44", "43", "42"};
  if (manager < 1 || manager > 3) return false;
  if (values.contains(kKeys[static_cast<std::size_t>(manager - 1)])) return true;
  for (const Json& gift : gifts)
    if (gift.value("T", "") == "43")
      for (const Json& owned : gift.value("h", Json::array()))
        if (owned == manager) return true;
  return false;
}

Json ToJson(const Region& region, bool activity) {
  Json facilities = Json::object();
  for (const auto& [id, level] : region.facilities) {
    const std::string key = std::to_string(id);
    facilities[key] = activity ? Json(level) : Json{{"i", key}, {"l", level}};
  }
  return {{"i", std::to_string(region.id)}, {"s", region.staff_kind}, {"dc", region.day_staff},
          {"nc", region.night_staff},       {"bt", region.built_at},  {"F", std::move(facilities)},
          {"earned", region.earned_at},     {"paid", region.paid_at}};
}

Json ToJson(const Map& map) {
  Json regions = Json::object();
  for (const auto& [id, region] : map.regions) regions[std::to_string(id)] = ToJson(region, map.activity != 0);
  Json buffs = Json::object();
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
  }
  return json;
}

Json ToJson(const Player& player) {
  Json maps = Json::array();
  for (const auto& [id, map] : player.maps) maps.push_back(ToJson(map));
  Json json = {{"account", player.account},
               {"device", player.device},
               {"guid", player.guid},
               {"name", player.name},
               {"id", player.id},
               {"created", player.created_at},
               {"map", player.map_id},
               {"diamonds", player.diamonds},
               {"gold", player.gold},
               {"day_at", player.day_at},
               {"last_claim", player.last_claim},
               {"last_answer", player.last_answer},
               {"maps", std::move(maps)}};
  for (const Member& member : kMembers) json[member.key] = player.*member.json;
  return json;
}

Player PlayerFromJson(const Json& json) {
  Player player;
  player.account = json.at("account");
  player.device = json.at("device");
  player.guid = json.at("guid");
  player.name = json.at("name");
  player.id = json.at("id");
  player.created_at = json.at("created");
  player.map_id = json.at("map");
  player.diamonds = json.at("diamonds");
  player.gold = json.at("gold");
  player.day_at = json.at("day_at");
  player.last_claim = json.at("last_claim");
  player.last_answer = json.at("last_answer");
  for (const Json& map : json.at("maps")) player.maps.emplace(map.at("i"), MapFromJson(map));
  for (const Member& member : kMembers)
    if (json.contains(member.key)) player.*member.json = json.at(member.key);
  player.CurrentMap();  // throws when the file names a map that the player doesn't have
  return player;
}

}  // namespace server
