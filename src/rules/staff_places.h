#pragma once

#include <algorithm>

// How many work in an area on each shift. The client shows it, the server hires by it.
template <class Row>
int StaffPlaces(const Row& area) {
  return area.Int("staff_max") / 2;
}

// Where each table needs somebody of its own, there is work for no more than there are tables.
template <class Row>
int StaffWithWork(const Row& area, int tables) {
  return area.Int("staff_check") == 1 ? std::min(StaffPlaces(area), tables) : StaffPlaces(area);
}

template <class Row>
bool IsStaffedTable(const Row& facility_level) {
  return facility_level.Int("table_dec") == 1;
}
