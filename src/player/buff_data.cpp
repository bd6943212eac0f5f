#include "player/buff_data.h"

#include "frame/tables/extension_string.h"
#include "net/whole.h"
#include "player/global_data_manater.h"

BuffData::BuffData(std::string id, const std::string& end)
    : BuffData(std::move(id), Minus(ToInt(end), GlobalDataManater::Instance().m_curServerTime)) {}

BuffData::BuffData(std::string id, int seconds) : Id(std::move(id)), Seconds(static_cast<float>(seconds)) {}

bool BuffData::Running() const { return ToInt(Id) > 0 && Seconds > 0; }
