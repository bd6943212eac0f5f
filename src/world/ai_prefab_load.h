#pragma once

#include <map>
#include <string>

#include "engine/object.h"

// The templates of table "NPCInfos", by name.
class AIPrefabLoad {
 public:
  static constexpr const char* File_Name = "NPCInfos";

  static void Init();  // once the tables and the asset cache are there

  inline static std::map<std::string, engine::Ref<engine::Object>> otherPref;  // effects
};
