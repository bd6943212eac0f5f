#pragma once

#include "frame/tables/enum_names.h"

// Kinds of guests.
GAME_ENUM(CustomType, none, normalGambler, vipGambler, luxuryGambler, guideGambler, companionGambler, changeClother,
          companionVisitTurist, vampire)
