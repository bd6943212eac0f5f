/*
 * Adds up the finished areas of a kind and picks the first one that can hire and the first one
 * that can dismiss. A name that is no kind's is taken as that of a single area.
 */
#include "staff/hiring/team.h"

#include <algorithm>

#include "facilities/area.h"
#include "net/whole.h"

namespace {

constexpr int kKept = 1;  // of each shift; the last one can't be dismissed

std::vector<std::string> AreasOf(const std::string& name) {
  for (const AreaKind& kind : AreaKinds())
    if (kind.name == name) return kind.areas;
  return {name};
}

}  // namespace

Team TeamOf(const std::string& name) {
  Team team;
  for (const std::string& one : AreasOf(name)) {
    const AreaEmployeeAttribute area = AreaOf(one);
    if (!area.Finished()) continue;
    const int limit = area.staffLimit, most = std::max(area.haveDayShiftSum, area.haveNightShiftSum);
    team.areaIcon = area.areaIcon;
    team.staffName = area.staffName;
    team.staffIcon = area.staff_icon;
    team.day = Plus(team.day, area.haveDayShiftSum);
    team.night = Plus(team.night, area.haveNightShiftSum);
    team.places += area.needDayShiftMaxSum;
    team.limit += limit;
    // The shifts don't serve together, so the larger one counts: 3 by day, 2 by night and 4 guests
    // each make 12.
    team.guests = Plus(team.guests, Times(most, area.customerNum));
    team.guestsMore = area.customerNum;
    const auto wage = static_cast<float>(area.DailyWage());
    team.wages += wage * static_cast<float>(Plus(area.haveDayShiftSum, area.haveNightShiftSum));
    team.wagesMore = 2 * wage;
    // Assigned, not summed, like guestsMore and wagesMore: a hire concerns one area.
    team.price = 2 * area.employPrice;
    if (!team.hireAt && most < limit) team.hireAt = area.id;
    // The smaller shift decides: 2 by day and 1 by night leave nobody to dismiss.
    if (!team.dismissAt && std::min(area.haveDayShiftSum, area.haveNightShiftSum) > kKept) team.dismissAt = area.id;
  }
  return team;
}
