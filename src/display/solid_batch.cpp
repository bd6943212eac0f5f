/*
 * Turns the meshes in view into one index buffer, rebuilt for each camera. Gather writes a Thing
 * and its matrices for every mesh that may matter, then puts the indices of its parts in order of
 * kind, so that each pass is a single draw call over a stretch of them. Shadows, solids, floors
 * and see-through parts can therefore be drawn only after Gather, and show what it last gathered.
 * The corners themselves stay in Solids; an index merely joins a corner's number with a thing's.
 */
#include "display/solid_batch.h"

#include <algorithm>
#include <cmath>

#include "display/solid_shader.h"

namespace display {

using engine::Color;
using engine::Mat4;
using engine::MeshRenderer;
using engine::Object;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float kTower = 30;          // metres; what is larger tells nothing of where the ground is
constexpr float kDarkWater = 0.75f;   // of its colour, at night
constexpr float kShadowReach = 2.5f;  // times its radius, a thing out of sight may throw its shadow into the picture

// Looks at the object first and then upwards, so the nearest animator wins; null if there is none.
const engine::Animator* AnimatorOf(const Object& object) {
  for (const Object* at = &object; at; at = at->Parent().Get())
    if (const engine::Animator* animator = at->Get<engine::Animator>().Get()) return animator;
  return nullptr;
}

Mat4 Placed(Vec3 at, Vec3 degrees) {
  Mat4 matrix = glm::mat4_cast(engine::FromEuler(degrees));
  matrix[3] = engine::Vec4(at, 1);
  return matrix;
}

// Packs two shares from 0 to 1 into 16 bits each, x in the lower half: 0.5 becomes 32768, 1
// becomes 65535. Nothing is clamped, so a larger x would spill into y.
uint32_t Shares(Vec2 place) {
  const auto half = [](float share) { return static_cast<uint32_t>(share * 65535 + 0.5f); };
  return half(place.x) | half(place.y) << 16;
}

}  // namespace

SolidBatch::SolidBatch()
    : array_(MakeGl<VertexArray>(glGenVertexArrays)),
      index_buffer_(MakeGl<Buffer>(glGenBuffers)),
      thing_buffer_(GL_RGBA32UI),
      limb_buffer_(GL_RGBA32F) {
  // The vertex array remembers this index buffer, so binding the array is enough later on. It has
  // no attributes, as the shader fetches corners by itself.
  glBindVertexArray(array_);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, index_buffer_);
}

void SolidBatch::Gather(const View& view, const Lights& lights, Stock& stock) {
  things_.clear();
  limbs_.clear();
  indices_.clear();
  floors_.clear();
  flat_.clear();
  clear_.clear();
  // Reversed limits, so that the first mesh sets both. If no mesh smaller than kTower is met, they
  // stay reversed.
  low_ = 1e9f;
  high_ = -1e9f;
  for (const MeshRenderer* renderer : MeshRenderer::Live()) {
    const Object& object = *renderer->object();
    // Meshes beyond kMostThings are left out, because a thing's number has to fit in the index
    // bits above the corner's.
    if (!renderer->GetMesh() || !view.Shows(object) || things_.size() == Solids::kMostThings) continue;
    const Solids::Solid& solid = solids_.Find(renderer->GetMesh());
    if (!Reaches(view, object, solid)) continue;
    Thing& thing = things_.emplace_back();
    // Taken before Add appends this mesh's matrices: with 6 rows there already, its first matrix
    // is number 2.
    thing.limbs = static_cast<uint32_t>(limbs_.size() / 3);
    thing.look = lights.SunsOn(object.Layer());
    SetPalette(thing, renderer->Colors());
    if (const auto& given = renderer->GivenMaterials(); !given.empty() && given.front())
      SetMaterial(thing, *given.front(), stock);
    Add(object, solid, view);
  }
  AddLaterParts();
  Upload();
}

