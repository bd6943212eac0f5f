#pragma once

#include "frame/tables/row.h"
#include "player/activity_data.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "rules/activity_calendar.h"

// When the limited-time activity closes that the player has this map for, in the server's seconds; the next activity
// begins with a new map. 0 when the map was entered outside of the calendar.
inline int64_t ActivityCloses(const MapData& map) {
  const int64_t opened = Player().Activity->ActivityOpenTime;
  const ActivityDates dates = DatesOf(Row("ActivityCasino", map.ActivityID), opened);
  return dates.OpenAt(opened) ? dates.closes : 0;
}
