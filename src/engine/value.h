/*
 * Lets one type carry any message argument. The constructors fold what they are given into a few
 * stored forms, such as int64_t for integers and enums, and As picks the matching reader at
 * compile time. The reader then checks the stored form at run time.
 */
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <typeindex>
#include <variant>
#include <vector>

#include "engine/ref.h"

namespace engine {

class Component;
class Object;

class WrongValue : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// One argument of a message: nothing, a bool, a number, a text, JSON, an object or component, or a shared record.
// Reading converts between number forms; any other mismatch throws WrongValue.
//   Fire("Msg_employSuccess", {region, day, night});
//   int day = args.at(1).As<int>();
class Value {
 public:
  Value() = default;
  // Without this a plain nullptr would be ambiguous between the pointer constructors.
  Value(std::nullptr_t) {}
  Value(bool value) : data_(value) {}
  // A bool takes the constructor above, as a plain function wins over an equally good template.
  // Unsigned values from 2^63 up are held as negative numbers and come back whole when read as the
  // same type.
  template <class T>
  requires std::is_integral_v<T> || std::is_enum_v<T> Value(T value) : data_(static_cast<int64_t>(value)) {}
  Value(float value) : data_(static_cast<double>(value)) {}
  Value(double value) : data_(value) {}
  // The pointer must not be null. Without this constructor a literal would turn into a bool, since
  // that conversion ranks before one to a string class.
  Value(const char* value) : data_(std::string(value)) {}
  Value(std::string value) : data_(std::move(value)) {}
  Value(std::string_view value) : data_(std::string(value)) {}
  Value(const nlohmann::ordered_json& value);
  Value(Ref<Object> object) : data_(object) {}
  Value(Object* object);
  template <class T>
  requires std::is_base_of_v<Component, T> Value(Ref<T> component) : data_(Ref<Component>(component)) {}
  template <class T>
  requires std::is_base_of_v<Component, T> Value(T* component) : data_(Ref<Component>(component)) {}
  // Filed under the static type T without const: a derived record passed as a pointer to its base
  // can be read as the base only.
  template <class T>
  Value(std::shared_ptr<T> record)
      : data_(Record{std::const_pointer_cast<std::remove_const_t<T>>(record), typeid(std::remove_const_t<T>)}) {}

  bool Empty() const { return data_.index() == 0; }
  bool IsNumber() const { return std::holds_alternative<int64_t>(data_) || std::holds_alternative<double>(data_); }

  // bool, integers, enums, float, double, std::string, Json, Ref<Object>, Ref<SomeComponent>, std::shared_ptr<Record>.
  template <class T>
  T As() const;
  std::string ToText() const;  // any plain value as text: 12 -> "12", 0.5 -> "0.5", true -> "True"; empty -> ""

 private:
  struct Record {
    std::shared_ptr<void> data;
    std::type_index type;
  };
  bool AsBool() const;
  int64_t AsInteger() const;
  double AsReal() const;
  const std::string& AsText() const;
  const nlohmann::ordered_json& AsJson() const;
  Ref<Object> AsObject() const;
  Ref<Component> AsComponent() const;
  std::shared_ptr<void> AsRecord(std::type_index type) const;
  [[noreturn]] void Mismatch(const char* wanted) const;

  template <class T>
  struct IsRef : std::false_type {};
  template <class T>
  struct IsRef<Ref<T>> : std::true_type {
    using Target = T;
  };
  template <class T>
  struct IsShared : std::false_type {};
  template <class T>
  struct IsShared<std::shared_ptr<T>> : std::true_type {};

  // The order counts: Empty tests for index 0, and Mismatch names the alternative by its index.
  std::variant<std::monostate, bool, int64_t, double, std::string, std::shared_ptr<const nlohmann::ordered_json>,
               Ref<Object>, Ref<Component>, Record>
      data_;
};

// What a message carries. `at` throws std::out_of_range for a missing one.
using Values = std::vector<Value>;

template <class T>
T Value::As() const {
  // Comes before the integers because is_integral_v holds for bool too.
  if constexpr (std::is_same_v<T, bool>) {
    return AsBool();
  } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
    // Narrows without a check: 300 read as uint8_t gives 44.
    return static_cast<T>(AsInteger());
  } else if constexpr (std::is_floating_point_v<T>) {
    return static_cast<T>(AsReal());
  } else if constexpr (std::is_same_v<T, std::string>) {
    return AsText();
  } else if constexpr (std::is_same_v<T, nlohmann::ordered_json>) {
    return AsJson();
  } else if constexpr (std::is_same_v<T, Ref<Object>>) {
    // Must come before the general Ref branch, which reads a component.
    return AsObject();
  } else if constexpr (IsRef<T>::value) {
    Ref<Component> component = AsComponent();
    if (!component) return T();
    // Components are stored as their base, so the real type is checked only here.
    if (auto* match = dynamic_cast<typename IsRef<T>::Target*>(component.Get())) return T(match);
    Mismatch(typeid(typename IsRef<T>::Target).name());
  } else {
    static_assert(IsShared<T>::value, "not a type that messages carry");
    // The cast is right because AsRecord has compared the type; const is dropped from the key as
    // it was on storing.
    return std::static_pointer_cast<typename T::element_type>(
        AsRecord(typeid(std::remove_const_t<typename T::element_type>)));
  }
}

}  // namespace engine
