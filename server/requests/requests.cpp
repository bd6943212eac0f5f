/*
 * Looks up each client request by its id in the tables of the features and runs the function found
 * there. AnswerHeart leaves a number on the player, and the next AnswerRequest uses it up to
 * recognise a repeated request, whose kept answer it sends without running the function again. A
 * function works on a Call, which gathers the lines to send, and refuses by throwing Refusal.
 * EverySecond is the other way in, driven by the clock instead of by a client.
 */
#include "server/requests/requests.h"

#include <spdlog/spdlog.h>

#include <algorithm>
#include <array>

#include "rules/player_value.h"
#include "server/chance.h"

namespace server {
namespace {

const std::array kFeatures = {&kPlayers,      &kMaps,     &kBuilding, &kStaff,     &kIncomes,     &kTasks,
                              &kAchievements, &kMail,     &kEvents,   &kOffers,    &kGoldReserve, &kCards,
                              &kMinigames,    &kRoulette, &kActivity, &kPurchases, &kDeveloper};

constexpr std::size_t kMostClaims = 16;  // more than a client waits for at a time

// Nobody is told why one of these is refused, only that it is done with: no page waits for what it brings.
bool IsQuiet(const Request& request) { return (Id::Traits(request.Id()) & (Id::Silent | Id::Held)) == Id::Silent; }

// Goes through the features in the order of kFeatures, so the first entry with this id wins; null
// means that nothing answers it.
const Answer* Find(std::string_view id) {
  for (const Feature* feature : kFeatures)
    for (const Answer& answer : feature->answers)
      if (answer.id == id) return &answer;
  return nullptr;
}

// Only who is there: for others the map earns by the time that they are away.
void NeedActivity(Call& call, std::optional<int> activity) {
  // A request without a number has an empty optional, which differs from every activity and so is
  // refused as well.
  const Map& map = call.OnMap();
  if (map.activity == 0 || map.activity != activity || !IsOpen(call.world, map)) throw Refusal("no such activity");
}

// Turns a request made for an activity into the plain one that an Answer knows, once the activity
// has been checked. Where several rows share a twin id, field 1 must match the row's first; an id
// without a matching row stays as it is.
void TranslateTwin(Call& call, Request& request) {
  for (const ActivityTwin& twin : Id::kActivityTwins) {
    if (twin.twin != request.Id()) continue;
    const bool alone = std::ranges::count(Id::kActivityTwins, twin.twin, &ActivityTwin::twin) == 1;
    if (!alone && request.Text(1) != twin.first) continue;
    const auto activity = static_cast<std::size_t>(twin.activity);
    NeedActivity(call, request.Int(activity));
    std::vector<std::size_t> without = {activity};
    // Field 1 served only to pick the row, so it goes too.
    if (!twin.first.empty()) without.push_back(1);
    return request.Become(twin.id, without);
  }
}

// By which it is known again. Long ones, and receipts, are kept as no more than a hash.
std::string ClaimOf(const std::string& number, const Request& request) {
  constexpr std::size_t kLongest = 100;
  // The whole line is part of the claim: the same number in front of a different request is no
  // repeat.
  const std::string claim = number + '\r' + request.Line();
  const bool whole = claim.size() <= kLongest && !(Id::Traits(request.Id()) & Id::Secret);
  return whole ? claim : std::to_string(std::hash<std::string>{}(claim));
}

// The answer of then with the values of now, line by line: the client passes over what it got before in the same place.
void AnswerAgain(Call& call, const std::string& answer) {
  for (std::string_view line : Split(answer, '\n')) {
    if (line.empty()) continue;
    const std::vector<std::string_view> fields = Split(line, '\r');
    if (fields[0] == Id::Net_updateMapValue || fields[0] == Id::Net_activityUpdateMapValue)
      call.SendMapValues();
    else if (fields[0] == Id::Net_updateGameValue && fields[3] == "zuan")
      call.SendDiamonds();
    else if (fields[0] == Id::Net_updateGameValue && fields[3] == "gold")
      call.SendGold();
    else
      call.SendLine(line);
  }
}

}  // namespace

// Keeps the number for just the next request. Number 0 means a restarted game that counts anew, so
// claims under its old numbers must go or they would match new requests. A beat without a turn
// leaves the old turn standing.
std::string AnswerHeart(Player& player, const Request& heart) {
  player.number = heart.Text(1);
  std::string turn = heart.Text(2);
  if (player.number == "0") {
    player.claims.clear();
    if (turn.empty()) turn = RandomHex(4);  // older games name none
  }
  if (!turn.empty()) player.values[player_value::kTurn] = turn;
  return Line(Id::Net_heartDone, {});
}

std::string AnswerRequest(World& world, Player& player, Request request) {
  // Emptied at once, so a request without a heartbeat of its own can't pass for a repeat of this
  // one.
  const std::string number = std::exchange(player.number, "");
  // Taken before TranslateTwin rewrites the request; a repeat arrives in its first form and has to
  // give the same claim.
  const std::string claim = ClaimOf(number, request);
  const bool once = !number.empty() && Id::Traits(request.Id()) & Id::Again;
  const bool quiet = IsQuiet(request);
  Call call(world, player, request);
  const auto lost = std::ranges::find_if(player.claims, [&](const Json& one) { return one.at(0) == claim; });
  if (once && lost != player.claims.end()) {
    AnswerAgain(call, lost->at(1));
    return call.TakeAnswer();
  }
  bool done = false;
  try {
    TranslateTwin(call, request);
    if (const Answer* answer = Find(request.Id())) {
      // A Refusal thrown here skips the deeds and the saving, but nothing is rolled back:
      // functions have to check before they change anything.
      answer->function(call);
      call.SendDeeds();
      world.accounts.Changed(player);
      done = true;
    } else if (Id::Traits(request.Id()) && world.unanswered.insert(request.Id()).second) {
      // The insert succeeds just the first time for an id, which keeps the log to one warning for
      // each.
      spdlog::warn("server: no function answers request {}", request.Id());
    }
  } catch (const Refusal& refusal) {
    spdlog::debug("server: player {} refused {}: {}", player.id, request.Id(), refusal.what());
    quiet ? call.Send(Id::Net_updateTempIncome) : call.SendRefusal(refusal.what());
  } catch (const std::exception& error) {
    spdlog::error("server: request {} of player {} failed: {}", request.Id(), player.id, error.what());
    quiet ? call.Send(Id::Net_updateTempIncome) : call.SendRefusal("failed");
  }
  std::string text = call.TakeAnswer();
  // A function may succeed without sending a line; the map's values then serve as the answer the
  // client waits for.
  if (text.empty() && !quiet) {
    call.SendMapValues();
    text = call.TakeAnswer();
  }
  // Refused and failed requests are not kept, so the same number may try again. The 17th claim
  // pushes out the oldest.
  if (done && once) {
    player.claims.push_back({claim, text});
    if (player.claims.size() > kMostClaims) player.claims.erase(0);
  }
  return text;
}

std::string RefuseRequest(World& world, Player& player, const Request& request, std::string_view why) {
  Call call(world, player, request);
  IsQuiet(request) ? call.Send(Id::Net_updateTempIncome) : call.SendRefusal(why);
  return call.TakeAnswer();
}

void EverySecond(World& world) {
  for (Player* player : world.online()) player->CurrentMap().active_at = world.clock.Now();
  for (const Feature* feature : kFeatures)
    if (feature->every_second) feature->every_second(world);
}

}  // namespace server
