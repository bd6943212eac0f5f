#include "frame/buses/delegete_manager.h"

std::map<std::string, std::vector<EventCallback>> DelegeteManager::eventDic;

void DelegeteManager::AddEventListener(const std::string& type, const EventCallback& e) { eventDic[type].push_back(e); }

void DelegeteManager::RemoveAllEventListener() { eventDic.clear(); }

void DelegeteManager::DispatchEvent(const std::string& key, engine::Value value1, engine::Value value2,
                                    engine::Value value3) {
  EventData data{std::move(value1), std::move(value2), std::move(value3)};
  // Looked up anew for each step: a callback may add, remove or drop the whole key.
  for (size_t i = 0;; ++i) {
    const auto found = eventDic.find(key);
    if (found == eventDic.end() || i >= found->second.size()) return;
    const EventCallback callback = found->second[i];
    callback(data);
  }
}
