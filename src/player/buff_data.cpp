/*
 * Derives the time left from the server's clock at each call, so a buff ends without being told.
 */
#include "player/buff_data.h"

#include "frame/tables/extension_string.h"
#include "player/global_data_manater.h"

BuffData::BuffData(std::string id, int end) : Id(std::move(id)), End(end) {}

float BuffData::Seconds() const { return static_cast<float>(Player().GetSecondsToFinishTime(End)); }

bool BuffData::Running() const { return ToInt(Id) > 0 && Seconds() > 0; }
