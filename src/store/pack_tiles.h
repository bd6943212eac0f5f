#pragma once

#include <string_view>

#include "ui/widgets.h"

// Fill a list with the packs on sale, one tile each.
void ListDiamondPacks(const Widgets& page, std::string_view list);  // for real money
void ListGoldPacks(const Widgets& page, std::string_view list);     // for diamonds
