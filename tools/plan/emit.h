/*
 * Turns a built site and the tables into layout or scene text.
 */
#pragma once

#include <string>

#include "tools/plan/site.h"

namespace plan {

std::string LayoutText(const Site& site, const Tables& tables);
std::string SceneText(const Site& site, const Tables& tables);

}  // namespace plan
