#pragma once

#include <string>

#include "engine/names.h"

// A copy of the page, effect or figure of this name, below `parent` or at the top of the scene. Empty when there is
// none of that name.
Ref<Object> Copy(const std::string& name, Ref<Object> parent = {});
Ref<Object> Original(const std::string& name);  // of which copies are made; in no scene
