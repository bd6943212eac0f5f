#pragma once

#include "frame/tables/enum_names.h"

// What a tip marker over a region tells the player.
GAME_ENUM(TipsType, Null, Build, Drinks, Play, Hire, Danger, SmallGame)
