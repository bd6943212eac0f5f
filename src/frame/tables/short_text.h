#pragma once

#include <initializer_list>
#include <string>

// Amounts of rewards: 9999, 12.3k, 1.234.56k. Further digits are dropped.
std::string ShortNumber(int value);

// Puts values in the place of {0}, {1} …
std::string FillIn(std::string text, std::initializer_list<std::string> values);
