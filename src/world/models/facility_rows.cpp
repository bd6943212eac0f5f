/*
 * Looks up a facility's row by its list and level together.
 */
#include "world/models/facility_rows.h"

Row LevelRow(int listID, int lv) {
  return Row::With("SceneAreaFacilityLevel", {{"list_id", std::to_string(listID)}, {"lv", std::to_string(lv)}});
}
