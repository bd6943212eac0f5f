#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/value.h"

// A second bus of named events, with plain functions as receivers.
class MsgSystem {
 public:
  using Callback = void (*)(const engine::Values& arg);

  static void Init() {}
  static void Add(const std::string& eventType, Callback handler);
  static void Remove(const std::string& eventType, Callback handler);  // throws std::out_of_range for an unknown name
  static void Dispatch(const std::string& eventType, const engine::Values& arg = {});
  static void MarkAsPersistent(const std::string& eventType);  // survives Clear
  static void Clear();
  static void PrintEventTable() {}

 private:
  static std::map<std::string, std::vector<Callback>> eventTable;
  static std::set<std::string> persistentMessages;
};
