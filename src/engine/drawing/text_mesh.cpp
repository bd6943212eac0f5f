/*
 * Lists text, colour and line height as fields that content can set.
 */
#include "engine/drawing/text_mesh.h"

#include "engine/fields.h"

namespace engine {

ENGINE_COMPONENT(TextMesh);

void TextMesh::Fields(engine::Fields& f) {
  f("text", text_);
  f("color", color_);
  f("size", size_);
}

}  // namespace engine
