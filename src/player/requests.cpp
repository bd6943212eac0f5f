#include "player/requests.h"

#include <strings.h>

#include <algorithm>
#include <utility>

#include "engine/clock.h"
#include "engine/component.h"
#include "engine/log.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/socket_manager.h"
#include "rules/protocol.h"

namespace {

constexpr const char* kUnasked = SocketMessage::Net_command;  // also the id of lines that answer nothing
constexpr double kPatience = 20;                              // seconds; who has no answer by then may ask again

// Who waits for an answer. One can have many lines, and the connection can be lost between any two: it is whole when a
// heartbeat is answered after it. That goes out right behind each request.
struct Waiting {
  std::vector<std::string> request;
  engine::Ref<engine::Component> owner;
  Then then;
  std::string number;  // by which the server knows it again; empty for what is lost with its connection
  std::string map = Player().m_mapId;
  double since = engine::Time::Real();
  int heartbeat = 0;   // the one behind it
  bool ended = false;  // a heartbeat says so
  bool granted = true;
  std::vector<std::string> lines{};  // of its answer
  std::vector<std::string> known{};  // those that came before the connection was lost, and come again

  const std::string& Id() const { return request.at(0); }
  bool Begun() const { return !lines.empty() || !known.empty(); }
  bool Whole() const { return ended && !lines.empty(); }  // some servers answer heartbeats at once
  bool Late() const { return engine::Time::Real() - since > kPatience; }
  void GoOut() { heartbeat = SocketManager::instance->Ask(request, number); }
};

std::vector<Waiting> waiting;  // in the order of their requests

// An equal one that still waits is the same, asked once more; but who pays twice buys twice.
void Ask(Waiting one) {
  const auto same = std::ranges::find_if(
      waiting, [&](const Waiting& other) { return !other.Begun() && other.request == one.request; });
  if (same != waiting.end() && one.Id() != kUnasked) {
    one.number = same->number;
    *same = std::move(one);
    return same->GoOut();
  }
  if (SocketMessage::Traits(one.Id()) & SocketMessage::Again) one.number = SocketManager::instance->NextNumber();
  waiting.push_back(std::move(one));
  waiting.back().GoOut();
}

// Whose answer a line is. Answers name every id in lower case.
Waiting* Next(const std::string& id) {
  const auto next = std::ranges::find_if(
      waiting, [&](const Waiting& one) { return ::strcasecmp(one.Id().c_str(), id.c_str()) == 0 && !one.Whole(); });
  return next == waiting.end() ? nullptr : &*next;
}

void UseTwin(std::vector<std::string>& request) {
  const auto map = Player().GetCurMapData();
  const auto twin = std::ranges::find(SocketMessage::kActivityTwins, request.at(0), &ActivityTwin::id);
  if (!map->IsActivityScene || twin == std::end(SocketMessage::kActivityTwins)) return;
  request[0] = twin->twin;
  if (!twin->first.empty()) request.insert(request.begin() + 1, std::string(twin->first));
  request.insert(request.begin() + twin->activity, std::to_string(map->ActivityID));
}

}  // namespace

void Send(std::vector<std::string> request, engine::Ref<engine::Component> owner, Then then) {
  UseTwin(request);
  if (!SocketManager::instance) return;
  const int traits = SocketMessage::Traits(request.at(0));
  const bool lasts = traits & SocketMessage::Again && !(traits & SocketMessage::Optional);
  if (owner || lasts)
    Ask({request, owner, std::move(then), {}});
  else
    SocketManager::instance->SendMsg(request);
}

void AnswerCame(const std::string& id) {
  if (Waiting* one = Next(id)) one->lines.emplace_back();
}

bool Awaiting(const std::string& id) {
  const auto twin = std::ranges::find(SocketMessage::kActivityTwins, id, &ActivityTwin::id);
  return std::ranges::any_of(waiting, [&](const Waiting& one) {
    return !one.Late() &&
           (one.Id() == id || (twin != std::end(SocketMessage::kActivityTwins) && one.Id() == twin->twin));
  });
}

void AskAgain() {
  FinishAnswered();
  std::erase_if(waiting, [](const Waiting& one) {
    const bool elsewhere = one.map != Player().m_mapId;  // where the same means something else
    const bool ignored = one.ended && one.Late();
    return one.number.empty() || ignored || (!one.Begun() && elsewhere);
  });
  for (Waiting& one : waiting) {
    one.since = engine::Time::Real();
    if (one.lines.size() > one.known.size()) one.known = one.lines;
    one.lines.clear();
    one.ended = false;
    one.GoOut();
  }
}

void AskNoMore() { waiting.clear(); }

bool CountLine(const std::string& id, const std::string& line) {
  const bool refusal = line.starts_with(SocketMessage::Net_updateTempIncome);
  Waiting* one = id == kUnasked && !refusal ? nullptr : Next(id);
  if (!one) return true;
  if (refusal) {
    one->granted = false;
    one->ended = true;  // nothing follows
  }
  const size_t place = one->lines.size();
  one->lines.push_back(line);
  return place >= one->known.size() || one->known[place] != line;
}

void HeartbeatCame(int number) {
  for (Waiting& one : waiting) one.ended = one.ended || !one.lines.empty() || one.heartbeat <= number;
}

void FinishAnswered() {
  for (;;) {
    const auto whole = std::ranges::find_if(waiting, &Waiting::Whole);
    if (whole == waiting.end()) return;
    const Waiting one = std::move(*whole);
    waiting.erase(whole);
    if (one.owner && one.then)
      engine::Guard([&] { return "the answer to " + one.Id(); }, [&] { one.then(one.granted); });
  }
}
