/*
 * Holds what the display reads: renderers, lights, cameras, particle systems, the screen size and
 * values shared by name. Each component lists its stored values in Fields. Cameras turn world
 * points into pixels and back, using their target's size if they have one and the screen's
 * otherwise. Particle systems keep no particles here, only when they started and at what age they
 * stopped; the rest follows from the clock.
 */
#include "engine/rendering.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>
#include <map>

#include "engine/clock.h"
#include "engine/fields.h"

ENGINE_COMPONENT(engine::MeshRenderer);
ENGINE_COMPONENT(engine::SpriteRenderer);
ENGINE_COMPONENT(engine::TextMesh);
ENGINE_COMPONENT(engine::Light);
ENGINE_COMPONENT(engine::Camera);
ENGINE_COMPONENT(engine::ParticleSystem);

namespace engine {

namespace {

int screen_width = 1080, screen_height = 1920;

const Asset<Material>& StandardMaterial() {
  static const auto& material = *new Asset<Material>(std::make_shared<Material>("Standard"));
  return material;
}

template <class T>
std::map<std::string, T, std::less<>>& Globals() {
  // One map for each type, so a float and a vector may share a name. It is never destroyed, and
  // `std::less<>` lets a string_view search without building a string.
  static auto& globals = *new std::map<std::string, T, std::less<>>;
  return globals;
}

template <class T>
T Global(std::string_view name, T unset) {
  const auto found = Globals<T>().find(name);
  return found == Globals<T>().end() ? unset : found->second;
}

}  // namespace

int Screen::Width() { return screen_width; }
int Screen::Height() { return screen_height; }
void Screen::SetSize(int width, int height) {
  // At least one pixel, because ScreenToWorld divides by these numbers.
  screen_width = std::max(width, 1);
  screen_height = std::max(height, 1);
}

void MeshRenderer::Fields(engine::Fields& f) {
  f("mesh", mesh_);
  f("colors", colors_);
  f("materials", materials_);
}

std::vector<Asset<Material>> MeshRenderer::Materials() const {
  if (materials_.empty()) return {StandardMaterial()};
  return materials_;
}

void MeshRenderer::SetMaterials(std::vector<Asset<Material>> materials) {
  materials_ = std::move(materials);
  // The new list may be shared with others, so the next OwnMaterials has to copy again.
  own_materials_ = false;
}

// Copies the materials on the first call and returns the same copies afterwards, so changes to
// them stay with this renderer. An empty list becomes a copy of the standard material, and empty
// entries stay empty.
const std::vector<Asset<Material>>& MeshRenderer::OwnMaterials() {
  if (own_materials_) return materials_;
  materials_ = Materials();
  for (auto& material : materials_)
    if (material) material = material->Copy();
  own_materials_ = true;
  return materials_;
}

Bounds MeshRenderer::LocalBounds() const { return mesh_ ? mesh_->GetBounds() : Bounds(); }

Bounds MeshRenderer::WorldBounds() const {
  const Bounds local = LocalBounds();
  const Mat4 matrix = object()->Matrix();
  const Vec3 center = matrix * Vec4(local.Center(), 1);
  Vec3 half(0);
  // Adds up how far each turned and scaled edge reaches along the world axes. A box 2 long in x,
  // turned a quarter about y, reaches 1 to each side in z.
  for (int axis = 0; axis < 3; ++axis) half += glm::abs(Vec3(matrix[axis]) * local.Size()[axis]) * 0.5f;
  return {center - half, center + half};
}

void SpriteRenderer::Fields(engine::Fields& f) {
  f("sprite", sprite_);
  f("color", color_);
}

void TextMesh::Fields(engine::Fields& f) {
  f("text", text_);
  f("color", color_);
  f("size", size_);
}

void Light::Fields(engine::Fields& f) {
  f("kind", kind_);
  f("color", color_);
  f("intensity", intensity_);
  f("range", range_);
  f("layers", layers_);
}

void Camera::Fields(engine::Fields& f) {
  f("orthographic", orthographic_);
  f("size", size_);
  f("fieldOfView", field_of_view_);
  f("near", near_);
  f("far", far_);
  f("depth", depth_);
  f("layers", layers_);
  f("background", background_);
  f("target", target_size_);
}

void Camera::OnCreate() {
  if (target_size_.x > 0 && target_size_.y > 0 && !target_)
    target_ = std::make_shared<RenderTexture>(static_cast<int>(target_size_.x), static_cast<int>(target_size_.y));
}

Ref<Camera> Camera::Main() {
  for (Camera* camera : Live())
    if (camera->object()->Tag() == "MainCamera") return camera;
  return nullptr;
}

std::vector<Ref<Camera>> Camera::InOrder() {
  std::vector<Ref<Camera>> all(Live().begin(), Live().end());
  // Stable, so that cameras of equal depth keep the order in which they are listed.
  std::stable_sort(all.begin(), all.end(), [](auto a, auto b) { return a->Depth() < b->Depth(); });
  return all;
}

int Camera::PixelWidth() const { return target_ ? target_->Width() : Screen::Width(); }
int Camera::PixelHeight() const { return target_ ? target_->Height() : Screen::Height(); }

Mat4 Camera::View() const {
  const Ref<Object> eye = object();
  // The reverse of the eye's pose: first move by the negative position, then turn back. The
  // conjugate undoes a rotation of unit length. Scale plays no part.
  return glm::mat4_cast(glm::conjugate(eye->Rotation())) * glm::translate(Mat4(1), -eye->Position());
}

Mat4 Camera::Projection() const {
  if (!orthographic_) return glm::perspectiveLH_NO(glm::radians(field_of_view_), Aspect(), near_, far_);
  // `size_` is half the visible height, so 5 shows 10 units. The lower limit keeps the projection
  // from dividing by zero.
  const float height = std::max(size_, 1e-4f), width = height * Aspect();
  return glm::orthoLH_NO(-width, width, -height, height, near_, far_);
}

Vec3 Camera::WorldToScreen(Vec3 point) const {
  const Vec4 seen = View() * Vec4(point, 1);
  const Vec4 clip = Projection() * seen;
  const float w = clip.w != 0 ? clip.w : 1;
  // Maps -1 to 1 onto the pixels, with y growing upwards: 0.5 on a width of 1080 gives 810. The z
  // is the distance along the view direction, which ScreenToWorld expects back.
  return {(clip.x / w + 1) / 2 * PixelWidth(), (clip.y / w + 1) / 2 * PixelHeight(), seen.z};
}

Vec3 Camera::ScreenToWorld(Vec3 point) const {
  const Vec2 share(point.x / PixelWidth() * 2 - 1, point.y / PixelHeight() * 2 - 1);
  // Half the visible height at that distance. A field of view of 90 degrees sees 10 up and 10 down
  // at z = 10; an orthographic camera sees the same at every distance.
  const float height = orthographic_ ? size_ : std::tan(glm::radians(field_of_view_) / 2) * point.z;
  const Ref<Object> eye = object();
  return eye->Position() + eye->Rotation() * Vec3(share.x * height * Aspect(), share.y * height, point.z);
}

Ray Camera::ScreenRay(Vec2 point) const {
  const Vec3 from = ScreenToWorld(Vec3(point, near_));
  // Two points under the same pixel, one unit apart in depth, give the direction. This serves both
  // projections; orthographic rays come out parallel.
  return {from, glm::normalize(ScreenToWorld(Vec3(point, near_ + 1)) - from)};
}

void ParticleSystem::Fields(engine::Fields& f) {
  f("duration", look_.duration);
  f("loops", look_.loops);
  f("rate", look_.rate);
  f("burst", look_.burst);
  f("life", look_.life);
  f("speed", look_.speed);
  f("size", look_.size);
  f("shrink", look_.shrink);
  f("spread", look_.spread);
  f("radius", look_.radius);
  f("gravity", look_.gravity);
  f("spin", look_.spin);
  f("colors", look_.colors);
  f("sprite", look_.sprite);
  f("unscaled", unscaled_);
  f("playOnEnable", plays_at_once_);
}

double ParticleSystem::Clock() const { return unscaled_ ? Time::Real() : Time::Now(); }

void ParticleSystem::OnEnable() {
  Listed::OnEnable();
  // Must come before Play, which does nothing while an earlier run still counts as playing.
  Rewind();
  if (plays_at_once_) Play();
}

void ParticleSystem::Play() {
  // Leaves a running system alone. One that was stopped starts again from age 0, even if its last
  // particles still live.
  if (Playing() && stopped_ < 0) return;
  started_ = Clock();
  stopped_ = -1;
}

void ParticleSystem::Stop() {
  // Keeps an age, not a clock time; -1 stands for not stopped. A second Stop does not move it.
  if (started_ >= 0 && stopped_ < 0) stopped_ = Age();
}

void ParticleSystem::Rewind() { started_ = stopped_ = -1; }

double ParticleSystem::Age() const { return started_ < 0 ? 0 : Clock() - started_; }

bool ParticleSystem::Playing() const {
  if (started_ < 0) return false;
  if (look_.loops && stopped_ < 0) return true;
  // Plays until the last particle born has lived its longest. Duration 2 and life up to 1.5 end at
  // 3.5 without a loop; stopped at age 0.5, at 2.
  const double last_birth = look_.loops    ? stopped_
                            : stopped_ < 0 ? look_.duration
                                           : std::min<double>(stopped_, look_.duration);
  return Age() < last_birth + std::max(look_.life.x, look_.life.y);
}

void Graphics::SetGlobalFloat(const std::string& name, float number) { Globals<float>()[name] = number; }
void Graphics::SetGlobalVector(const std::string& name, Vec4 vector) { Globals<Vec4>()[name] = vector; }
void Graphics::SetGlobalMatrix(const std::string& name, const Mat4& matrix) { Globals<Mat4>()[name] = matrix; }
void Graphics::SetGlobalTexture(const std::string& name, Asset<Texture> texture) {
  Globals<Asset<Texture>>()[name] = std::move(texture);
}
float Graphics::GlobalFloat(std::string_view name) { return Global(name, 0.0f); }
Vec4 Graphics::GlobalVector(std::string_view name) { return Global(name, Vec4(0)); }
// An unset matrix reads as all zeros, not as the identity.
Mat4 Graphics::GlobalMatrix(std::string_view name) { return Global(name, Mat4(0)); }
Asset<Texture> Graphics::GlobalTexture(std::string_view name) { return Global(name, Asset<Texture>()); }

}  // namespace engine
