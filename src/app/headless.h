#pragma once

#include "app/options.h"

namespace app {

class Session;

// Plays without a window until the time is up or the game quits. Writes a line for each hour of the game's day.
// Returns the program's exit code: not 0, with the reason in one line, when the game never got into a map.
int PlayHeadless(Session& session, const Options& options);

}  // namespace app
