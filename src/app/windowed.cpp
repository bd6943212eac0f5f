#include "app/windowed.h"

#include <algorithm>
#include <chrono>
#include <cstdio>

#include "app/headless.h"
#include "app/session.h"
#include "display/display.h"
#include "engine/clock.h"

namespace app {

namespace {

using Clock = std::chrono::steady_clock;

constexpr double kLongestFrame = 0.1;  // seconds; after a longer stall the game goes on where it was

display::Display::Settings SettingsFor(const Options& options) {
  const auto [width, height] = ParseSize(options.size);
  return {"度假村大亨", width, height, options.headless};
}

void PlayOnScreen(Session& session, const Options& options, display::Display& display) {
  const double speed = options.speed > 0 ? options.speed : 1;
  auto last = Clock::now();
  while (session.Running() && (options.seconds == 0 || engine::Time::Real() < options.seconds)) {
    display.TakeInput();
    const auto now = Clock::now();
    const double passed = std::chrono::duration<double>(now - std::exchange(last, now)).count();
    session.Frame(static_cast<float>(std::min(passed, kLongestFrame) * speed));
    display.Draw();
  }
}

}  // namespace

int PlayWindowed(Session& session, const Options& options) {
  display::Display display(SettingsFor(options));
  int code = 0;
  if (options.headless) {
    code = PlayHeadless(session, options);
  } else {
    PlayOnScreen(session, options, display);
  }
  if (!options.screenshot.empty()) display.SavePicture(options.screenshot);
  return code;
}

}  // namespace app
