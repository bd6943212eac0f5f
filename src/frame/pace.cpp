/*
 * Holds one entry for each living Standstill; the time scale is 0 until the list is empty.
 */
#include "frame/pace.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <vector>

#include "engine/clock.h"
#include "engine/log.h"

namespace {

std::vector<const char*> reasons;

void Apply() {
  engine::Time::SetScale(reasons.empty() ? 1 : 0);
  engine::LogInfo("the world {}", reasons.empty() ? "runs" : fmt::format("waits for {}", fmt::join(reasons, ", ")));
}

}  // namespace

Standstill::Standstill(const char* why) : why_(why) {
  reasons.push_back(why);
  Apply();
}

Standstill::~Standstill() {
  // Removes a single entry, so two holders with the same reason count separately.
  reasons.erase(std::ranges::find(reasons, why_));
  Apply();
}
