/*
 * Answers which areas the current map has, of which kind they are, and which a guest could visit.
 * Fill collects the names of one kind from the table rows of the player's map and keeps them in a
 * static list; the IsPlay checks and the random choice work on those lists. The lists belong to
 * one map, so OnDispose has to run before another map's areas are asked for. What is open comes
 * from PointManager and is asked anew each time.
 */
#include "world/data_area_manager.h"

#include <algorithm>

#include "frame/tables/extension_string.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "rules/area_group.h"
#include "world/points/point_manager.h"
#include "world/probability_util.h"

using Names = DataAreaManager::Names;

Names DataAreaManager::gameNameList, DataAreaManager::pokerNameList, DataAreaManager::machineNameList,
    DataAreaManager::serviceNameList, DataAreaManager::vipNameList;

namespace {

const std::string& MapId() { return Player().m_mapId; }

bool Has(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

bool Holds(const Names& names, std::string_view name) { return std::ranges::count(names, name) > 0; }

const Names& Fill(Names& names, const Names& words) {
  // A filled list is returned as it is, without a look at the map id. One that stayed empty is
  // read from the table again at the next call.
  if (!names.empty()) return names;
  for (const Row& area : Rows(DataAreaManager::File_Name, DataAreaManager::Property::scene_id, MapId())) {
    const std::string& name = area.Text(DataAreaManager::Property::area_id);
    // A word may stand anywhere in the name: "viproom" finds "viproom_2".
    const bool fits = std::ranges::any_of(words, [&](const std::string& word) { return Has(name, word); });
    if (fits && !Holds(names, name)) names.push_back(name);
  }
  return names;
}

// `group`: whether the name stands for the whole kind.
bool IsOfKind(const Names& names, std::string_view name, bool group) {
  // For a group name, one area of the kind on this map is enough. Otherwise the given name must be
  // part of an area's name: "viproom" fits "viproom_2", but "viproom_2" doesn't fit an area called
  // "viproom".
  return std::ranges::any_of(names, [&](const std::string& area) { return group || Has(area, name); });
}

// Of two services, a guest needs both when both are open, else either.
bool Used(const Names& record, std::string_view one, std::string_view other) {
  // With the restaurant open and the bar closed, a visit to the restaurant is enough; once the bar
  // opens too, the same record no longer is.
  const bool both = PointManager::IsOpen(one) && PointManager::IsOpen(other);
  return both ? Holds(record, one) && Holds(record, other) : Holds(record, one) || Holds(record, other);
}

}  // namespace

std::string DataAreaManager::GetValue(const std::string& prop, const std::string& id) {
  // Area names are looked up together with the map id, so the same name on another map isn't mixed
  // in.
  return Row::With(File_Name, {{Property::scene_id, MapId()}, {Property::area_id, id}}).Text(prop);
}

std::string DataAreaManager::GetAreaIdValueById(const std::string& id) {
  return Row(File_Name, id).Text(Property::area_id);
}

int DataAreaManager::GetCustomerNumValue(const std::string& id) { return ToInt(GetValue(Property::customer_num, id)); }

const Names& DataAreaManager::GetAllPlayGameAreaName() {
  return Fill(gameNameList, KindsOf({AreaGroup::Table, AreaGroup::Machine}));
}

const Names& DataAreaManager::GetAllPokerAreaName() { return Fill(pokerNameList, KindsOf({AreaGroup::Table})); }

const Names& DataAreaManager::GetAllMachineAreaName() { return Fill(machineNameList, KindsOf({AreaGroup::Machine})); }

const Names& DataAreaManager::GetAllServiceAreaName() {
  Names kinds = KindsOf({AreaGroup::Meal, AreaGroup::Show, AreaGroup::Leisure});
  // The service table is added by name, beside the areas of the three groups.
  kinds.push_back(RegionId::service_table);
  return Fill(serviceNameList, kinds);
}

const Names& DataAreaManager::GetAllVIPAreaName() { return Fill(vipNameList, KindsOf({AreaGroup::PrivateRoom})); }

void DataAreaManager::OnDispose() {
  for (Names* names : {&gameNameList, &pokerNameList, &machineNameList, &serviceNameList, &vipNameList}) names->clear();
}

std::string DataAreaManager::GetOnePlayGameAreaName() {
  Names open;
  for (const std::string& name : GetAllPlayGameAreaName())
    if (PointManager::IsOpen(name)) open.push_back(name);
  // The racecourse counts as a service but is never drawn here.
  for (const std::string& name : GetAllServiceAreaName())
    if (PointManager::IsOpen(name) && !Has(name, RegionId::racecourse)) open.push_back(name);
  // This area joins the draw by its fixed name when open, without coming from either list.
  if (PointManager::IsOpen(RegionId::other)) open.push_back(RegionId::other);
  return ProbabilityUtil::OneOf(open);
}

bool DataAreaManager::IsPlayGameArea(std::string_view regionName) {
  // The test runs the other way round than in IsOfKind: the given name must contain a whole area
  // name, so a mere part such as "black_jack" doesn't fit an area "black_jack_2".
  return std::ranges::any_of(GetAllPlayGameAreaName(), [&](const std::string& area) { return Has(regionName, area); });
}

bool DataAreaManager::IsPlayPokerArea(std::string_view regionName) {
  // A name with "poker" in it, "texas_poker" included, stands for all tables; "black_jack" has to
  // be found in an area's name.
  return IsOfKind(GetAllPokerAreaName(), regionName, Has(regionName, "poker"));
}

bool DataAreaManager::IsPlayMachineArea(std::string_view regionName) {
  return IsOfKind(GetAllMachineAreaName(), regionName, Has(regionName, "machine"));
}

bool DataAreaManager::IsPlayServiceArea(std::string_view regionName) {
  // Here the whole word must match, because "service_table" contains it and yet names an area of
  // its own.
  return IsOfKind(GetAllServiceAreaName(), regionName, regionName == "service");
}

bool DataAreaManager::IsPlayVipRoomArea(std::string_view regionName) {
  return IsOfKind(GetAllVIPAreaName(), regionName, Has(regionName, "vip_room"));
}

bool DataAreaManager::IsPlayAllServiceArea(const Names& recordRegionNames) {
  // Stays false when the map has none of these pairs, so a guest there never counts as having used
  // everything.
  bool all = false;
  for (const auto& [one, other] : {std::pair{RegionId::restaurant, RegionId::bar},
                                   {RegionId::bbq, RegionId::swimming_pool},
                                   {RegionId::game_area, RegionId::racecourse},
                                   {RegionId::hot_spring, RegionId::ski_resort},
                                   {RegionId::shuttle_time, RegionId::future_race}}) {
    if (GetRegionId(one).empty() && GetRegionId(other).empty()) continue;  // not on this map
    // One unfinished pair settles the answer; the pairs after it aren't looked at.
    if (!Used(recordRegionNames, one, other)) return false;
    all = true;
  }
  return all;
}
