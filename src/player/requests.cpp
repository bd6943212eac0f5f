#include "player/requests.h"

#include <algorithm>

#include "engine/clock.h"
#include "engine/component.h"
#include "engine/motion/tween.h"
#include "frame/buses/msg_listener.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/socket_manager.h"
#include "rules/activity_twins.h"

namespace {

constexpr const char* kUnasked = "0000";  // names the developers' commands, and lines that answer nothing
constexpr double kPatience = 20;          // seconds; who has no answer by then may ask again

// Those who wait for an answer, in the order of their requests.
class Waiting : public MsgListener {
 public:
  struct Entry {
    std::string id;
    engine::Ref<engine::Component> owner;
    Then then;
    std::vector<std::string> reward;  // to be sent again after a lost connection; else empty
    std::string map = Player().m_mapId;
    double since = engine::Time::Real();
    int answer = 0;  // its number, from the first line on
    bool granted = true;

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
    On("Msg_Reconnect", [this](const engine::Values&) {
      const std::string& map = Player().m_mapId;  // elsewhere the same means something else
      std::erase_if(entries, [&map](const Entry& entry) {
        return entry.answer == 0 && (entry.reward.empty() || entry.map != map);
      });
      for (Entry& entry : entries) entry.since = engine::Time::Real();
      for (const Entry& entry : std::vector(entries))
        if (entry.answer == 0) SocketManager::instance->SendMsg(entry.reward);
    });
  }
  static Waiting& All() {
    static auto* const all = new Waiting;
    return *all;
  }

  void Ask(Entry entry) {
    // Takes the place of one that got no answer.
    std::erase_if(entries, [&entry](const Entry& one) { return one.Late() && one.id == entry.id; });
    entries.push_back(std::move(entry));
  }

  std::vector<Entry> entries;

  // An answer can have several lines, which come together: it is complete in the next frame.
  void Answered(const std::string& id) {
    const auto first = Next(id);
    if (first == entries.end()) return;
    if (!first->owner) {
      entries.erase(first);
      return;
    }
    first->answer = ++answers_;
    engine::Tween::Later(first->owner, 0, [this, number = answers_] { Finish(number); }).Unscaled();
  }

 private:
  std::vector<Entry>::iterator Next(const std::string& id) {
    return std::ranges::find_if(entries, [&](const Entry& e) { return e.id == id && e.answer == 0; });
  }

  void Finish(int answer) {
    const auto found = std::ranges::find(entries, answer, &Entry::answer);
    if (found == entries.end()) return;
    const Entry entry = std::move(*found);
    entries.erase(found);
    if (entry.then) entry.then(entry.granted);
  }

  int answers_ = 0;
};

void UseTwin(std::vector<std::string>& request) {
  const auto map = Player().GetCurMapData();
  const auto twin = std::ranges::find(kActivityTwins, request.at(0), &ActivityTwin::id);
  if (!map->IsActivityScene || twin == std::end(kActivityTwins)) return;
  request[0] = twin->twin;
  if (!twin->first.empty()) request.insert(request.begin() + 1, std::string(twin->first));
  request.insert(request.begin() + twin->activity, std::to_string(map->ActivityID));
}

}  // namespace

void Send(std::vector<std::string> request) {
  UseTwin(request);
  if (SocketManager::instance) SocketManager::instance->SendMsg(request);
}

void Send(std::vector<std::string> request, engine::Ref<engine::Component> owner, Then then) {
  UseTwin(request);
  Waiting::All().Ask({request.at(0), owner, std::move(then), {}});
  if (SocketManager::instance) SocketManager::instance->SendMsg(request);
}

void SendForReward(std::vector<std::string> request, engine::Ref<engine::Component> owner, Then then) {
  UseTwin(request);
  Waiting::All().Ask({request.at(0), owner, std::move(then), request});
  if (SocketManager::instance) SocketManager::instance->SendMsg(request);
}

void AnswerCame(const std::string& id) { Waiting::All().Answered(id); }

bool Awaiting(const std::string& id) {
  const auto twin = std::ranges::find(kActivityTwins, id, &ActivityTwin::id);
  return std::ranges::any_of(Waiting::All().entries, [&](const Waiting::Entry& entry) {
    return (entry.owner || (!entry.reward.empty() && entry.answer == 0)) && !entry.Late() &&
           (entry.id == id || (twin != std::end(kActivityTwins) && entry.id == twin->twin));
  });
}
