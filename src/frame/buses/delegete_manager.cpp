#include "frame/buses/delegete_manager.h"

#include <algorithm>

#include "engine/log.h"

std::map<std::string, std::vector<EventCallback>> DelegeteManager::eventDic;

void DelegeteManager::AddEventListener(const std::string& type, const EventCallback& e) { eventDic[type].push_back(e); }

void DelegeteManager::RemoveEventListener(const std::string& type, const EventCallback& e) {
  const auto found = eventDic.find(type);
  if (found == eventDic.end()) return engine::LogWarning("con't remove,not such type:{}", type);
  std::vector<EventCallback>& list = found->second;
  if (list.empty()) {
    engine::LogWarning("not action");
    eventDic.erase(found);
    return;
  }
  if (const auto first = std::ranges::find(list, e); first != list.end()) list.erase(first);
}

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
