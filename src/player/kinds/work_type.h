#pragma once

#include "frame/tables/enum_names.h"

// The shift that works.
GAME_ENUM(WorkType, daytime, night)
