#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/component.h"
#include "engine/log.h"

namespace engine {

// Who wants to hear of something, in the order of adding. One that fails is logged and keeps none of the others from
// being called. Additions during a call count from the next one on.
template <class... Args>
class Callbacks {
 public:
  using Call = std::function<void(Args...)>;

  // With an owner the callback ends with it.
  void Add(Call call, Ref<Component> owner = {}) {
    entries_.push_back({std::move(call), owner, static_cast<bool>(owner)});
  }
  void Clear() { entries_.clear(); }
  bool Empty() const { return entries_.empty(); }

  void Run(const Component& source, const char* what, Args... args) const {
    if (entries_.empty()) return;
    const std::string where = source.Where(what);  // the source may be gone after the first call
    const std::vector<Entry> now = entries_;
    for (const Entry& entry : now)
      if (!entry.owned || entry.owner) Guard([&] { return where; }, [&] { entry.call(args...); });
  }

 private:
  struct Entry {
    Call call;
    Ref<Component> owner;
    bool owned = false;
  };
  std::vector<Entry> entries_;
};

}  // namespace engine
