#pragma once

#include "frame/tables/enum_names.h"

// What a step of a lesson does: column "type" of table "Tutorial".
GAME_ENUM(StepType, speak, guest, follow, look, open, choose, upgrade, hire, build, close, serve, wheel, leave, chip,
          bet_red, bet_dozen, bet_number, cards, pieces, box, raise)
