#pragma once

#include "frame/tables/enum_names.h"

// What a guest at a table asks a hostess for.
GAME_ENUM(BunnyServiceType, none, drinking, companion, special)
