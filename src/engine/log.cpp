/*
 * Takes finished text, drops what is below the lowest level, replaces control characters and hands
 * the result first to spdlog and then to the sink, if one is set. One Log object holds the shared
 * state: the level is atomic, while the sink, the texts already reported and the failure counts
 * are guarded by its mutex. LogMissing and LogFailure let go of that mutex before they write,
 * because WriteLog takes it again.
 */
#include "engine/log.h"

#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

#include <atomic>
#include <exception>
#include <map>
#include <mutex>
#include <set>

namespace engine {

namespace {

struct Log {
  std::shared_ptr<spdlog::logger> out = spdlog::stderr_color_mt("resort");
  std::atomic<LogLevel> lowest = LogLevel::Info;
  std::mutex lock;
  std::function<void(LogLevel, std::string_view)> sink;
  std::set<std::string, std::less<>> missing;
  std::map<std::string, int> failures;

  Log() { out->set_pattern("%^%L%$ %v"); }
};

Log& TheLog() {
  static auto& log = *new Log;  // usable until the very end of the process
  return log;
}

// What comes from outside must not steer the terminal.
std::string Printable(std::string_view text) {
  std::string printable;
  printable.reserve(text.size());
  for (size_t i = 0; i < text.size(); ++i) {
    const auto c = static_cast<unsigned char>(text[i]);
    // U+0080 to U+009F are control characters too, in UTF-8 the byte C2 and then 80 to 9F. Such a
    // pair becomes a single '?', so its second byte is skipped below.
    const bool two = text.substr(i, 2) >= "\xC2\x80" && text.substr(i, 2) <= "\xC2\x9F";
    if ((c < ' ' && c != '\n' && c != '\t') || c == 0x7F || two)
      printable += c == '\r' ? ' ' : '?';
    else
      printable += text[i];
    if (two) ++i;
  }
  return printable;
}

}  // namespace

void WriteLog(LogLevel level, std::string_view written) {
  Log& log = TheLog();
  if (level < log.lowest) return;
  const std::string text = Printable(written);
  // Indexed by LogLevel, so the order has to match that enum.
  static constexpr spdlog::level::level_enum kLevels[] = {spdlog::level::info, spdlog::level::warn, spdlog::level::err,
                                                          spdlog::level::off};
  log.out->log(kLevels[static_cast<int>(level)], text);
  // Copied under the lock but called outside it, so that a sink may log or replace itself without
  // a deadlock.
  std::function<void(LogLevel, std::string_view)> sink;
  {
    std::lock_guard hold(log.lock);
    sink = log.sink;
  }
  if (sink) sink(level, text);
}

void SetLogLevel(LogLevel lowest) { TheLog().lowest = lowest; }

void SetLogSink(std::function<void(LogLevel, std::string_view)> sink) {
  std::lock_guard hold(TheLog().lock);
  TheLog().sink = std::move(sink);
}

void LogMissing(std::string_view text) {
  {
    std::lock_guard hold(TheLog().lock);
    if (!TheLog().missing.emplace(text).second) return;
  }
  WriteLog(LogLevel::Warning, text);
}

void LogFailure(const std::string& where) {
  std::string text = where + ": ";
  try {
    // Throws the current exception again to learn its type. Outside a catch block this would end
    // the process.
    throw;
  } catch (const std::exception& error) {
    text += error.what();
  } catch (...) {
    text += "failed";
  }
  int times = 0;
  {
    std::lock_guard hold(TheLog().lock);
    times = ++TheLog().failures[text];
  }
  // Takes off trailing zeros: 100 becomes 1 and is written, 20 becomes 2 and is not.
  int round = times;
  while (round % 10 == 0) round /= 10;
  if (round == 1) LogError("{}{}", text, times > 1 ? fmt::format(" ({} times)", times) : "");
}

}  // namespace engine
