#pragma once

#include <cstring>
#include <map>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/ref.h"
#include "frame/event_data.h"

// A method bound to an object, or a plain function. The same method of the same object compares equal, so a listener is
// removed with a callback made anew. A callback of a destroyed component or object is never run.
class EventCallback {
 public:
  EventCallback(void (*function)(EventData&))
      : call_([](const EventCallback& self, EventData& data) { self.Method<void (*)(EventData&)>()(data); }) {
    Keep(function);
  }
  template <class T, class C>
  requires std::is_base_of_v<C, T> EventCallback(T* owner, void (C::*method)(EventData&))
      : owner_(static_cast<C*>(owner)), call_([](const EventCallback& self, EventData& data) {
          (static_cast<C*>(self.owner_)->*self.Method<void (C::*)(EventData&)>())(data);
        }) {
    Keep(method);
    if constexpr (std::is_base_of_v<engine::Tracked, T>) {
      tracked_ = true;
      alive_ = static_cast<engine::Tracked*>(owner);
    }
  }

  void operator()(EventData& data) const {
    if (!tracked_ || alive_) call_(*this, data);
  }
  bool operator==(const EventCallback& other) const {
    return owner_ == other.owner_ && call_ == other.call_ && std::memcmp(method_, other.method_, sizeof method_) == 0;
  }

 private:
  template <class M>
  void Keep(M method) {
    static_assert(sizeof method <= sizeof method_);
    std::memcpy(method_, &method, sizeof method);
  }
  template <class M>
  M Method() const {
    M method;
    std::memcpy(&method, method_, sizeof method);
    return method;
  }

  void* owner_ = nullptr;
  void (*call_)(const EventCallback&, EventData&);
  unsigned char method_[2 * sizeof(void*)] = {};
  engine::Ref<engine::Tracked> alive_;
  bool tracked_ = false;
};

// The bus of keyed events between characters, staff pages and the character director. Keys are names of enum members
// (CSExtensions::EnumToString) or fixed words.
//   DelegeteManager::AddEventListener("welcome", {this, &NPCManager::OnWelcome});   // void OnWelcome(EventData& data)
//   DelegeteManager::DispatchEvent("welcome", object());
class DelegeteManager {
 public:
  static void AddEventListener(const std::string& type, const EventCallback& e);
  static void RemoveEventListener(const std::string& type, const EventCallback& e);  // one occurrence
  static void RemoveAllEventListener();
  // Every callback gets the same data, in the order of adding. What one throws reaches the sender.
  static void DispatchEvent(const std::string& key, engine::Value value1 = {}, engine::Value value2 = {},
                            engine::Value value3 = {});
  static void OnDispose() {}

 private:
  static std::map<std::string, std::vector<EventCallback>> eventDic;
};
