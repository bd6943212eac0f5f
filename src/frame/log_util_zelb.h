#pragma once

#include "frame/log_util.h"

// LogUtil with a line for each message of the server connection.
struct LogUtil_zelb : LogUtil {
  static void LogSocket(std::string_view msg);
  static void Log(std::string_view) {}
};