// Whether it, or its shadow, may be in the picture.
bool SolidBatch::Reaches(const View& view, const Object& object, const Solids::Solid& solid) {
  const Vec3 scale = glm::abs(object.Scale());
  // The largest scale keeps the sphere around the whole mesh: radius 2 at scale (1, 3, 1) gives 6,
  // and the view is asked about 15. At height 4 such a mesh widens the limits to -2 and 10.
  const float radius = solid.radius * std::max({scale.x, scale.y, scale.z});
  const Vec3 center = object.ToWorld(solid.center);
  if (!view.Sees(center, radius * kShadowReach)) return false;
  if (radius < kTower) {
    low_ = std::min(low_, center.y - radius);
    high_ = std::max(high_, center.y + radius);
  }
  return true;
}

void SolidBatch::Add(const Object& object, const Solids::Solid& solid, const View& view) {
  const auto number = static_cast<uint32_t>(things_.size() - 1);
  const Mat4 matrix = object.Matrix();
  AddLimbs(object, matrix, solid);
  const Thing& thing = things_.back();
  // Only the rich program knows pictures and water, so such a thing goes there with all its parts,
  // as does one whose colour isn't opaque.
  const bool all_clear = thing.color >> 24 < 255 || (thing.look & (kPictureThing | kWaterThing));
  for (const Solids::Part& part : solid.parts) {
    const Vec3 center = matrix * engine::Vec4(part.center, 1);
    if (solid.parts.size() > 2 && !view.Sees(center, part.radius * kShadowReach)) continue;
    if (part.kind == Solids::Kind::Clear || all_clear) {
      // The pointer to the part holds until Solids::EndFrame, which may drop all meshes; the lists
      // must not be used after that.
      clear_.push_back({view.Depth(center), number, &part});
    } else if (part.kind != Solids::Kind::Casts) {
      (part.kind == Solids::Kind::Floor ? floors_ : flat_).push_back({0, number, &part});
    } else {
      AddPart(part, number);
    }
  }
}

// Behind plain solids: those with a pattern, what lies flat on the ground, then what can be seen through, from back to
// front.
void SolidBatch::AddLaterParts() {
  // The marks cut the indices into stretches. With 300 plain, 60 floor, 30 flat and 90 clear ones
  // they are 300, 360 and 390: shadows take 0 to 360, solids 0 to 300, floors 300 to 390, clear
  // ones 390 to 480. Moving a kind changes which passes draw it.
  plain_ = indices_.size();
  for (const Later& floor : floors_) AddPart(*floor.part, floor.thing);
  casts_ = indices_.size();
  for (const Later& flat : flat_) AddPart(*flat.part, flat.thing);
  solid_ = indices_.size();
  std::sort(clear_.begin(), clear_.end(), [](const Later& a, const Later& b) { return a.depth > b.depth; });
  for (const Later& clear : clear_) AddPart(*clear.part, clear.thing);
}

void SolidBatch::Upload() {
  thing_buffer_.Fill(things_);
  limb_buffer_.Fill(limbs_);
  glBindVertexArray(array_);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices_.size() * sizeof(uint32_t)), indices_.data(),
               GL_STREAM_DRAW);
}

void SolidBatch::AddPart(const Solids::Part& part, uint32_t thing) {
  const size_t first = indices_.size(), count = part.corners.size();
  indices_.resize(first + count);
  uint32_t* to = indices_.data() + first;
  const uint32_t* from = part.corners.data();
  // The shader takes this apart again. With 19 corner bits, corner 5 of thing 3 becomes 3 * 524288
  // + 5 = 1572869.
  for (size_t i = 0; i < count; ++i) to[i] = from[i] | thing << Solids::kCornerBits;
}

