/*
 * Keeps one process-wide table from class name to ClassInfo, so that a component class can be
 * found by the name that content uses. ENGINE_COMPONENT fills the table during static
 * initialisation, and FindClass reads it later. A class's field list comes from a live instance
 * and is then kept in its ClassInfo.
 */
#include "engine/class_info.h"

#include <cxxabi.h>

#include <cstdlib>
#include <map>

#include "engine/component.h"
#include "engine/fields.h"
#include "engine/log.h"

namespace engine {

namespace {

std::map<std::string, const ClassInfo*, std::less<>>& Classes() {
  // Built at first use, since registrations run from static initialisers of other source files,
  // whose order is not fixed.
  static std::map<std::string, const ClassInfo*, std::less<>> classes;
  return classes;
}

}  // namespace

std::string ClassNameOf(const std::type_info& type) {
  int failed = 0;
  // The demangler allocates with malloc, so the result must go back through free.
  std::unique_ptr<char, void (*)(void*)> full(abi::__cxa_demangle(type.name(), nullptr, nullptr, &failed), std::free);
  const std::string name = failed ? type.name() : full.get();
  // engine::Camera becomes Camera.
  const size_t colon = name.rfind("::");
  return colon == std::string::npos ? name : name.substr(colon + 2);
}

const std::vector<FieldInfo>& ClassInfo::Fields(Component& any) const {
  if (!listed) {
    auto* fields = new std::vector<FieldInfo>;
    engine::Fields list(any, *fields);
    any.Fields(list);
    listed = fields;
  }
  return *listed;
}

const FieldInfo* ClassInfo::Field(Component& any, std::string_view field) const {
  for (const FieldInfo& info : Fields(any))
    if (info.name == field) return &info;
  return nullptr;
}

const ClassInfo* FindClass(std::string_view name) {
  const auto found = Classes().find(name);
  return found == Classes().end() ? nullptr : found->second;
}

bool RegisterClass(const ClassInfo& info) {
  // On a duplicate name emplace keeps the earlier entry.
  const bool first = Classes().emplace(info.name, &info).second;
  if (!first) LogError("two component classes are called {}: content reaches only one of them", info.name);
  return first;
}

}  // namespace engine
