#pragma once

#include <string>
#include <utility>
#include <vector>

class Widgets;

// Fills the list "Departed" of a page: which staff left, by region id. Returns how many of its rows stay empty.
int ListDeparted(const Widgets& page, const std::vector<std::pair<std::string, int>>& departed);
