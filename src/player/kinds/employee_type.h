#pragma once

#include "frame/tables/enum_names.h"

// Kinds of staff.
GAME_ENUM(EmployeeType, none, bunnyGirl, dealer, chipMember, chef, bartender, lobbyManager, lifeguard, horseracing,
          announcer, electronic, pianist, hotSpring, skiResort, shuttleTime)
