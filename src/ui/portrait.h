#pragma once

#include <string>

#include "engine/names.h"

// Shows a character of the resort on a widget, moving and in its own light: from head to foot where the widget is tall,
// else its upper half. The motion is one of AnimatKey; 0 stands. Called again, it changes what is shown.
//   ShowPortrait(Named("role"), "nan_luxury_01", AnimatKey::dance);
void ShowPortrait(Ref<Object> widget, const std::string& character, int motion = 0);
