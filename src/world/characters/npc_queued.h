#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/object.h"

// Who stands in which waiting line, the first one first. Guests name a line by its region, vehicles by its waypoint.
class NPCQueued {
 public:
  static bool IsFullQueued(const std::string& key, int max);
  static void AddQueuedPersion(const std::string& key, engine::Ref<engine::Object> npc);
  static void ReduceQueuedPersion(const std::string& key, engine::Ref<engine::Object> npc);
  // How many stand before him; for somebody who isn't in it, all.
  static int GetRank(const std::string& key, engine::Ref<engine::Object> npc);
  static int GetQueuedNumber(const std::string& key);
  static void OnDispose() { queuedList.clear(); }  // at the end of the map

 private:
  inline static std::map<std::string, std::vector<engine::Ref<engine::Object>>> queuedList;
};
