#pragma once

#include <string>

// What the windows that follow a download show.
struct DownloadProgress {
  float current, total;  // MiB; current is never more than total
  int speed;             // KiB a second

  // From the arguments of "Msg_DownloadProgress" as texts.
  DownloadProgress(const std::string& current, const std::string& total, int speed);

  std::string Text() const;  // "1.5M/s(3.20M / 10.00M)"
  float Part() const { return total > 0 ? current / total : 0; }
  static std::string SpeedText(int speed);  // "1.5M/s", "900kb/s"
};
