/*
 * Hires or dismisses staff in a built area, a pair at a time, so that both shifts change together.
 */
#include <algorithm>

#include "rules/staff_places.h"
#include "server/requests/requests.h"

namespace server {
namespace {

int StaffedTables(const Rules& rules, const Region& region) {
  return static_cast<int>(std::count_if(region.facilities.begin(), region.facilities.end(), [&](const auto& facility) {
    return IsStaffedTable(rules.FacilityLevel(region.id, facility.first, facility.second));
  }));
}

// One more, or one less, on each shift.
void ChangeStaff(Call& call) {
  const Rules& rules = call.world.rules;
  const bool hire = call.Number(1, 0, 1) == 0;
  Region& region = call.BuiltRegion(2);
  if (hire) {
    // The fuller shift decides: with 3 places, shifts of 2 may grow to 3, and then no further.
    const int places = StaffWithWork(rules.Area(region.id), StaffedTables(rules, region));
    if (std::max(region.day_staff, region.night_staff) >= places) throw Refusal("no place for more staff");
    // Twice the price, as one is hired for each shift.
    call.PayCash(2 * call.world.tables["SceneAreaStaffSpecies"].Get(region.staff_kind).Float("employ_price"));
    // Counted only once the price has been paid.
    call.Count(Deed::kHire);
  } else if (std::min(region.day_staff, region.night_staff) < 2) {
    throw Refusal("last one of the shift");
  }
  region.day_staff += hire ? 1 : -1;
  region.night_staff += hire ? 1 : -1;
  call.Send(Id::Net_updateEmploy, 0, region.id, 0, region.day_staff, region.night_staff);
  call.SendMapValues();
}

constexpr Answer kAnswers[] = {{Id::Net_employ, ChangeStaff}};

}  // namespace

const Feature kStaff{.answers = kAnswers};

}  // namespace server
