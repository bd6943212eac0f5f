/*
 * Turns the texts of a progress message into numbers and a line to show.
 */
#include "frame/updates/download_progress.h"

#include <fmt/format.h>

#include <algorithm>

#include "frame/tables/extension_string.h"

// Received bytes may exceed the listed total, so current is capped and Part stays at 1 or below.
DownloadProgress::DownloadProgress(const std::string& current_text, const std::string& total_text, int speed_now)
    : current(std::min(ToFloat(current_text), ToFloat(total_text))), total(ToFloat(total_text)), speed(speed_now) {}

std::string DownloadProgress::Text() const {
  return fmt::format("{}({:.2f}M / {:.2f}M)", SpeedText(speed), current, total);
}

std::string DownloadProgress::SpeedText(int speed) {
  // 1536 becomes 1.5M/s, while 1023 is still 1023kb/s.
  return speed > 1023 ? fmt::format("{:.1f}M/s", static_cast<float>(speed) / 1024) : fmt::format("{}kb/s", speed);
}
