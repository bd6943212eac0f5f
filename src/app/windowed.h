#pragma once

#include "app/options.h"

namespace app {

class Session;

// Plays in a window until it is closed, the time is up or the game quits. Headless it plays without one and only makes
// the picture that `screenshot` asks for. Returns the program's exit code.
int PlayWindowed(Session& session, const Options& options);

}  // namespace app
