#pragma once

#include "frame/tables/enum_names.h"

// How a region earns.
GAME_ENUM(RegionEarnType, None, FixTime, Immediate, Mixed, Accumulate, SecurityCollectOne, SecuritySettleDone)
