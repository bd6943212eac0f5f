#pragma once

#include <functional>
#include <random>
#include <stdexcept>
#include <string>
#include <vector>

#include "server/accounts.h"
#include "server/clock.h"
#include "server/rules.h"

namespace server {

// What all players share.
struct World {
  const Tables& tables;
  const Rules& rules;
  Accounts& accounts;
  Clock& clock;
  std::mt19937_64 random;
  bool cheats = false;
  std::function<std::vector<Player*>()> online;
  std::function<void(const Player&, const std::string& line)> push;  // an unasked line, for one who is online
};

// Thrown by a request that the player may not make. Nothing must have changed before.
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

  // The map that the request acts on: the current one, or the one of the limited-time activity.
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

  // A counter of today, told to the client when it changes.
  int Today(const std::string& key);
  void SetToday(const std::string& key, int value);

  // Answers. On the map of the limited-time activity the twin of the id is sent.
  template <class... T>
  void Send(std::string_view id, const T&... fields) {
    Append(id, {Field(request.Echo()), Field(fields)...});
  }
  void SendPlain(std::string_view id, std::initializer_list<std::string> fields);  // for ids that name no request
  void SendLine(std::string_view line) { (answer_ += line) += '\n'; }              // as it went out before
  void SendNotice(std::string_view text);  // "not enough cash" goes out as NOT_ENOUGH_CASH
  void SendMapValues();
  void SendDiamonds();
  void SendGold();

  std::string TakeAnswer() { return std::move(answer_); }

 private:
  void Append(std::string_view id, std::initializer_list<std::string> fields);

  Map* map_;
  std::string answer_;
};

}  // namespace server
