/*
 * Lists the picture and its colour as fields that content can set.
 */
#include "engine/drawing/sprite_renderer.h"

#include "engine/fields.h"

namespace engine {

ENGINE_COMPONENT(SpriteRenderer);

void SpriteRenderer::Fields(engine::Fields& f) {
  f("sprite", sprite_);
  f("color", color_);
}

}  // namespace engine
