/*
 * Answers questions about the open regions of the layout and keeps their full flags. Most look-ups
 * take part of a name, so one text can stand for several regions; only SetRegionInfoBeFullOf wants
 * the whole name. Draws leave out private rooms that RegionReception lists as used.
 */
#include <algorithm>

#include "world/layout/data_manager.h"
#include "world/points/point_manager.h"
#include "world/points/region_reception.h"
#include "world/probability_util.h"

namespace {

const MapDetails::Regions& OpenRegions() { return DataManager::Instance().MapDetails.UnlockRegionInfo; }

bool Has(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

// A random open region that fits; "" when none does.
template <class Fits>
std::string Draw(Fits fits) {
  std::vector<std::string> names;
  for (const auto& region : OpenRegions())
    if (fits(*region)) names.push_back(region->RegionName);
  return ProbabilityUtil::OneOf(names);
}

}  // namespace

bool PointManager::IsOpen(std::string_view regionName) {
  return std::ranges::any_of(OpenRegions(), [&](const auto& region) { return Has(region->RegionName, regionName); });
}

std::string PointManager::GetCorrectRegionName(std::string_view rName) {
  // An empty text is contained in every name and would otherwise draw from all open regions.
  if (rName.empty()) return "";
  const bool vip_room = Has(rName, "viproom") || Has(rName, "nroom");
  // A name that fits both sorts is treated as a VIP room, so only that list is checked.
  const bool guest_room = !vip_room && Has(rName, "guest_room");
  return Draw([&](const RegionInfo& region) {
    return Has(region.RegionName, rName) && !(vip_room && RegionReception::IsVipRoomUsing(region.RegionName)) &&
           !(guest_room && RegionReception::IsGuestRoomUsing(region.RegionName));
  });
}

// Counts rooms in use as well.
int PointManager::GetVipRoomOpenCount() {
  return static_cast<int>(std::ranges::count_if(OpenRegions(), [](const auto& region) {
    return Has(region->RegionName, "nroom") || Has(region->RegionName, "viproom");
  }));
}

// Does nothing for a region that is not open.
void PointManager::SetRegionInfoBeFullOf(std::string_view regionName, bool beFullOf) {
  for (const auto& region : OpenRegions())
    if (region->RegionName == regionName) region->BeFullOf = beFullOf;
}
