#pragma once

#include <exception>
#include <string>

#include "frame/log_util_zelb.h"

// Reads what the server sent; a record that makes no sense ends the reading with a log line. What was read before
// stays.
template <class Read>
void Guarded(const char* complaint, const Read& read) {
  try {
    read();
  } catch (const std::exception& reason) {
    LogUtil_zelb::LogSocket(std::string(complaint) + reason.what());
  }
}
