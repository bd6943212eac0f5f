#pragma once

#include <cstddef>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/layers.h"
#include "engine/math.h"
#include "engine/object.h"
#include "engine/world_state.h"

namespace engine {

// A field's text makes no sense, or names what isn't there.
class BadField : public std::invalid_argument {
 public:
  using std::invalid_argument::invalid_argument;
};

// How a kind of field is read from content and copied between two components.
struct FieldKind {
  const char* name;  // "number", "child path" …, for messages
  // `owner` carries the component; references are paths from there ("." itself, "/A" from the tree's root).
  void (*parse)(void* field, std::string_view text, Object& owner);
  void (*copy)(void* to, const void* from);
  void (*follow)(void* field);  // after a copy: a reference into the original becomes one into the copy; may be null
};

struct FieldInfo {
  std::string name;
  size_t offset;  // from the start of the Component
  const FieldKind* kind;
  void* In(Component& component) const { return reinterpret_cast<char*>(&component) + offset; }
  const void* In(const Component& component) const { return reinterpret_cast<const char*>(&component) + offset; }
};

// Collects what a class lists in Component::Fields. Members may be bool, numbers, enums (by number), std::string,
// Vec2, Vec3, Color, Quat, Ref<Object>, Ref<AnyComponent>, Asset<T>, LayerMask, and std::vector of these ("a;b;c";
// colours also "a,b").
class Fields {
 public:
  Fields(Component& sample, std::vector<FieldInfo>& out) : sample_(sample), out_(out) {}

  template <class T>
  void operator()(const char* name, T& member) {
    out_.push_back({name, static_cast<size_t>(reinterpret_cast<char*>(&member) - reinterpret_cast<char*>(&sample_)),
                    &KindOf<T>()});
  }

 private:
  template <class T>
  static const FieldKind& KindOf();

  Component& sample_;
  std::vector<FieldInfo>& out_;
};

namespace field_text {
void Parse(bool& to, std::string_view text);
void Parse(int& to, std::string_view text);
void Parse(int64_t& to, std::string_view text);
void Parse(float& to, std::string_view text);
void Parse(double& to, std::string_view text);
void Parse(std::string& to, std::string_view text);
void Parse(Vec2& to, std::string_view text);  // "1,2"
void Parse(Vec3& to, std::string_view text);  // "1,2,3", or "2" for all three
void Parse(Vec4& to, std::string_view text);
void Parse(Quat& to, std::string_view text);  // Euler degrees
void Parse(Color& to, std::string_view text);
void Parse(LayerMask& to, std::string_view text);                                       // "Water;Region"; empty: all
Ref<Object> FindReference(std::string_view path, Object& owner);                        // throws BadField
std::vector<std::string_view> Split(std::string_view list, std::string_view at = ";");  // without blanks around

template <class T>
struct Kind {
  static void Parse(T& to, std::string_view text, Object&) {
    if constexpr (std::is_enum_v<T>) {
      int number = 0;
      field_text::Parse(number, text);
      to = static_cast<T>(number);
    } else {
      field_text::Parse(to, text);
    }
  }
  static constexpr bool kFollows = false;
  static void Follow(T&) {}
};
template <class T>
struct Kind<Ref<T>> {
  static constexpr bool kFollows = true;
  static void Parse(Ref<T>& to, std::string_view text, Object& owner) {
    to = nullptr;
    if (text.empty()) return;
    Ref<Object> target = FindReference(text, owner);
    if constexpr (std::is_same_v<T, Object>) {
      to = target;
    } else {
      to = target->template Get<T>();
      if (!to) throw BadField("'" + std::string(text) + "' has no " + ClassNameOf(typeid(T)));
    }
  }
  static void Follow(Ref<T>& field) {
    if (T* target = field.Get()) field = static_cast<T*>(World::TwinOf(target));
  }
};
template <class T>
struct Kind<Asset<T>> {
  static constexpr bool kFollows = false;
  static void Parse(Asset<T>& to, std::string_view text, Object&) { to = text.empty() ? nullptr : FindAsset<T>(text); }
  static void Follow(Asset<T>&) {}
};
template <class T>
struct Kind<std::vector<T>> {
  static constexpr bool kFollows = Kind<T>::kFollows;
  static void Parse(std::vector<T>& to, std::string_view text, Object& owner) {
    to.clear();
    for (std::string_view one : Split(text, std::is_same_v<T, Color> ? ",;" : ";"))
      Kind<T>::Parse(to.emplace_back(), one, owner);
  }
  static void Follow(std::vector<T>& list) {
    for (auto& one : list) Kind<T>::Follow(one);
  }
};
}  // namespace field_text

template <class T>
const FieldKind& Fields::KindOf() {
  using Kind = field_text::Kind<T>;
  static const FieldKind kind{
      typeid(T).name(),
      [](void* field, std::string_view text, Object& owner) { Kind::Parse(*static_cast<T*>(field), text, owner); },
      [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); },
      Kind::kFollows ? +[](void* field) { Kind::Follow(*static_cast<T*>(field)); } : nullptr};
  return kind;
}

}  // namespace engine
