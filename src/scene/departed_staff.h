#pragma once

#include <map>
#include <string>

class Widgets;

// Fills the list "Departed" of a page: which staff left, by region id.
void ListDeparted(const Widgets& page, const std::map<std::string, int>& departed);