void SolidBatch::SetPalette(Thing& thing, const std::vector<Color>& colors) {
  // Colours beyond the twelfth are dropped. Places not given stay 0, and the shader reads alpha 0
  // as "keep the mesh's own colour".
  const size_t count = std::min(colors.size(), std::size(thing.palette));
  std::transform(colors.begin(), colors.begin() + static_cast<long>(count), thing.palette, ToBytes);
}

void SolidBatch::SetMaterial(Thing& thing, const engine::Material& material, Stock& stock) {
  thing.color = ToBytes(material.GetColor());
  if (material.HasKeyword("_EMISSION")) thing.glow = ToBytes(material.GetColor("_EmissionColor"));
  if (material.Shader() == "UI/Gray") thing.look |= kGreyThing;
  if (material.Shader() == "Water") {
    thing.look |= kWaterThing;
    const float light = std::lerp(kDarkWater, 1.0f, material.GetFloat("_LightIntense"));
    const Color color = material.GetColor();
    thing.color = ToBytes({color.r * light, color.g * light, color.b * light, color.a});
  }
  const engine::Asset<engine::Texture> texture = material.GetTexture();
  if (!texture || texture->Svg().empty()) return;
  const Spot& spot = stock.pictures.Find(texture, 1);
  // A draw call has one atlas texture bound, the one with the white spot. A picture that lies in
  // another is not shown, and the mesh keeps its plain look.
  if (spot.texture != stock.atlas.White().texture) return;
  thing.look |= kPictureThing;
  thing.picture[0] = Shares(spot.low);
  thing.picture[1] = Shares(spot.high);
  thing.layer = static_cast<uint32_t>(spot.layer);
}

// One matrix for the mesh itself, then one for each limb, turned as the figure moves.
void SolidBatch::AddLimbs(const Object& object, const Mat4& matrix, const Solids::Solid& solid) {
  AddMatrix(matrix);
  if (solid.limbs.empty()) return;
  static const Pose kRest;
  const engine::Animator* animator = AnimatorOf(object);
  const Pose& pose = animator ? poses_.Find(*animator) : kRest;
  const Mat4 whole = matrix * Placed(pose.at, pose.lie);
  joints_.clear();
  for (const Solids::Limb& limb : solid.limbs) {
    // A parent has to stand before its limbs in the list, since joints_ holds only the matrices
    // made so far. A limb whose joint is Count is placed but not turned.
    const Mat4& outer = limb.parent < 0 ? whole : joints_[static_cast<size_t>(limb.parent)];
    joints_.push_back(outer * Placed(limb.at, limb.joint == Joint::Count ? Vec3(0) : pose[limb.joint]));
    AddMatrix(joints_.back());
  }
}

void SolidBatch::AddMatrix(const Mat4& matrix) {
  // The last row is 0, 0, 0, 1 for every such matrix, so three rows are kept and the shader adds
  // the fourth.
  const Mat4 rows = glm::transpose(matrix);
  limbs_.insert(limbs_.end(), {rows[0], rows[1], rows[2]});
}

int SolidBatch::DrawShadows(const Program& program) { return Draw(program, 0, casts_); }
int SolidBatch::DrawSolid(const Program& program) { return Draw(program, 0, plain_); }
int SolidBatch::DrawFloors(const Program& program) { return Draw(program, plain_, solid_); }
int SolidBatch::DrawClear(const Program& program) { return Draw(program, solid_, indices_.size()); }

int SolidBatch::Draw(const Program& program, size_t from, size_t to) {
  if (from == to) return 0;
  constexpr std::pair<const char*, int> kBuffers[] = {{"corners", 1}, {"things", 2}, {"limbs", 3}};
  for (const auto& [name, unit] : kBuffers) glUniform1i(program[name], unit);
  solids_.Bind(1);
  thing_buffer_.Bind(2);
  limb_buffer_.Bind(3);
  glBindVertexArray(array_);
  glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(to - from), GL_UNSIGNED_INT,
                 reinterpret_cast<const void*>(from * sizeof(uint32_t)));
  return 1;
}

}  // namespace display
