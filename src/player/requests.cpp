#include "player/requests.h"

#include <strings.h>

#include <algorithm>

#include "engine/clock.h"
#include "engine/component.h"
#include "engine/motion/tween.h"
#include "frame/buses/msg_listener.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/socket_manager.h"
#include "rules/protocol.h"

namespace {

constexpr const char* kUnasked = SocketMessage::Net_command;  // also the id of lines that answer nothing
constexpr double kPatience = 20;                              // seconds; who has no answer by then may ask again

// Those who wait for an answer, in the order of their requests.
class Waiting : public MsgListener {
 public:
  struct Entry {
    std::vector<std::string> request;
    engine::Ref<engine::Component> owner;
    Then then;
    std::string number;  // by which the server knows it again; empty for what is lost with its connection
    std::string map = Player().m_mapId;
    double since = engine::Time::Real();
    int answer = 0;  // its number, from the first line on
    bool granted = true;

    const std::string& Id() const { return request.at(0); }
    bool Late() const { return answer == 0 && engine::Time::Real() - since > kPatience; }
  };

  Waiting() {
    On("Msg_Refused", [this](const engine::Values& args) {
      const std::string id = args.at(0).ToText();
      const auto refused = Next(id);
      if (refused == entries.end()) return;
      refused->granted = false;
      if (id == kUnasked) Answered(id);
    });
    On("Msg_ServerReturn", [this](const engine::Values& args) {
      if (const std::string id = args.at(0).ToText(); id != kUnasked) Answered(id);
    });
  }
  static Waiting& All() {
    static auto* const all = new Waiting;
    return *all;
  }

  // An equal one that still waits is the same, asked once more; but who pays twice buys twice.
  void Ask(Entry entry) {
    const auto same = std::ranges::find_if(
        entries, [&](const Entry& one) { return one.answer == 0 && one.request == entry.request; });
    if (same != entries.end() && entry.Id() != kUnasked) {
      entry.number = same->number;
      entries.erase(same);
    } else if (SocketMessage::Traits(entry.Id()) & SocketMessage::Again) {
      entry.number = SocketManager::instance->NextNumber();
    }
    entries.push_back(entry);
    SocketManager::instance->SendMsg(entry.request, entry.number);
  }

  void AskAgain() {
    const std::string& map = Player().m_mapId;  // elsewhere the same means something else
    std::erase_if(entries, [&map](const Entry& entry) {
      return entry.answer == 0 && (entry.number.empty() || entry.map != map);
    });
    for (Entry& entry : entries) entry.since = engine::Time::Real();
    for (const Entry& entry : std::vector(entries))
      if (entry.answer == 0) SocketManager::instance->SendMsg(entry.request, entry.number);
  }

  std::vector<Entry> entries;

  void HeartbeatCame() { answered_.clear(); }

  // An answer can have several lines, which come together: it is complete in the next frame.
  void Answered(const std::string& id) {
    const auto first = Next(id);
    if (first == entries.end()) return;
    answered_ = first->Id();
    if (!first->owner) {
      entries.erase(first);
      return;
    }
    first->answer = ++answers_;
    engine::Tween::Later(first->owner, 0, [this, number = answers_] { Finish(number); }).Unscaled();
  }

 private:
  // Answers name every id in lower case. A late line of the last answer is none to the next request.
  std::vector<Entry>::iterator Next(const std::string& id) {
    return std::ranges::find_if(entries, [&](const Entry& e) {
      const bool begun = e.number.empty() || e.Id() != answered_;
      return ::strcasecmp(e.Id().c_str(), id.c_str()) == 0 && e.answer == 0 && begun;
    });
  }

  void Finish(int answer) {
    const auto found = std::ranges::find(entries, answer, &Entry::answer);
    if (found == entries.end()) return;
    const Entry entry = std::move(*found);
    entries.erase(found);
    if (entry.then) entry.then(entry.granted);
  }

  int answers_ = 0;
  std::string answered_;  // the last answer's request, until a heartbeat's answer: one comes before each with a number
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

void AskAgain() { Waiting::All().AskAgain(); }

void HeartbeatCame() { Waiting::All().HeartbeatCame(); }

void AnswerCame(const std::string& id) { Waiting::All().Answered(id); }

bool Awaiting(const std::string& id) {
  const auto twin = std::ranges::find(SocketMessage::kActivityTwins, id, &ActivityTwin::id);
  return std::ranges::any_of(Waiting::All().entries, [&](const Waiting::Entry& entry) {
    return (entry.owner || (!entry.number.empty() && entry.answer == 0)) && !entry.Late() &&
           (entry.Id() == id || (twin != std::end(SocketMessage::kActivityTwins) && entry.Id() == twin->twin));
  });
}
