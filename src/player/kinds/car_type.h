#pragma once

#include "frame/tables/enum_names.h"

// Kinds of vehicles.
GAME_ENUM(CarType, none, normal_car, vip_car, luxury_car, bus_car, boat, vip_helicopter, luxury_helicopter,
          loose_pulley, ufo_01, ufo_02, big_spaceship, small_spaceship, tour, vip_carriage, normal_carriage,
          luxury_cemetery, bus_carriage)
