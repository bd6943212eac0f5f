#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "player/kinds/npc_infos.h"

class Row;

// The templates of table "NPCInfos": vehicles, staff, guests, card characters, and effects around them.
class AIPrefabLoad {
 public:
  static constexpr const char* File_Name = "NPCInfos";
  struct Property {
    static constexpr const char* id = "id";
    static constexpr const char* name = "name";
    static constexpr const char* type = "type";
    static constexpr const char* kind = "kind";
    static constexpr const char* sex = "sex";
    static constexpr const char* age = "age";
    static constexpr const char* clothing = "clothing";
    static constexpr const char* relation = "relation";
  };
  using Character = std::shared_ptr<NPCInfos>;

  static void Init();  // anew, when the tables and the asset cache are there
  static std::string GetValue(const std::string& prop, const std::string& id);

  inline static std::vector<Character> npcPrefabList;                          // in table order
  inline static std::map<std::string, Character> npcInfoList;                  // the same by name
  inline static std::map<std::string, engine::Ref<engine::Object>> otherPref;  // effects by name

 private:
  static void Add(const Row& row);
  static void LoadPrefab(const std::string& name);
  static void OnLoadComplete(engine::Asset<engine::Template> loaded);
};
