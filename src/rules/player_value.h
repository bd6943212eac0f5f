#pragma once

// Keys of what the server keeps of a player and tells the client, one text each.
namespace player_value {

inline constexpr const char* kAvatar = "0";
inline constexpr const char* kLesson = "3";  // how many are behind him
inline constexpr const char* kAwayManager = "42";
inline constexpr const char* kAdManager = "43";
inline constexpr const char* kBuildManager = "44";
inline constexpr const char* kHornUsed = "57";   // guests called since it was full
inline constexpr const char* kHornBoost = "58";  // when it was refilled for diamonds, a time
inline constexpr const char* kTurn = "turn";     // names the login whose game was heard last

}  // namespace player_value

// Types of the lists of what he was given.
namespace gift_type {

inline constexpr const char* kCardBoxes = "42";
inline constexpr const char* kManagers = "43";
inline constexpr const char* kPacks = "44";

}  // namespace gift_type
