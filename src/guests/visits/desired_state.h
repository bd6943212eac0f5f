#pragma once

#include "engine/object.h"
#include "frame/tables/enum_names.h"

// What a guest wants or feels.
GAME_ENUM(DesiredState, NotHappy, Happy, Hungry, WantToGamble, ChangeTheChip, DrinkCoffee, Angry, GoToVipRoom, Leave)

// As a thought over its head, for some seconds.
void ShowWish(DesiredState wish, engine::Ref<engine::Object> guest);
