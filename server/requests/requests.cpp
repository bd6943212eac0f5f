#include "server/requests/requests.h"

#include <spdlog/spdlog.h>

#include <algorithm>
#include <array>

#include "rules/activity_twins.h"

namespace server {
namespace {

const std::array kFeatures = {&kPlayers,      &kMaps,     &kBuilding, &kStaff,     &kIncomes,     &kTasks,
                              &kAchievements, &kMail,     &kEvents,   &kOffers,    &kGoldReserve, &kCards,
                              &kMinigames,    &kRoulette, &kActivity, &kPurchases, &kDeveloper};

constexpr std::size_t kMostClaims = 8;  // more than a client waits for at a time

// Nobody is told why one of these is refused, only that it is done with.
constexpr std::array<std::string_view, 14> kQuiet = {"7024", "7025", "7028", "9998", "7052", "7053", "7035",
                                                     "7030", "7064", "7065", "7067", "7084", "7031", "700a"};

bool IsQuiet(const Request& request) { return std::find(kQuiet.begin(), kQuiet.end(), request.Id()) != kQuiet.end(); }

const Answer* Find(std::string_view id) {
  for (const Feature* feature : kFeatures)
    for (const Answer& answer : feature->answers)
      if (answer.id == id) return &answer;
  return nullptr;
}

Map& ActivityMap(Call& call, std::optional<int> activity) {
  for (auto& [id, map] : call.player.maps)
    if (map.activity != 0 && map.activity == activity && IsOpen(call.world, map)) return map;
  throw Refusal("no such activity");
}

void TranslateTwin(Call& call, Request& request) {
  for (const ActivityTwin& twin : kActivityTwins) {
    if (twin.twin != request.Id()) continue;
    const bool alone = std::ranges::count(kActivityTwins, twin.twin, &ActivityTwin::twin) == 1;
    if (!alone && request.Text(1) != twin.first) continue;
    const auto activity = static_cast<std::size_t>(twin.activity);
    call.ActOn(ActivityMap(call, request.Int(activity)));
    std::vector<std::size_t> without = {activity};
    if (!twin.first.empty()) without.push_back(1);
    return request.Become(twin.id, without);
  }
}

// The client repeats the reward requests that it got no answer to, first of all after it has connected again. The
// answer that was lost; empty for any other request.
std::string LostAnswer(Player& player, const std::string& line) {
  if (std::chrono::steady_clock::now() > player.asks_again_until) return "";
  // In the order of then: an equal request after it is a new one.
  while (player.claims_repeated < player.claims.size()) {
    const Json& claim = player.claims[player.claims_repeated++];
    if (claim.at(0) == line) return claim.at(1);
  }
  player.asks_again_until = {};
  return "";
}

// The answer of then with the values of now.
void AnswerAgain(Call& call, const std::string& answer) {
  for (std::string_view line : Split(answer, '\n')) {
    if (line.empty()) continue;
    const std::vector<std::string_view> fields = Split(line, '\r');
    if (fields[0] == "a020" || fields[0] == "a061")
      call.SendMapValues();
    else if (fields[0] == "a010" && fields[3] == "zuan")
      call.SendDiamonds();
    else if (fields[0] == "a010" && fields[3] == "gold")
      call.SendGold();
    else
      call.SendLine(line);
  }
}

}  // namespace

std::string AnswerRequest(World& world, Player& player, Request request) {
  const std::string line = request.Line();
  const bool quiet = IsQuiet(request);
  Call call(world, player, request);
  bool paid = false;
  try {
    TranslateTwin(call, request);
    const Answer* answer = Find(request.Id());
    if (answer && answer->reward) {
      if (const std::string lost = LostAnswer(player, line); !lost.empty()) {
        AnswerAgain(call, lost);
        return call.TakeAnswer();
      }
    }
    if (answer) {
      answer->function(call);
      call.SendDeeds();
      world.accounts.Changed(player);
      paid = answer->reward;
    }
  } catch (const Refusal& refusal) {
    spdlog::debug("server: player {} refused {}: {}", player.id, request.Id(), refusal.what());
    quiet ? call.Send("aaaa") : call.SendRefusal(refusal.what());
  } catch (const std::exception& error) {
    spdlog::error("server: request {} of player {} failed: {}", request.Id(), player.id, error.what());
    quiet ? call.Send("aaaa") : call.SendRefusal("failed");
  }
  std::string text = call.TakeAnswer();
  if (text.empty() && !quiet) {
    call.SendMapValues();
    text = call.TakeAnswer();
  }
  if (paid) {
    player.claims.push_back({line, text});
    if (player.claims.size() > kMostClaims) player.claims.erase(0);
  }
  return text;
}

std::string RefuseRequest(World& world, Player& player, const Request& request, std::string_view why) {
  Call call(world, player, request);
  IsQuiet(request) ? call.Send("aaaa") : call.SendRefusal(why);
  return call.TakeAnswer();
}

void EverySecond(World& world) {
  for (Player* player : world.online()) player->CurrentMap().active_at = world.clock.Now();
  for (const Feature* feature : kFeatures)
    if (feature->every_second) feature->every_second(world);
}

}  // namespace server
