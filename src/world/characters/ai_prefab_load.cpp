#include "world/characters/ai_prefab_load.h"

#include <algorithm>
#include <stdexcept>

#include "engine/assets/asset.h"
#include "engine/log.h"
#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"
#include "frame/log_util.h"
#include "frame/tables/cs_extensions.h"
#include "frame/tables/excel_data_helper.h"
#include "guests/npc_type.h"

using CSExtensions::StringToEnum;

namespace {

// What column "kind" means for each type of character.
struct Type {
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
  const TableData* table = ExcelDataHelper::Instance().GetTable(File_Name);
  if (!table) {
    engine::LogInfo("table null");
    return;
  }
  npcPrefabList.clear();
  npcInfoList.clear();
  otherPref.clear();
  for (const RowData& row : table->rowList)
    engine::Guard([&] { return std::string(File_Name) + " row " + row.id; }, [&] { Add(row); });
}

void AIPrefabLoad::Add(const RowData& row) {
  const auto cell = [&](const char* column) { return ExcelDataHelper::Instance().GetValue(&row, column); };
  const std::string name = cell(Property::name);
  const auto type = std::ranges::find(kTypes, cell(Property::type),
                                      [](const Type& type) { return CSExtensions::EnumToString(type.type); });
  if (type == std::end(kTypes)) {
    otherPref[name] = nullptr;
    LoadPrefab(name);
    return;
  }
  const std::string kind = cell(Property::kind);
  if (kind.empty()) return;
  if (npcInfoList.contains(name)) throw std::runtime_error("there is another " + name);
  const auto info = std::make_shared<NPCInfos>(NPCInfos{.name = name,
                                                        .sex = cell(Property::sex),
                                                        .age = cell(Property::age),
                                                        .clothing = cell(Property::clothing),
                                                        .relationId = cell(Property::relation)});
  type->set_kind(*info, kind);
  npcInfoList[name] = info;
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
  if (const auto character = npcInfoList.find(loaded->Name()); character != npcInfoList.end())
    character->second->npc_prefab = loaded->Root();
  else if (const auto effect = otherPref.find(loaded->Name()); effect != otherPref.end())
    effect->second = loaded->Root();
}

engine::Ref<engine::Object> AIPrefabLoad::GetNpcPrefab(EmployeeType employeeType) {
  const auto found = std::ranges::find(npcPrefabList, employeeType, &NPCInfos::employeeType);
  return found == npcPrefabList.end() ? nullptr : (*found)->npc_prefab;
}

std::string AIPrefabLoad::GetValue(const std::string& prop, const std::string& id) {
  ExcelDataHelper& tables = ExcelDataHelper::Instance();
  return tables.GetValue(tables.GetRow(File_Name, id), prop);
}
