#pragma once

#include <string>

namespace app {

class Session;

// Taps a widget, named as for FindWidget(), like a finger, which takes two frames. Returns why it can't be done; empty
// when it was.
std::string Tap(Session& session, const std::string& widget);

}  // namespace app
