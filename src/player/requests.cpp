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

// Those who wait for an answer, in the order of their requests. An answer can have many lines, and the connection can
// be lost between any two: it is whole when a heartbeat is answered after it. One is sent right behind each request.
class Waiting {
 public:
  struct Entry {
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
  };

  static Waiting& All() {
    static Waiting all;
    return all;
  }

  // An equal one that still waits is the same, asked once more; but who pays twice buys twice.
  void Ask(Entry entry) {
    const auto same =
        std::ranges::find_if(entries, [&](const Entry& one) { return !one.Begun() && one.request == entry.request; });
    if (same != entries.end() && entry.Id() != kUnasked) {
      entry.number = same->number;
      *same = std::move(entry);
      return Send(*same);
    }
    if (SocketMessage::Traits(entry.Id()) & SocketMessage::Again) entry.number = SocketManager::instance->NextNumber();
    entries.push_back(std::move(entry));
    Send(entries.back());
  }

  void AskAgain() {
    Finish();
    std::erase_if(entries, [](const Entry& entry) {
      const bool elsewhere = entry.map != Player().m_mapId;  // where the same means something else
      const bool ignored = entry.ended && entry.Late();
      return entry.number.empty() || ignored || (!entry.Begun() && elsewhere);
    });
    for (Entry& entry : entries) {
      entry.since = engine::Time::Real();
      if (entry.lines.size() > entry.known.size()) entry.known = entry.lines;
      entry.lines.clear();
      entry.ended = false;
      Send(entry);
    }
  }

  // Answers name every id in lower case.
  std::vector<Entry>::iterator Next(const std::string& id) {
    return std::ranges::find_if(entries, [&](const Entry& entry) {
      return ::strcasecmp(entry.Id().c_str(), id.c_str()) == 0 && !entry.Whole();
    });
  }

  void Finish() {
    for (;;) {
      const auto whole = std::ranges::find_if(entries, &Entry::Whole);
      if (whole == entries.end()) return;
      const Entry entry = std::move(*whole);
      entries.erase(whole);
      if (entry.owner && entry.then)
        engine::Guard([&] { return "the answer to " + entry.Id(); }, [&] { entry.then(entry.granted); });
    }
  }

  std::vector<Entry> entries;

 private:
  static void Send(Entry& entry) { entry.heartbeat = SocketManager::instance->Ask(entry.request, entry.number); }
};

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
    Waiting::All().Ask({request, owner, std::move(then), {}});
  else
    SocketManager::instance->SendMsg(request);
}

void AnswerCame(const std::string& id) {
  Waiting& all = Waiting::All();
  if (const auto entry = all.Next(id); entry != all.entries.end()) entry->lines.emplace_back();
}

void AskAgain() { Waiting::All().AskAgain(); }

bool CountLine(const std::string& id, const std::string& line) {
  const bool refusal = line.starts_with(SocketMessage::Net_updateTempIncome);
  Waiting& all = Waiting::All();
  const auto entry = id == kUnasked && !refusal ? all.entries.end() : all.Next(id);
  if (entry == all.entries.end()) return true;
  if (refusal) {
    entry->granted = false;
    entry->ended = true;  // nothing follows
  }
  const size_t place = entry->lines.size();
  entry->lines.push_back(line);
  return place >= entry->known.size() || entry->known[place] != line;
}

void HeartbeatCame(int number) {
  for (Waiting::Entry& entry : Waiting::All().entries)
    entry.ended = entry.ended || !entry.lines.empty() || entry.heartbeat <= number;
}

void FinishAnswered() { Waiting::All().Finish(); }

bool Awaiting(const std::string& id) {
  const auto twin = std::ranges::find(SocketMessage::kActivityTwins, id, &ActivityTwin::id);
  return std::ranges::any_of(Waiting::All().entries, [&](const Waiting::Entry& entry) {
    return !entry.Late() &&
           (entry.Id() == id || (twin != std::end(SocketMessage::kActivityTwins) && entry.Id() == twin->twin));
  });
}
