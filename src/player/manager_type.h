#pragma once

#include "frame/tables/enum_names.h"

// The general managers that a player can own: row ids of table "GeneralManager".
GAME_ENUM(ManagerType, buildType = 1, adType, offlineType)
