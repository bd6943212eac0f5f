#pragma once

#include "frame/tables/enum_names.h"

// Kinds of characters.
GAME_ENUM(NPCType, custom, car, employee, card)
