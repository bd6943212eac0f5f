#pragma once

#include <string>
#include <typeinfo>

#include "engine/component.h"
#include "engine/world.h"

namespace Pellmora {

// The one component of its class, on an object named like the class that survives scene loads.
// A class that overrides OnCreate or OnQuit calls the one here first.
template <class T>
class MonoSingleton : public engine::Component {
 public:
  static T& Instance() {
    if (!instance_) instance_ = Resolve();
    return *instance_;
  }

  void OnCreate() override {
    if (instance_) return;
    instance_ = static_cast<T*>(this);
    engine::KeepAcrossScenes(object());
  }
  void OnQuit() override { instance_ = nullptr; }
  virtual void Init() {}

 protected:
  MonoSingleton() = default;

 private:
  static engine::Ref<T> Resolve() {
    const std::string name = engine::ClassNameOf(typeid(T));
    engine::Ref<engine::Object> home = engine::Find(name);
    if (!home) home = engine::NewObject(name);
    const engine::Ref<T> component = home->GetOrAdd<T>();
    engine::KeepAcrossScenes(home);
    return component;
  }

  inline static engine::Ref<T> instance_;
};

}  // namespace Pellmora

using Pellmora::MonoSingleton;
