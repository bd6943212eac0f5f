#pragma once

#include <functional>

#include "engine/ref.h"
#include "ui/platform/ad_event_id.h"

namespace engine {
class Component;
}

// Shows a film; `then` follows when it was watched to its end, and goes to nobody else. It is dropped when its owner is
// gone by then. A second call within a second does nothing.
void WatchAd(AdEventId reason, engine::Ref<engine::Component> owner, std::function<void()> then);
