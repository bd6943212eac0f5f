#pragma once

#include "frame/tables/row.h"

// A facility's row of table "SceneAreaFacilityLevel" at that level.
Row LevelRow(int listID, int lv);
