/*
 * Reads the character table and starts loading a template for its rows. Add sorts a row by its
 * type: characters go into a list and a name map that share one NPCInfos, other rows into the
 * effects map. Loading is asynchronous, so an entry is made first with an empty template, and
 * OnLoadComplete fills it in later. Until then a reader must expect none, as NPCManager::OneOf
 * does by leaving such characters out.
 */
#include "world/characters/ai_prefab_load.h"

#include <algorithm>
#include <stdexcept>

#include "engine/assets/asset.h"
#include "engine/log.h"
#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"
#include "frame/log_util.h"
#include "frame/tables/cs_extensions.h"
#include "frame/tables/row.h"
#include "player/kinds/npc_type.h"

using CSExtensions::StringToEnum;

namespace {

// What column "kind" means for each type of character.
struct Type {
  // The table's type cell is compared with the enum name of this value.
  NPCType type;
  void (*set_kind)(NPCInfos& info, const std::string& kind);
};
constexpr Type kTypes[] = {
    {NPCType::car, [](NPCInfos& info, const std::string& kind) { info.carType = StringToEnum<CarType>(kind); }},
    {NPCType::employee,
     [](NPCInfos& info, const std::string& kind) { info.employeeType = StringToEnum<EmployeeType>(kind); }},
    {NPCType::custom,
     [](NPCInfos& info, const std::string& kind) { info.customType = StringToEnum<CustomType>(kind); }},
    {NPCType::card, [](NPCInfos& info, const std::string& kind) { info.cardType = StringToEnum<CardType>(kind); }},
};

}  // namespace

void AIPrefabLoad::Init() {
  const std::vector<Row> rows = Rows(File_Name);
  // An empty table leaves the earlier lists as they were, because clearing comes after this.
  if (rows.empty()) return engine::LogInfo("table null");
  npcPrefabList.clear();
  npcInfoList.clear();
  otherPref.clear();
  for (const Row& row : rows)
    engine::Guard([&] { return std::string(File_Name) + " row " + row.Id(); }, [&] { Add(row); });
}

void AIPrefabLoad::Add(const Row& row) {
  const std::string name = row.Text(Property::name);
  const auto type = std::ranges::find(kTypes, row.Text(Property::type),
                                      [](const Type& type) { return CSExtensions::EnumToString(type.type); });
  if (type == std::end(kTypes)) {
    // The empty entry must exist before loading starts, since OnLoadComplete fills only names that
    // it finds.
    otherPref[name] = nullptr;
    LoadPrefab(name);
    return;
  }
  const std::string kind = row.Text(Property::kind);
  // A character without a kind is left out altogether: no entry and no loading.
  if (kind.empty()) return;
  if (npcInfoList.contains(name)) throw std::runtime_error("there is another " + name);
  const auto info = std::make_shared<NPCInfos>(NPCInfos{.name = name,
                                                        .sex = row.Text(Property::sex),
                                                        .age = row.Text(Property::age),
                                                        .clothing = row.Text(Property::clothing),
                                                        .relationId = row.Text(Property::relation)});
  type->set_kind(*info, kind);
  npcInfoList[name] = info;
  // List and map hold the same pointer, so a template set through the map shows up in the list
  // too.
  npcPrefabList.push_back(info);
  LoadPrefab(name);
}

void AIPrefabLoad::LoadPrefab(const std::string& name) {
  if (name.empty()) return;
  Pellmora::Asset::AssetManager::Instance().LoadAssetAsync<engine::Template>(GameConfigs::GetUIPath(name),
                                                                             OnLoadComplete);
}

void AIPrefabLoad::OnLoadComplete(engine::Asset<engine::Template> loaded) {
  if (!loaded) {
    LogUtil::W("not load success");
    return;
  }
  // The asset's own name, not its path, must equal the name in the table. If a character and an
  // effect share a name, the character gets the template.
  if (const auto character = npcInfoList.find(loaded->Name()); character != npcInfoList.end())
    character->second->npc_prefab = loaded->Root();
  else if (const auto effect = otherPref.find(loaded->Name()); effect != otherPref.end())
    effect->second = loaded->Root();
}

std::string AIPrefabLoad::GetValue(const std::string& prop, const std::string& id) {
  return Row(File_Name, id).Text(prop);
}
