#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace engine {

class Component;
struct FieldInfo;

// What the engine knows of a component class.
struct ClassInfo {
  std::string name;  // without namespaces
  Component* (*make)();
  bool fixed_step, frame, late_frame, children_changed;  // which hooks the class overrides

  // The fields that content may set, in declared order.
  const std::vector<FieldInfo>& Fields(Component& any) const;  // `any` is an instance of the class
  const FieldInfo* Field(Component& any, std::string_view name) const;

  mutable const std::vector<FieldInfo>* listed = nullptr;  // made at the first question
};

std::string ClassNameOf(const std::type_info& type);

// An unreachable (private) hook counts as overridden, since the base's own is public.
#define ENGINE_OVERRIDES(T, Hook) (!requires { requires std::is_same_v<decltype(&T::Hook), void (Component::*)()>; })

template <class T>
const ClassInfo& ClassOf() {
  static const ClassInfo info{ClassNameOf(typeid(T)),           []() -> Component* { return new T; },
                              ENGINE_OVERRIDES(T, OnFixedStep), ENGINE_OVERRIDES(T, OnFrame),
                              ENGINE_OVERRIDES(T, OnLateFrame), ENGINE_OVERRIDES(T, OnChildrenChanged)};
  return info;
}

// Classes that content can name. Nothing when unknown.
const ClassInfo* FindClass(std::string_view name);
bool RegisterClass(const ClassInfo& info);

// In the class's .cpp file: lets templates and scenes use it by its name.
#define ENGINE_COMPONENT(T) \
  static const bool ENGINE_JOIN(registered_, __COUNTER__) = engine::RegisterClass(engine::ClassOf<T>())
#define ENGINE_JOIN(a, b) ENGINE_JOIN2(a, b)
#define ENGINE_JOIN2(a, b) a##b

}  // namespace engine
