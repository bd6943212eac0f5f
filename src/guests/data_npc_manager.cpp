/*
 * Picks a guest's next destination by weighted draw. Init copies the current map's rows into
 * weights, and the choices read them from there. A choice narrows a list of kinds step by step:
 * Open and OpenBeside drop what is closed or where the guest already is, Wanted drops what its
 * state gives no weight, and Choose draws from the rest. Some results are groups such as
 * "service", which GetArea then turns into an area.
 */
#include "guests/data_npc_manager.h"

#include <algorithm>

#include "engine/log.h"
#include "frame/tables/excel_data_helper.h"
#include "frame/tables/extension_string.h"
#include "player/global_data_manater.h"
#include "rules/area_group.h"
#include "world/points/point_manager.h"
#include "world/points/region_reception.h"
#include "world/probability_util.h"

using Names = DataNPCManager::Names;

// The states count from 1 to 5, so they index this directly and slot 0 stays empty.
std::array<DataNPCManager::Weights, 6> DataNPCManager::weights;

namespace {

const Names kTables = KindsOf({AreaGroup::Table}), kMachines = KindsOf({AreaGroup::Machine});
const Names kVipRooms = KindsOf({AreaGroup::PrivateRoom}), kMeals = KindsOf({AreaGroup::Meal});
const Names kShows = KindsOf({AreaGroup::Show}), kLeisure = KindsOf({AreaGroup::Leisure});

Names operator+(Names one, const Names& other) {
  one.insert(one.end(), other.begin(), other.end());
  return one;
}

Names Open(Names kinds) {
  std::erase_if(kinds, [](const std::string& kind) { return !PointManager::IsOpen(kind); });
  return kinds;
}

// A kind counts as present when its name occurs anywhere within the region's name, so a numbered
// region rules out its whole kind.
Names OpenBeside(std::string_view present, Names kinds) {
  std::erase_if(kinds, [&](const std::string& kind) { return present.find(kind) != present.npos; });
  return Open(std::move(kinds));
}

bool AnyOpen(const Names& kinds) { return std::ranges::any_of(kinds, PointManager::IsOpen); }

}  // namespace

void DataNPCManager::Init() {
  // Clearing first matters because emplace keeps a value that is already there: without it the
  // former map's weights would win, and a state without a row would keep them.
  weights = {};
  ExcelDataHelper& tables = ExcelDataHelper::Instance();
  const std::string& map = Player().m_mapId;
  for (const EnumName& state : EnumNames<CustomId>()) {
    const RowData* row = tables.GetRow(File_Name, {"scene_id", map, "guest_type", std::string(state.name)});
    if (!row) {
      engine::LogWarning("{}: map {} has no row {}", File_Name, map, state.name);
      continue;
    }
    for (size_t i = 0; i < row->keyList.size(); ++i) weights[state.value].emplace(row->keyList[i], row->valueList[i]);
  }
}

std::string DataNPCManager::Choose(CustomId state, const Names& columns) {
  // The empty list is caught here, so callers may filter down to nothing and pass on the result.
  return columns.empty() ? "" : ProbabilityUtil::GetRegionByProbability(columns, Row(state));
}

// Only whole numbers count here.
Names DataNPCManager::Wanted(Names kinds, CustomId state) {
  // A kind goes when the row has no such column or its number is below 1, so a cell of 0 shuts it
  // out for this state.
  std::erase_if(kinds, [&row = Row(state)](const std::string& kind) {
    const auto weight = row.find(kind);
    return weight == row.end() || ToInt(weight->second) < 1;
  });
  return kinds;
}

std::string DataNPCManager::GetFirstTrip(CustomId state) {
  // chip_room is added without asking whether it is open, so this list is never empty.
  return Choose(state, Open({"street_area"}) + Names{"chip_room"});
}

std::string DataNPCManager::GetOriginArea(CustomId state) {
  Names groups;
  if (AnyOpen(kTables)) groups.push_back("poker");
  if (AnyOpen(kMachines)) groups.push_back("machine");
  if (AnyOpen(kMeals + kLeisure)) groups.push_back("service");
  if (AnyOpen(kVipRooms)) groups.push_back("vip_room");
  return Choose(state, Wanted(std::move(groups), state));
}

std::string DataNPCManager::GetArea(std::string_view regionName, std::string_view group, CustomId state) {
  if (regionName.empty() || group.empty()) return "";
  if (group == "machine") return GetMachineArea(regionName, state);
  if (group == "service") return GetServiceArea(regionName, state);
  if (group == "vip_room") return GetVipRoomArea(regionName, state);
  // Every group not named above ends up at the tables, "poker" among them.
  return GetPokerArea(regionName, state);
}

std::string DataNPCManager::GetPokerArea(std::string_view regionName, CustomId state) {
  // The guest's state decides which tables stay in the list, but the draw among them uses the
  // weights of original.
  return Choose(CustomId::original, Wanted(OpenBeside(regionName, kTables), state));
}

std::string DataNPCManager::GetMachineArea(std::string_view regionName, CustomId state) {
  return Choose(state, Wanted(OpenBeside(regionName, kMachines), state));
}

std::string DataNPCManager::GetServiceArea(std::string_view regionName, CustomId state) {
  return Choose(state, Wanted(OpenBeside(regionName, kMeals + kShows + kLeisure), state));
}

std::string DataNPCManager::GetVipRoomArea(std::string_view regionName, CustomId state) {
  Names rooms = Wanted(OpenBeside(regionName, kVipRooms), state);
  std::erase_if(rooms, [](const std::string& kind) { return !RegionReception::VipRoomAreaCanUsing(kind); });
  return Choose(CustomId::couples, rooms);
}

std::string DataNPCManager::GetNextServiceArea(std::string_view regionName, const Names& used) {
  Names areas = OpenBeside(regionName, kMeals + kLeisure);
  std::erase_if(areas, [&](const std::string& kind) { return std::ranges::count(used, kind) > 0; });
  return Choose(CustomId::playedPoker, Wanted(std::move(areas), CustomId::playedPoker));
}

std::string DataNPCManager::GetLeaveFromPoker(CustomId state) {
  // Names a group, for GetArea to resolve; with neither open the list is empty and the result is
  // "".
  return Choose(state, Open({"machine"}) + (AnyOpen(kMeals) ? Names{"service"} : Names{}));
}

std::string DataNPCManager::GetLeaveFromVIP(CustomId state) {
  return AnyOpen(kMeals) ? Choose(state, {"service"}) : "";
}

std::string DataNPCManager::GetPokerArea() { return Choose(CustomId::original, Open(kTables)); }

std::string DataNPCManager::GetServiceArea() { return Choose(CustomId::playedPoker, Open(kShows + kLeisure)); }

std::string DataNPCManager::GetVipRoomArea() { return Choose(CustomId::couples, Open(kVipRooms)); }

int DataNPCManager::Number(CustomId state, const char* column) {
  const auto cell = Row(state).find(column);
  // A missing row or column gives 0 rather than an error.
  return cell == Row(state).end() ? 0 : ToInt(cell->second);
}
