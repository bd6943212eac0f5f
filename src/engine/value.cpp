/*
 * Reads a Value back out of its variant: the readers test for the alternatives they accept and
 * otherwise end in Mismatch, which throws. An empty value reads as a null object, component or
 * record, while bools, numbers, texts and JSON must be present.
 */
#include "engine/value.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/component.h"
#include "engine/json.h"

namespace engine {

// The JSON is copied once here; copies of the Value share that constant copy.
Value::Value(const Json& value) : data_(std::make_shared<const Json>(value)) {}
Value::Value(Object* object) : data_(Ref<Object>(object)) {}

void Value::Mismatch(const char* wanted) const {
  // In the order of the variant's alternatives, because index() picks the name.
  static constexpr const char* kKinds[] = {"nothing",   "a bool",    "a whole number", "a number", "a text",
                                           "JSON data", "an object", "a component",    "a record"};
  throw WrongValue(fmt::format("the value is {} instead of {}", kKinds[data_.index()], wanted));
}

bool Value::AsBool() const {
  if (const auto* value = std::get_if<bool>(&data_)) return *value;
  Mismatch("a bool");
}

int64_t Value::AsInteger() const {
  if (const auto* value = std::get_if<int64_t>(&data_)) return *value;
  const auto* value = std::get_if<double>(&data_);
  // Cuts toward zero: 2.9 gives 2 and -2.9 gives -2. The bound keeps the cast defined, and NaN
  // fails the comparison, so it ends as a mismatch.
  if (value && std::abs(*value) < 0x1p63) return static_cast<int64_t>(*value);
  Mismatch("a whole number");
}

double Value::AsReal() const {
  if (const auto* value = std::get_if<double>(&data_)) return *value;
  if (const auto* value = std::get_if<int64_t>(&data_)) return static_cast<double>(*value);
  Mismatch("a number");
}

const std::string& Value::AsText() const {
  if (const auto* value = std::get_if<std::string>(&data_)) return *value;
  Mismatch("a text");
}

const Json& Value::AsJson() const {
  if (const auto* value = std::get_if<std::shared_ptr<const Json>>(&data_)) return **value;
  Mismatch("JSON data");
}

Ref<Object> Value::AsObject() const {
  if (const auto* value = std::get_if<Ref<Object>>(&data_)) return *value;
  if (const auto* value = std::get_if<Ref<Component>>(&data_)) return *value ? (*value)->object() : nullptr;
  if (Empty()) return nullptr;
  Mismatch("an object");
}

Ref<Component> Value::AsComponent() const {
  if (const auto* value = std::get_if<Ref<Component>>(&data_)) return *value;
  if (Empty()) return nullptr;
  Mismatch("a component");
}

std::shared_ptr<void> Value::AsRecord(std::type_index type) const {
  if (Empty()) return nullptr;
  // The type must be the stored one exactly; asking for a base class of it is a mismatch.
  if (const auto* value = std::get_if<Record>(&data_); value && value->type == type) return value->data;
  Mismatch(type.name());
}

std::string Value::ToText() const {
  if (const auto* value = std::get_if<bool>(&data_)) return *value ? "True" : "False";
  if (const auto* value = std::get_if<int64_t>(&data_)) return std::to_string(*value);
  // Seven digits hide the noise of a float widened to double, so 0.1f prints as 0.1.
  if (const auto* value = std::get_if<double>(&data_)) return fmt::format("{:.7g}", *value);
  if (const auto* value = std::get_if<std::string>(&data_)) return *value;
  if (const auto* value = std::get_if<std::shared_ptr<const Json>>(&data_)) return (*value)->dump();
  if (Empty()) return "";
  Mismatch("a plain value");
}

}  // namespace engine
