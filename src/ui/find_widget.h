#pragma once

#include <string>

#include "engine/names.h"

// A widget by its name, as for engine::Find. `#2` is the second shown child: "Content#2/Button_buy" is the button in
// the second row of a list.
Ref<Object> FindWidget(const std::string& name);
