/*
 * Registers the component and ties its two settings to field names.
 */
#include "engine/ui/fade_group.h"

namespace engine {

ENGINE_COMPONENT(FadeGroup);

void FadeGroup::Fields(engine::Fields& f) {
  f("alpha", alpha_);
  f("takesTaps", takes_taps_);
}

}  // namespace engine
