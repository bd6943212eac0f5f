#pragma once

#include "frame/tables/enum_names.h"

// Keys of the event bus, by member name.
GAME_ENUM(EmployEvent, on_employ, on_dismissal, call_service, get_diamond)
