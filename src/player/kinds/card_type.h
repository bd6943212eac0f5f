#pragma once

#include "frame/tables/enum_names.h"

// The characters that cards bring to the resort.
GAME_ENUM(CardType, amy, fred, emir, lunessa, watson, holmes, jack_quillet, anne_varrel, brasko)
