#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/object.h"

// How guests tell whoever works at a table that they sit down or get up: one callback a table, by the key that the
// table's waypoints share (PointRecord::relationID), and one at the chip counter.
class GameTablesAction {
 public:
  using Guest = engine::Ref<engine::Object>;
  using Action = std::function<void(Guest custom, bool isPlay)>;

  static constexpr const char* ChipRoom = "chip_room";

  static bool RegisterAction(const std::string& id, Action action);  // false when somebody has registered already
  static bool IsRegister(const std::string& id) { return mcDic.contains(id); }
  static void CallAction(const std::string& id, Guest custom, bool isPlay);
  static void RemoveAction(const std::string& id) { mcDic.erase(id); }
  static void OnDispose() { mcDic.clear(); }  // at the end of the map

 private:
  inline static std::map<std::string, Action> mcDic;
};
