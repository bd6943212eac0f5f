/*
 * Shader texts that draw meshes without vertex attributes: the vertex shaders take gl_VertexID
 * apart and fetch all else from buffer textures. The solid pair lights a mesh and colours it;
 * FLOOR adds patterns on the ground, RICH adds pictures and water. The shadow pair repeats just
 * the way to a corner's place and leaves only depth. The layouts read here are written by
 * SolidBatch and SolidBuilder, so a change to a field, a bit or a texel count has to be made on
 * both sides.
 */
#pragma once

// How meshes are drawn. Corners, things and limbs lie in buffers; an index names a thing and a corner.
namespace display {

// Bits 1, 2, 4 and 8 belong to the four suns, so these flags begin at 16. The fragment shader
// spells them as plain 16u, 32u and 64u, which must be changed along with them.
constexpr uint32_t kGreyThing = 16, kPictureThing = 32, kWaterThing = 64;  // beside the suns of Thing::look

// The low 19 bits of the index are the corner, two texels each, and the rest is the thing, five
// texels each: 1572869 is corner 5 at texel 10 and thing 3 at texel 15. The 19 must match
// kCornerBits. Shifting a normal's byte to the top and back down restores its sign. Palette
// colours start at a thing's third texel, so slot 6 is the third value of the fourth; slot 255
// means none. Only the first sun is kept apart, as the shadow map dims it alone; the others join
// the still light.
inline constexpr const char* kSolidVertex = R"(
uniform usamplerBuffer corners;
uniform usamplerBuffer things;
uniform samplerBuffer limbs;
uniform mat4 matrix;
uniform mat4 to_shadow;
uniform vec3 sun_ways[4];
uniform vec3 sun_colors[4];

out vec4 color;
out vec3 still_light;   // from everywhere
out vec3 sun_light;     // where no shadow falls
out vec3 world;
out vec3 in_shadow_map;
out vec2 face;
out vec3 glow;
flat out float shines;
flat out uint look;
flat out uint pattern;
flat out uvec4 picture;

vec4 Bytes(uint bytes) { return vec4((uvec4(bytes) >> uvec4(0, 8, 16, 24)) & 255u) / 255.0; }

void main() {
  uint id = uint(gl_VertexID);
  int thing = int(id >> 19u) * 5, corner = int(id & 0x7ffffu) * 2;
  uvec4 place = texelFetch(corners, corner), skin = texelFetch(corners, corner + 1);
  uvec4 head = texelFetch(things, thing);

  int limb = int(head.x + (place.w >> 24u)) * 3;
  mat4 rows = mat4(texelFetch(limbs, limb), texelFetch(limbs, limb + 1), texelFetch(limbs, limb + 2), vec4(0, 0, 0, 1));
  world = (vec4(uintBitsToFloat(place.xyz), 1) * rows).xyz;
  vec3 normal = vec3(ivec3(uvec3(place.w << 24u, place.w << 16u, place.w << 8u)) >> 24) / 127.0;
  normal = normalize((vec4(normal, 0) * rows).xyz);
  gl_Position = matrix * vec4(world, 1);

  color = Bytes(skin.x);
  uint slot = skin.y & 255u;
  if (slot < 12u) {
    vec4 given = Bytes(texelFetch(things, thing + 2 + int(slot / 4u))[slot % 4u]);
    if (given.a > 0.0) color.rgb = given.rgb;
  }
  color *= Bytes(head.y);
  glow = Bytes(head.z).rgb;
  vec4 more = Bytes(skin.y);
  shines = more.y;
  face = vec2(skin.z & 0xffffu, skin.z >> 16u) / 65535.0;
  look = head.w;
  pattern = skin.y >> 24u;
  picture = texelFetch(things, thing + 1);

  still_light = vec3(0);
  sun_light = vec3(0);
  for (int i = 0; i < 4; ++i) {
    if ((look >> uint(i) & 1u) == 0u) continue;
    vec3 sky = mix(vec3(dot(sun_colors[i], vec3(0.3, 0.59, 0.11))), sun_colors[i], 0.5);  // less red than the sun
    still_light += sky * vec3(0.95, 0.99, 1.1) * mix(0.42, 0.6, normal.y * 0.5 + 0.5);
    vec3 direct = sun_colors[i] * max(dot(normal, sun_ways[i]), 0.0) * 0.6;
    if (i == 0) sun_light = direct; else still_light += direct;
  }
  still_light *= more.z;
  sun_light *= more.z;
  in_shadow_map = (to_shadow * vec4(world + normal * 0.06, 1)).xyz * 0.5 + 0.5;
})";

