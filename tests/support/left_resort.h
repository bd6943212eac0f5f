#pragma once

#include <string>

namespace support {

enum class Built { New, Half, Full };

// A player who left this map an hour ago, in the data folder of his next game. Half built: the cheaper half of the
// areas, at their third levels. Other maps of his stay as they are. Plays a game, so it needs a process of its own.
void LeaveResort(const std::string& folder, const std::string& map, Built state);

}  // namespace support
