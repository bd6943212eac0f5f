/*
 * Marks messages of the server connection with a prefix, at info level.
 */
#include "frame/log_util_zelb.h"

#include "engine/log.h"

void LogUtil_zelb::LogSocket(std::string_view msg) { engine::LogInfo("Socket----:{}", msg); }