inline constexpr const char* kSolidFragment = R"(
in vec4 color;
in vec3 still_light;
in vec3 sun_light;
in vec3 world;
in vec3 in_shadow_map;
in vec2 face;
in vec3 glow;
flat in float shines;
flat in uint look;
flat in uint pattern;
flat in uvec4 picture;
uniform sampler2DShadow shadows;
uniform sampler2D lamps;
uniform vec4 lamp_area;
uniform vec2 lamp_heights;
uniform sampler2DArray pictures;
uniform float time;
out vec4 result;

float Sunlit() {
  if (any(greaterThan(abs(in_shadow_map - 0.5), vec3(0.5)))) return 1.0;
  vec3 at = in_shadow_map - vec3(0, 0, 0.0006);
  return texture(shadows, at);
}

// A thin light line along the edges of faces that are large enough on the screen.
float Edge() {
  vec2 pixel = max(fwidth(face), vec2(1e-6));
  vec2 from_edge = min(face, 1.0 - face) / pixel;
  float large = smoothstep(10.0, 30.0, 1.0 / max(pixel.x, pixel.y));
  return (1.0 - smoothstep(0.5, 1.5, min(from_edge.x, from_edge.y))) * large;
}

#ifdef FLOOR
// Lighter or darker than 1 where a floor of pieces has its joints; each piece has a tone of its own.
float Laid(vec2 piece, float shift, float joint, float tones, float pixel) {
  vec2 at = world.xz / piece;
  at.x += shift * mod(floor(at.y), 2.0);
  vec2 cell = floor(at), edge = min(at - cell, 1.0 - at + cell) * piece;
  float tone = fract(sin(dot(mod(cell, 97.0), vec2(12.99, 78.23))) * 437.58) - 0.5;
  float near = 1.0 - smoothstep(joint, joint + pixel, min(edge.x, edge.y));
  return 1.0 + tones * tone - 0.13 * near * min(1.0, 3.0 * joint / pixel);
}

// Medallions with diamonds between them.
float Woven(float pixel) {
  vec2 at = abs(fract(world.xz / 2.4) - 0.5) * 2.4, between = 1.2 - at;
  float ring = abs(length(at) - 0.66) - 0.06, heart = length(at) - 0.26, diamond = between.x + between.y - 0.34;
  return 1.0 + 0.16 * (1.0 - smoothstep(-pixel * 0.5, pixel * 0.5, min(min(ring, heart), diamond)));
}

// Soft patches, and small tufts or stones, `dots` a share as bright.
float Grown(float patches, float dots, float pixel) {
  vec2 at = world.xz;
  float soft = sin(at.x * 0.31 + 1.7 * sin(at.y * 0.17)) * sin(at.y * 0.27 + 1.3 * sin(at.x * 0.21));
  vec2 cell = floor(at / 1.7), place = fract(sin(mod(cell, 97.0) * vec2(12.7, 31.1) + cell.yx * 4.1) * 437.58);
  float far = length((at / 1.7 - cell - 0.2 - 0.6 * place) * vec2(1.7, 1.7)) - 0.05 - 0.09 * place.x;
  return 1.0 + patches * smoothstep(-0.5, 0.5, soft) + dots * (1.0 - smoothstep(0.0, pixel, far));
}

