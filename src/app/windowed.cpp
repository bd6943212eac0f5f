#include "app/windowed.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "app/headless.h"
#include "app/session.h"
#include "app/tour.h"
#include "display/display.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/outside.h"
#include "net/local_clock.h"
#include "ui/platform/ad_manager.h"

namespace app {

namespace {

constexpr double kLongestStall = 0.1;  // seconds; after a longer one the game goes on where it was
constexpr double kSlowest = 1.25;      // seconds; some desktops take one for each picture of a covered window
constexpr double kAsleep = 5;          // seconds without a frame: the computer was, or the program was stopped
constexpr double kLongestStep = 1 / 25.;
constexpr int kLongestAnswer = 100;  // milliseconds that a sped-up game waits for the server

display::Display::Settings SettingsFor(const Options& options) {
  const auto [width, height] = options.size.empty() ? std::pair(0, 0) : ParseSize(options.size);
  return {options.ads ? "度假村大亨" : "Resort Tycoon", width, height, options.headless};
}

// Long times in even steps, lest somebody walks through a wall.
void Pass(Session& session, double seconds) {
  const double steps = std::ceil(seconds / kLongestStep);
  for (int step = 0; step < steps && session.Running(); ++step) session.Frame(static_cast<float>(seconds / steps));
}

void PlayOnScreen(Session& session, const Options& options, display::Display& display) {
  Tour tour(session, options);
  double last = LocalClock::Uptime(), slow = 0;
  while (session.Running() && (options.seconds == 0 || engine::Time::Real() < options.seconds)) {
    display.TakeInput();
    if (options.speed > 1 && engine::Outside::Due()) engine::Outside::WaitUntilNothingDue(kLongestAnswer);
    const double now = LocalClock::Uptime(), passed = now - std::exchange(last, now);
    if (passed > kAsleep) {
      session.Sleep(passed);
      engine::Engine::Pause(true);
      engine::Engine::Pause(false);
    }
    // Where pictures take long again and again, with shorter ones in between, the game keeps its pace.
    const double longest = options.speed > 1 ? kLongestStall : std::clamp(slow, kLongestStall, kSlowest);
    slow = std::max(passed, 0.98 * slow);
    Pass(session, std::min(passed, longest) * options.speed);
    tour.Go();
    display.Draw();
  }
}

}  // namespace

int PlayWindowed(Session& session, const Options& options) {
  display::Display display(SettingsFor(options));
  AdManager::Copy = display::Display::Copy;
  AdManager::Browse = display::Display::Browse;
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
