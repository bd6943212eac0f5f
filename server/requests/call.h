#pragma once

#include <chrono>
#include <functional>
#include <map>
#include <set>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "server/accounts.h"
#include "server/chance.h"
#include "server/clock.h"
#include "server/roulette.h"
#include "server/rules.h"

namespace server {

// What all players share.
struct World {
  const Tables& tables;
  const Rules& rules;
  Accounts& accounts;
  Clock& clock;
  Chance random;
  Roulette roulette{};
  std::map<std::string, std::pair<std::chrono::steady_clock::time_point, Json>> rankings{};  // and when they were made
  std::set<std::string> unanswered{};  // requests of the protocol without a function; each is told once
  bool cheats = false;
  bool till = false;          // believes who says that he has paid
  std::string always_open{};  // a map that has its limited-time activity whatever the calendar says
  std::function<std::vector<Player*>()> online;
  std::function<void(const Player&, const std::string& line)> push;  // an unasked line, for one who is online
};

// A ranking looks at every account, so it is kept for some seconds.
const Json& Ranking(World& world, const std::string& name, const std::function<Json()>& make);

constexpr int kMostMoney = 1'000'000'000;  // gold or diamonds

enum class Money { kCash, kGold, kDiamonds };

// What the achievements count, by the column "target_type".
enum class Deed { kBuild = 1, kUpgrade = 2, kHire = 3, kExchange = 4 };

// Thrown by a request that the player may not make. Nothing must have changed before. The client gets the text as a
// notice: "not enough cash" as NOT_ENOUGH_CASH.
struct Refusal : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// One request being answered. What it reads is checked; what it sends names the request.
class Call {
 public:
  Call(World& world, Player& player, const Request& request);

  World& world;
  Player& player;
  const Request& request;
  const Seconds now;

  // The map that the request acts on: the current one unless it is about another.
  Map& OnMap() { return *map_; }
  void ActOn(Map& map) { map_ = &map; }

  // Fields. Each refuses what is no number, out of range or not the player's.
  int Number(std::size_t field, int least, int most) const;
  Region& OwnRegion(std::size_t field);  // also one still being built
  Region& BuiltRegion(std::size_t field);

  // Money. Each refuses what the player can't pay, takes it and leaves the telling to the answer.
  void PayCash(float price);
  void PayDiamonds(int price);
  void PayGold(int price);
  void EarnCash(double amount);
  void Reward(Money money, int amount);  // and tells the new total

  // Counts towards the map's achievements. The answer ends with what has changed.
  void Count(Deed deed);
  int Done(const std::string& target_type) { return Deeds().value(target_type, 0); }

  // A counter of today, told to the client when it changes.
  int Today(const std::string& key);
  void SetToday(const std::string& key, int value);

  // Answers. On the map of the limited-time activity the twin of the id is sent.
  template <class... T>
  void Send(std::string_view id, const T&... fields) {
    Append(id, {Field(echo_), Field(fields)...});
  }
  void SendList(std::string_view id, const std::vector<std::string>& fields);      // as many as there are
  void SendPlain(std::string_view id, std::initializer_list<std::string> fields);  // for ids that name no request
  void SendLine(std::string_view line) { (answer_ += line) += '\n'; }              // as it went out before
  void SendRefusal(std::string_view why);
  void SendMapValues();
  void SendDiamonds();
  void SendGold();
  void SendDeeds();  // when there are new ones

  std::string TakeAnswer() { return std::exchange(answer_, {}); }

 private:
  void Append(std::string_view id, const std::vector<std::string>& fields);
  Json& Deeds();

  Map* map_;
  int echo_;  // names the request in its answers
  bool counted_ = false;
  std::string answer_;
};

}  // namespace server