float Pattern() {
  float pixel = max(fwidth(world.x), fwidth(world.z));
  switch (pattern) {
    case 1u: return Laid(vec2(2.4, 1.2), 0.5, 0.025, 0.06, pixel);
    case 2u: return Laid(vec2(1.3, 0.8), 0.5, 0.035, 0.16, pixel);
    case 3u: return Laid(vec2(3.6, 0.45), 0.37, 0.015, 0.13, pixel);
    case 4u: return Laid(vec2(0.9), 0.0, 0.02, 0.05, pixel);
    case 5u: return Laid(vec2(3.0), 0.0, 0.03, 0.07, pixel);
    case 6u: return Woven(pixel);
    case 7u: return Grown(0.035, -0.07, pixel);
    case 8u: return Grown(0.07, -0.12, pixel);
    case 9u: return Grown(-0.03, -0.05, pixel);
  }
  return 1.0;
}
#endif

void main() {
  vec3 light = still_light + sun_light * Sunlit();
  vec4 lamp = texture(lamps, (world.xz - lamp_area.xy) / lamp_area.zw);
  float below = lamp_heights.x + lamp.a * lamp_heights.y - world.y;
  light += lamp.rgb * max(1.05 - light, 0.0) * smoothstep(-0.9, -0.4, below) *
           (1.0 - smoothstep(4.0, 7.0, below));
  vec4 skin = color;
#ifdef FLOOR
  skin.rgb *= Pattern();
#endif
#ifdef RICH
  if ((look & 32u) != 0u) {
    vec4 corners = vec4(picture.x & 0xffffu, picture.x >> 16u, picture.y & 0xffffu, picture.y >> 16u) / 65535.0;
    vec4 drawn = texture(pictures, vec3(mix(corners.xw, corners.zy, face), float(picture.z)));
    if (drawn.a < 0.5) discard;
    skin.rgb = drawn.rgb / drawn.a * skin.rgb;
  }
  if ((look & 64u) != 0u) {
    vec2 at = world.xz + 0.9 * sin(world.zx * 0.21 + time * 0.3);
    float swell = sin(at.x * 0.09 + time * 0.2) * sin(at.y * 0.07 - time * 0.16);
    float crest = sin(at.x * 0.55 + at.y * 0.35 + time * 0.6) * sin(at.y * 0.9 - at.x * 0.3 - time * 0.45);
    skin.rgb *= 1.0 + 0.08 * swell;
    light = mix(light, vec3(dot(light, vec3(0.3, 0.59, 0.11))), 0.7);  // a red sun would make the sea green
    skin.rgb += smoothstep(0.84, 0.97, crest + 0.06 * swell) * 0.16;
  }
#endif
  vec3 shown = mix(skin.rgb * light, skin.rgb, shines) + glow * 0.6;
  shown *= 1.0 + 0.12 * Edge();
  if ((look & 16u) != 0u) shown = vec3(dot(shown, vec3(0.3, 0.59, 0.11)));
  result = vec4(shown * skin.a, skin.a);
})";

// Finds a corner's place just as kSolidVertex does, so both must change together or shadows part
// from their meshes. Here `matrix` leads into the shadow map, not to the camera's picture.
inline constexpr const char* kShadowVertex = R"(
uniform usamplerBuffer corners;
uniform usamplerBuffer things;
uniform samplerBuffer limbs;
uniform mat4 matrix;
void main() {
  uint id = uint(gl_VertexID);
  uvec4 place = texelFetch(corners, int(id & 0x7ffffu) * 2);
  int limb = int(texelFetch(things, int(id >> 19u) * 5).x + (place.w >> 24u)) * 3;
  mat4 rows = mat4(texelFetch(limbs, limb), texelFetch(limbs, limb + 1), texelFetch(limbs, limb + 2), vec4(0, 0, 0, 1));
  gl_Position = matrix * vec4((vec4(uintBitsToFloat(place.xyz), 1) * rows).xyz, 1);
})";

// Depth is written without any help from the shader, and no colour is needed. It also means that
// nothing can be cut out by a picture's alpha here.
inline constexpr const char* kShadowFragment = "void main() {}";

}  // namespace display
