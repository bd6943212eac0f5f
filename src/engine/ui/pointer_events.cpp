/*
 * Registers the component and empties its three handler lists together.
 */
#include "engine/ui/pointer_events.h"

namespace engine {

ENGINE_COMPONENT(PointerEvents);

void PointerEvents::Clear() {
  for (auto* calls : {&down_, &click_, &drag_}) calls->Clear();
}

}  // namespace engine
