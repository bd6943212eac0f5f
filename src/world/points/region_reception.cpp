/*
 * Keeps the lists of who is served in which region and which private rooms are taken. Adding
 * ignores what is already listed, so one removal is enough to undo it and the sizes count distinct
 * entries. VIP rooms also send a message with their number, which guest rooms do not.
 */
#include "world/points/region_reception.h"

#include <algorithm>
#include <limits>

#include "engine/log.h"
#include "frame/buses/msg_dispatcher.h"
#include "world/data_area_manager.h"
#include "world/points/point_manager.h"

std::map<std::string, RegionReception::Characters> RegionReception::receptionNpcList;
RegionReception::Names RegionReception::vipRoomUseList, RegionReception::guestRoomUseList;

namespace {

template <class List, class T>
bool Holds(const List& list, const T& one) {
  return std::ranges::find(list, one) != list.end();
}

void TellRooms() { Fire("Msg_UpdateUsedRoomNum", {RegionReception::GetVipRoomUseCount()}); }

// The area's name must contain `part` and must itself be found in the name of an open region;
// being used is checked by the whole name.
bool AnyFree(const RegionReception::Names& areas, std::string_view part, const RegionReception::Names& used) {
  return std::ranges::any_of(areas, [&](const std::string& area) {
    return PointManager::IsOpen(area) && area.find(part) != area.npos && !Holds(used, area);
  });
}

}  // namespace

void RegionReception::AddReception(const std::string& regionName, engine::Ref<engine::Object> npc) {
  if (regionName.empty()) return;
  // The local `served` hides the member map of the same name, which holds numbers of guests.
  Characters& served = receptionNpcList[regionName];
  if (!Holds(served, npc)) served.push_back(npc);
}

int RegionReception::Served(const std::string& regionName) {
  const auto known = served.find(regionName);
  // No number set for the region means no limit, hence the largest int.
  return known == served.end() ? std::numeric_limits<int>::max() : known->second;
}

// The region stays listed when its last character leaves, so a later removal there finds an empty
// list and logs no warning.
void RegionReception::ReduceReception(const std::string& regionName, engine::Ref<engine::Object> npc) {
  if (regionName.empty()) return;
  const auto served = receptionNpcList.find(regionName);
  if (served == receptionNpcList.end())
    engine::LogWarning("not reception num:{}", regionName);
  else
    std::erase(served->second, npc);
}

int RegionReception::GetReception(const std::string& regionName) {
  const auto served = receptionNpcList.find(regionName);
  return served == receptionNpcList.end() ? 0 : static_cast<int>(served->second.size());
}

bool RegionReception::IsVipRoomUsing(const std::string& regionName) { return Holds(vipRoomUseList, regionName); }

void RegionReception::AddVipRoom(const std::string& regionName) {
  // Leaves before the message, as the number has not changed.
  if (IsVipRoomUsing(regionName)) return;
  vipRoomUseList.push_back(regionName);
  TellRooms();
}

// Sends the number even if the room was not listed.
void RegionReception::ReduceVipRoom(const std::string& regionName) {
  engine::LogInfo("GetRegionName:{}", regionName);
  std::erase(vipRoomUseList, regionName);
  TellRooms();
}

bool RegionReception::VipRoomAreaCanUsing(std::string_view regionName) {
  return AnyFree(DataAreaManager::GetAllVIPAreaName(), regionName, vipRoomUseList);
}

bool RegionReception::IsGuestRoomUsing(const std::string& regionName) {
  const bool used = Holds(guestRoomUseList, regionName);
  if (used) engine::LogInfo("guest room is using:{}  true", regionName);
  return used;
}

void RegionReception::AddGuestRoom(const std::string& regionName) {
  if (!Holds(guestRoomUseList, regionName)) guestRoomUseList.push_back(regionName);
}

void RegionReception::ReduceGuestRoom(const std::string& regionName) { std::erase(guestRoomUseList, regionName); }

// Sends no message about the VIP rooms it drops.
void RegionReception::OnDispose() {
  receptionNpcList.clear();
  vipRoomUseList.clear();
  guestRoomUseList.clear();
}
