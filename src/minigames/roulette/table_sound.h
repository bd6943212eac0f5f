#pragma once

#include "frame/sound/audio_mannager.h"

// The sounds of the main game are silent while somebody sits at the roulette; these are the table's own.
inline void PlayTableSound(const char* name) { AudioMannager::Instance().PlaySound(name, false); }
