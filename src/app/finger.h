#pragma once

#include <string>

#include "engine/names.h"

namespace app {

class Session;

// A widget by its name, as for engine::Find. `#2` is the second shown child: "Content#2/Button_buy" is the button in
// the second row of a list.
Ref<Object> Widget(const std::string& name);

// Taps a widget like a finger, which takes two frames. Returns why it can't be done; empty when it was.
std::string Tap(Session& session, const std::string& widget);

}  // namespace app
