#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "rules/manager_type.h"
#include "server/protocol.h"

namespace server {

// Seconds since 2010-01-01 00:00:00.
using Seconds = std::int64_t;

struct Region {
  int id = 0;
  int staff_kind = 0;
  int day_staff = 0;
  int night_staff = 0;
  Seconds built_at = 0;           // ahead of the clock: still being built
  std::map<int, int> facilities;  // facility id -> level
  std::map<int, int> higher;      // the levels that some were raised to, while the tables have none so high
  Seconds earned_until = 0;       // income of the fixed times was given up to then
  Seconds paid_until = 0;         // the staff was paid up to then
  double bars = 0;                // income bars that guests could still fill at the time `bars_at`
  Seconds bars_at = 0;

  bool Built(Seconds now) const { return built_at <= now; }
  // The area is finished then, or now if that has passed. It neither earns nor pays before.
  void FinishAt(Seconds time, Seconds now) {
    built_at = time > now ? time : 0;  // 0: the client's clock may be behind ours
    earned_until = paid_until = std::max(time, now);
  }
};

struct Map {
  std::string id;
  int activity = 0;  // id of the limited-time activity, 0 on regular maps
  Seconds activity_unlocked = 0;
  Seconds activity_opened = 0;
  std::int64_t activity_income = 0;
  Json activity_chests = Json::array();
  bool activity_ranked = false;  // it is over, and its ranking was paid

  double cash = 0;  // whole hundredths, so that both sides hold the same
  int chest_gold = 0;
  int spare_oxygen = 0;                                       // capacity that the map has without any facility
  int oxygen = 0, max_oxygen = 0, prosperity = 0, stars = 0;  // Rules::Recount keeps these
  Json star_rewards = Json::array();
  Json finished_tasks = Json::array();
  Seconds active_at = 0;   // the player was last here
  Seconds buff_until = 0;  // double income
  double away_income = 0;  // paid at the return; a claim may still multiply it
  std::map<int, Region> regions;
};

// All that the server knows of a player. What no rule here reads is kept as the client gets it.
struct Player {
  std::string account;  // who knows it is the player: never logged, never shown to others
  std::string device;   // of the login by token, else empty
  std::string guid, name;
  int id = 0;
  Seconds created_at = 0;
  std::string map_id;
  int diamonds = 0;
  int gold = 0;
  std::map<std::string, Map> maps;

  Json values = Json::object();  // by player_value
  Json day = Json::object();     // counters of the day of `day_at`, as sent by Net_updateDayData
  Seconds day_at = 0;
  Json achievements = {{"G", Json::array()}, {"R", Json::array()}, {"A", Json::object()}};
  Json gifts = Json::object();         // {key: {"T": type, …}}
  Json fragments = Json::object();     // card pieces by item id
  Json cards = Json::array();          // {"i", "l", "s"}
  Json card_effects = Json::object();  // effect id -> value
  Json mails = Json::array();
  Json memory = Json::object();  // whatever else a feature must remember; never sent

  // What was done last, as [number and request, answer]: the client asks again when the answer was lost.
  Json claims = Json::array();
  std::string number;  // of the heartbeat right before the next request

  bool asked = true;  // for anything: who only logged in is forgotten when he leaves

  Map& CurrentMap() { return maps.at(map_id); }
  bool OwnsManager(ManagerType manager) const;
};

// The forms that go to the client. The accounts file keeps the same, with a few keys that the client doesn't read.
Json ToJson(const Region& region, bool activity);
Json ToJson(const Map& map);
Json ToJson(const Player& player);
Player PlayerFromJson(const Json& json);  // throws when something is missing or can't be

}  // namespace server
