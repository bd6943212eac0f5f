#pragma once

#include "frame/tables/row.h"
#include "player/activity_data.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "rules/activity_calendar.h"

// The end of that opening of the limited-time activity for which the player has this map of it, in the server's
// seconds: its next opening begins a new map. 0 when it was entered outside of the calendar.
inline int64_t ActivityCloses(const MapData& map) {
  const int64_t opened = Player().Activity->ActivityOpenTime;
  const ActivityDates dates = DatesOf(Row("ActivityCasino", map.ActivityID), opened);
  return dates.OpenAt(opened) ? dates.closes : 0;
}
