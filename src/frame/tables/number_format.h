#pragma once

#include <string>
#include <string_view>

// A number by a pattern, always with "," and ".", halves rounded away from zero:
//   "0.#" 12.34 -> 12.3     "0,0.##" 1234.5 -> 1,234.5, 5 -> 05     "#,0.0#" 6 -> 6.0     "00" 7 -> 07
// 0 is a digit that always shows, # one that shows when needed, a comma between digits parts thousands.
std::string FormatNumber(std::string_view pattern, double value);
std::string FormatNumber(std::string_view pattern, float value);

// The plain text of a number: 12.5, 1000000, 32249522
std::string FormatNumber(float value);

// A sum of money, gold or diamonds where nothing else is said: 1,234.5
std::string Sum(double value);

// An amount of cash as the main screen shows it: 9.5, 1,234.5; the earnings of a day have no decimals from 1000 on.
std::string CashText(float value, bool a_day = false);
