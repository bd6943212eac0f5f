#pragma once

#include "frame/tables/enum_names.h"

// What stands on a region that is not finished yet; Null: nothing.
GAME_ENUM(RegionBuildType, Null, CanNotBuild, CanBuild, Building)
