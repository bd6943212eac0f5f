#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/object.h"

// Who plays at which table, in the order in which they sat down. A guest adds itself first and then tells the dealer
// (GameTablesAction), who reads this very list.
class CustomPlayDic {
 public:
  using Guest = engine::Ref<engine::Object>;
  using Guests = std::vector<Guest>;

  static void Add(const std::string& key, Guest guest);
  static void Remove(const std::string& key, Guest guest);
  static void Remove(const std::string& key) { npcList.erase(key); }
  static Guests* GetList(const std::string& key);  // null before anybody has played there
  static void RemoveAll() { npcList.clear(); }     // at the end of the map

 private:
  inline static std::map<std::string, Guests> npcList;
};
