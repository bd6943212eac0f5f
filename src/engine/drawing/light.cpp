/*
 * Makes Light available to content by its name and lists the fields that content may set.
 */
#include "engine/drawing/light.h"

#include "engine/fields.h"

namespace engine {

ENGINE_COMPONENT(Light);

void Light::Fields(engine::Fields& f) {
  f("kind", kind_);
  f("color", color_);
  f("intensity", intensity_);
  f("range", range_);
  f("layers", layers_);
}

}  // namespace engine
