#pragma once

#include <vector>

#include "engine/component.h"

namespace engine {

// Base of components that are all visited each frame, by the display for one: keeps a list of those that are active.
// A class with an OnEnable or OnDisable of its own calls the one here, too.
template <class T>
class Listed : public Component {
 public:
  static const std::vector<T*>& Live() { return live_; }  // in no order; good until something is shown or hidden

  void OnEnable() override {
    place_ = live_.size();
    live_.push_back(static_cast<T*>(this));
  }
  void OnDisable() override {
    live_[place_] = live_.back();
    static_cast<Listed*>(live_[place_])->place_ = place_;
    live_.pop_back();
  }

 private:
  inline static std::vector<T*> live_;
  size_t place_ = 0;
};

}  // namespace engine
