#pragma once

#include "frame/tables/enum_names.h"

// Where an item is: placed on the map, or in the hands of the layout editor.
GAME_ENUM(ModelStateType, Null, Select, Equip)
