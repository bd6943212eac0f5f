#pragma once

#include "frame/tables/enum_names.h"

// What an item is for: column "type" of table "Model".
GAME_ENUM(ModelType, Interactive = 1, Ornament, Basic, Table, Chair)
