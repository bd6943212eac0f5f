#pragma once

#include <string>

#include "tools/plan/site.h"

namespace plan {

std::string LayoutText(const Site& site, const Tables& tables);
std::string SceneText(const Site& site, const Tables& tables);

// An animator with this controller; while there is no such file, with one state for each number.
std::string AnimatorTag(const std::string& controller, const Tables& tables);

}  // namespace plan
