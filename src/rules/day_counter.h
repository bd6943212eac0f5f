#pragma once

// Keys of the counters that start anew every day. The server keeps them, the client shows what is left.
namespace day_counter {

inline constexpr const char* kFilms = "24";
inline constexpr const char* kFreeDiamonds = "25";
inline constexpr const char* kShares = "26";
inline constexpr const char* kFreeSpins = "27";
inline constexpr const char* kSpinsReady = "28";  // a film was watched for them
inline constexpr const char* kBoostSteps = "29";  // of the promotion
inline constexpr const char* kBoostStart = "30";  // of the last step, a time
inline constexpr const char* kBoostGift = "31";
inline constexpr const char* kVipVisits = "34";
inline constexpr const char* kHorns = "35";

// One for each map: its number is added.
inline constexpr int kPriceGaps = 32000, kPlayedToday = 33000;

}  // namespace day_counter
