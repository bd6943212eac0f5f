#pragma once

#include <string>

#include "engine/names.h"

// Puts the effect of this template on a widget, or into the middle of the screen, and takes it away after so many
// seconds. Empty when there is none of that name.
Ref<Object> PlayEffect(const std::string& name, Ref<Object> widget, float seconds);
