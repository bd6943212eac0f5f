#pragma once

#include "frame/tables/enum_names.h"

// Timed buffs that the server keeps.
GAME_ENUM(BuffefID, DoubleIncome = 1, EverydayDiamondFree = 4, ReserveGift = 10)
