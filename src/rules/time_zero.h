#pragma once

#include <chrono>

// Every time that client and server tell each other is a number of seconds since then.
inline constexpr std::chrono::sys_days kTimeZero = std::chrono::year(2010) / 1 / 1;
