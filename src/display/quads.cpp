/*
 * Collects flat textured shapes and draws them in few calls without changing their order. Add cuts
 * each into triangles and joins neighbours of the same texture into a run; Draw uploads
 * everything, makes one call for each run and empties the lists for the next batch. The vertex
 * layout set in the constructor must agree with both Corner and the inputs of kVertex.
 */
#include "display/quads.h"

#include <algorithm>
#include <cstddef>
#include <glm/gtc/type_ptr.hpp>

namespace display {

namespace {

// The tint is multiplied by its alpha here, as the pictures' pixels already are. A fragment shader
// passed to the constructor gets the same three outputs.
constexpr const char* kVertex = R"(
layout(location = 0) in vec3 at;
layout(location = 1) in vec3 spot;
layout(location = 2) in vec4 color;
layout(location = 3) in uint look;
uniform mat4 matrix;
out vec3 place;
out vec4 tint;
flat out uint kind;
void main() {
  gl_Position = matrix * vec4(at, 1);
  place = spot;
  tint = vec4(color.rgb * color.a, color.a);
  kind = look;
})";

// Bit 2 keeps just the picture's alpha, as a shape for the tint to color. Bit 1 makes the tinted
// result grey. Bit 4 clears alpha last, so that with premultiplied blending the color is added
// without covering what is behind.
constexpr const char* kFragment = R"(
in vec3 place;
in vec4 tint;
flat in uint kind;
uniform sampler2DArray pictures;
out vec4 color;
void main() {
  color = texture(pictures, place);
  if ((kind & 2u) != 0u) color = vec4(color.a);
  color *= tint;
  if ((kind & 1u) != 0u) color.rgb = vec3(dot(color.rgb, vec3(0.3, 0.59, 0.11)));
  if ((kind & 4u) != 0u) color.a = 0.0;
})";

template <class T>
void FillBuffer(GLenum kind, GLuint buffer, const std::vector<T>& data) {
  glBindBuffer(kind, buffer);
  glBufferData(kind, static_cast<GLsizeiptr>(data.size() * sizeof(T)), data.data(), GL_STREAM_DRAW);
}

}  // namespace

uint32_t ToBytes(engine::Color color) {
  const auto byte = [](float part) { return static_cast<uint32_t>(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); };
  // Red is the lowest byte, so in little-endian memory the order is r, g, b, a, as input 2 reads
  // it.
  return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

Quads::Quads(const char* fragment)
    : program_(kVertex, fragment ? fragment : kFragment),
      array_(MakeGl<VertexArray>(glGenVertexArrays)),
      corner_buffer_(MakeGl<Buffer>(glGenBuffers)),
      index_buffer_(MakeGl<Buffer>(glGenBuffers)) {
  // The vertex array records the index buffer bound while it is current, so it must be bound
  // first.
  glBindVertexArray(array_);
  glBindBuffer(GL_ARRAY_BUFFER, corner_buffer_);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, index_buffer_);
  const auto from = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
  glVertexAttribPointer(0, 3, GL_FLOAT, false, sizeof(Corner), from(offsetof(Corner, at)));
  glVertexAttribPointer(1, 3, GL_FLOAT, false, sizeof(Corner), from(offsetof(Corner, spot)));
  glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, true, sizeof(Corner), from(offsetof(Corner, color)));
  glVertexAttribIPointer(3, 1, GL_UNSIGNED_INT, sizeof(Corner), from(offsetof(Corner, look)));
  for (GLuint input = 0; input < 4; ++input) glEnableVertexAttribArray(input);
}

std::array<Quads::Corner, 4> Quads::Corners(const Spot& spot, engine::Vec3 at, engine::Vec3 right, engine::Vec3 up,
                                            engine::Color color, uint32_t look) {
  const uint32_t bytes = ToBytes(color);
  const auto& [texture, layer, low, high] = spot;
  // Goes round from the lower left. The lower corners take high.y, because the picture's rows run
  // downward.
  return {Corner{at, {low.x, high.y}, layer, bytes, look},
          {at + right, {high.x, high.y}, layer, bytes, look},
          {at + right + up, {high.x, low.y}, layer, bytes, look},
          {at + up, {low.x, low.y}, layer, bytes, look}};
}

void Quads::Add(GLuint texture, std::span<const Corner> corners) {
  if (texture == 0 || corners.size() < 3) return;
  const auto first = static_cast<uint32_t>(corners_.size());
  corners_.insert(corners_.end(), corners.begin(), corners.end());
  // A fan around the first corner: four corners give 0 1 2 and 0 2 3. This fits convex shapes.
  for (uint32_t i = 2; i < corners.size(); ++i) indices_.insert(indices_.end(), {first, first + i - 1, first + i});
  // Looks at the last run alone, to keep the order: textures A, B, A make three runs.
  if (runs_.empty() || runs_.back().texture != texture) runs_.push_back({texture, 0});
  runs_.back().end = indices_.size();
}

int Quads::Draw(const engine::Mat4& matrix) {
  if (indices_.empty()) return 0;
  program_.Use();
  glUniformMatrix4fv(program_["matrix"], 1, false, glm::value_ptr(matrix));
  glBindVertexArray(array_);
  FillBuffer(GL_ARRAY_BUFFER, corner_buffer_, corners_);
  FillBuffer(GL_ELEMENT_ARRAY_BUFFER, index_buffer_, indices_);
  glActiveTexture(GL_TEXTURE0);
  size_t from = 0;
  for (const Run& run : runs_) {
    glBindTexture(GL_TEXTURE_2D_ARRAY, run.texture);
    // The offset into the index buffer counts bytes, not indices.
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(run.end - from), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(from * sizeof(uint32_t)));
    from = run.end;
  }
  const int draws = static_cast<int>(runs_.size());
  corners_.clear();
  indices_.clear();
  runs_.clear();
  return draws;
}

}  // namespace display
