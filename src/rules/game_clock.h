#pragma once

// The game has a time of day of its own. It is 11:00 when an account is made.
inline constexpr int kMinutesASecond = 2, kMinutesOfDay = 24 * 60, kFirstMinute = 11 * 60;
