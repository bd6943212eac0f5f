#pragma once

#include "frame/tables/enum_names.h"

// Where the guided lesson goes on after a restart.
GAME_ENUM(SavePoint, None, EmployDealer, EmployChef, ParkPlace, Finish, Roulette, FirstBuy)
