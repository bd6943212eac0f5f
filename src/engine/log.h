#pragma once

#include <fmt/format.h>

#include <functional>
#include <string>
#include <string_view>

namespace engine {

enum class LogLevel { Info, Warning, Error, None };

// The engine log, callable from any thread. Written to the standard error stream.
void WriteLog(LogLevel level, std::string_view text);
void SetLogLevel(LogLevel lowest);
// Also hands every line that is written to `sink`; an empty one ends that.
void SetLogSink(std::function<void(LogLevel, std::string_view)> sink);

template <class... Args>
void LogInfo(fmt::format_string<Args...> text, Args&&... args) {
  WriteLog(LogLevel::Info, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args>
void LogWarning(fmt::format_string<Args...> text, Args&&... args) {
  WriteLog(LogLevel::Warning, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args>
void LogError(fmt::format_string<Args...> text, Args&&... args) {
  WriteLog(LogLevel::Error, fmt::format(text, std::forward<Args>(args)...));
}
// For things that are missing and asked for again and again: each text is written once a run.
void LogMissing(std::string_view text);

// Logs the exception that is being caught, as "<where>: <reason>". What fails again and again is written the first, the
// tenth, the hundredth time …
void LogFailure(const std::string& where);

// Runs `call`; what it throws is logged and goes no further. True when nothing was thrown.
template <class Where, class Call>
bool Guard(Where where, Call&& call) {
  try {
    call();
    return true;
  } catch (...) {
    LogFailure(where());
    return false;
  }
}

}  // namespace engine
