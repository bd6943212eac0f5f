/*
 * Registers both components and names the one field of Mask.
 */
#include "engine/ui/mask.h"

namespace engine {

ENGINE_COMPONENT(Mask);
ENGINE_COMPONENT(CutOut);

void Mask::Fields(engine::Fields& f) { f("showGraphic", show_graphic_); }

}  // namespace engine
