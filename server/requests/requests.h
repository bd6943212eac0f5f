#pragma once

#include <span>
#include <string_view>

#include "server/requests/call.h"

namespace server {

struct Answer {
  std::string_view id;
  void (*function)(Call& call);
};

// The answers of one part of the game. A new part has a file of its own and one entry in `kFeatures` of requests.cpp.
struct Feature {
  std::span<const Answer> answers;
  void (*every_second)(World& world) = nullptr;
};

extern const Feature kPlayers, kMaps, kBuilding, kStaff, kIncomes, kTasks, kAchievements, kMail, kEvents, kOffers,
    kGoldReserve, kCards, kMinigames, kRoulette, kActivity, kPurchases, kDeveloper;

// A request that must be done only once (SocketMessage::Again) comes right behind a heartbeat with a number of its own,
// and behind the same one again when its answer was lost. A game that has just started begins with 0.
std::string AnswerHeart(Player& player, const Request& heart);
// Answers a request of a player who is logged in. The result is what goes to the client: at least one line naming the
// request, when the client waits for it.
std::string AnswerRequest(World& world, Player& player, Request request);
// The same for one that can't be answered now: nothing changes, and the player is told why.
std::string RefuseRequest(World& world, Player& player, const Request& request, std::string_view why);
void EverySecond(World& world);

// The lines that welcome a player: the state, and what the resort earned meanwhile.
std::string Welcome(World& world, Player& player, const Request& login);
Player NewPlayer(World& world, int lesson);

// Into the player's list, which he gets when he logs in; the result can be sent to one who is online.
Json& SendMail(Player& player, Seconds now, const Row& mail);
void SendUnreadMails(Call& call);

// Gold that lies on the roulette table, of a round that will not be played to its end.
void GiveBackStakes(Player& player);

// Where a new player starts.
std::string FirstMap(const Tables& tables);

// Whether the tables have this map, and its limited-time activity goes on. Else the map is closed: nothing is paid
// there, and who was on it is taken back to where he came from.
bool IsOpen(World& world, const Map& map);
void LeaveClosedMap(World& world, Player& player);
// What lies in the reserve there is the player's, and told him.
void PayClosedReserves(Call& call);

// Opens the map without asking for stars and takes the player there.
void PlaceOn(World& world, Player& player, const std::string& id);

// Pays what the map earned since the player was last there, and reports it. The client takes those who left meanwhile
// off its own numbers, so they are let go only after it has been told these.
Away ReturnTo(Call& call, Map& map);
void LetGo(Map& map, const Away& away);
// The lines for a player whose client stood still while time passed: it never logged out.
std::string WakeUp(World& world, Player& player);

}  // namespace server
