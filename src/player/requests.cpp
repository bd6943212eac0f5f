#include "player/requests.h"

#include <strings.h>

#include <algorithm>
#include <utility>

#include "engine/clock.h"
#include "engine/component.h"
#include "engine/log.h"
#include "frame/buses/msg_listener.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/socket_manager.h"
#include "rules/protocol.h"

namespace {

constexpr const char* kUnasked = SocketMessage::Net_command;  // also the id of lines that answer nothing
constexpr double kPatience = 20;                              // seconds; who has no answer by then may ask again

// Those who wait for an answer, in the order of their requests. An answer can have many lines, and the connection can
// be lost between any two: it is whole when the heartbeat that was sent right behind the request is answered, too.
class Waiting : public MsgListener {
 public:
  struct Entry {
    std::vector<std::string> request;
    engine::Ref<engine::Component> owner;
    Then then;
    std::string number;  // by which the server knows it again; empty for what is lost with its connection
    std::string map = Player().m_mapId;
    double since = engine::Time::Real();
    int heartbeat = 0;   // the one behind it
    bool ended = false;  // that one is answered, too
    int lines = 0;       // of its answer
    int known = 0;       // lines that came before the connection was lost, and come again
    bool granted = true;

    const std::string& Id() const { return request.at(0); }
    bool Begun() const { return lines + known > 0; }
    bool Whole() const { return ended && lines > 0; }  // a server may also answer the heartbeat first
    bool Late() const { return engine::Time::Real() - since > kPatience; }
  };

  Waiting() {
    On("Msg_Refused", [this](const engine::Values& args) {
      const std::string id = args.at(0).ToText();
      const auto refused = Next(id);
      if (refused == entries.end()) return;
      refused->granted = false;
      refused->ended = true;  // nothing follows
      if (id == kUnasked) ++refused->lines;
    });
  }
  static Waiting& All() {
    static auto* const all = new Waiting;
    return *all;
  }

  // An equal one that still waits is the same, asked once more; but who pays twice buys twice.
  void Ask(Entry entry) {
    const auto same =
        std::ranges::find_if(entries, [&](const Entry& one) { return !one.Begun() && one.request == entry.request; });
    if (same != entries.end() && entry.Id() != kUnasked) {
      entry.number = same->number;
      entries.erase(same);
    } else if (SocketMessage::Traits(entry.Id()) & SocketMessage::Again) {
      entry.number = SocketManager::instance->NextNumber();
    }
    entries.push_back(std::move(entry));
    Send(entries.back());
  }

  void AskAgain() {
    Finish();
    const std::string& map = Player().m_mapId;  // elsewhere the same means something else
    std::erase_if(entries,
                  [&map](const Entry& entry) { return entry.number.empty() || (!entry.Begun() && entry.map != map); });
    for (Entry& entry : entries) {
      entry.since = engine::Time::Real();
      entry.known = std::max(entry.known, std::exchange(entry.lines, 0));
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
  if (const auto entry = all.Next(id); entry != all.entries.end()) ++entry->lines;
}

void AskAgain() { Waiting::All().AskAgain(); }

bool CountLine(const std::string& id) {
  Waiting& all = Waiting::All();
  const auto entry = id == kUnasked ? all.entries.end() : all.Next(id);
  return entry == all.entries.end() || ++entry->lines > entry->known;
}

void HeartbeatCame(int number) {
  for (Waiting::Entry& entry : Waiting::All().entries) entry.ended = entry.ended || entry.heartbeat <= number;
}

void FinishAnswered() { Waiting::All().Finish(); }

bool Awaiting(const std::string& id) {
  const auto twin = std::ranges::find(SocketMessage::kActivityTwins, id, &ActivityTwin::id);
  return std::ranges::any_of(Waiting::All().entries, [&](const Waiting::Entry& entry) {
    return !entry.Late() &&
           (entry.Id() == id || (twin != std::end(SocketMessage::kActivityTwins) && entry.Id() == twin->twin));
  });
}
