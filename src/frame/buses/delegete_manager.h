#pragma once

#include <functional>
#include <map>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/ref.h"
#include "frame/buses/event_data.h"

// A method bound to an object, or a plain function. A callback of a destroyed component or object is never run.
class EventCallback {
 public:
  EventCallback(void (*function)(EventData&)) : call_(function) {}
  template <class T, class C>
  requires std::is_base_of_v<C, T> EventCallback(T* owner, void (C::*method)(EventData&)) {
    if constexpr (std::is_base_of_v<engine::Tracked, T>)
      call_ = [owner = engine::Ref<T>(owner), method](EventData& data) {
        if (owner) ((*owner).*method)(data);
      };
    else
      call_ = [owner, method](EventData& data) { (owner->*method)(data); };
  }

  void operator()(EventData& data) const { call_(data); }

 private:
  std::function<void(EventData&)> call_;
};

// The bus of keyed events between characters, staff pages and the character director. Keys are names of enum members
// (CSExtensions::EnumToString) or fixed words.
//   DelegeteManager::AddEventListener("welcome", {this, &NPCManager::OnWelcome});   // void OnWelcome(EventData& data)
//   DelegeteManager::DispatchEvent("welcome", object());
class DelegeteManager {
 public:
  static void AddEventListener(const std::string& type, const EventCallback& e);
  static void RemoveAllEventListener();
  // Every callback gets the same data, in the order of adding. What one throws reaches the sender.
  static void DispatchEvent(const std::string& key, engine::Value value1 = {}, engine::Value value2 = {},
                            engine::Value value3 = {});

 private:
  static std::map<std::string, std::vector<EventCallback>> eventDic;
};
