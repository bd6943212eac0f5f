/*
 * Answers questions about the scene, such as what a ray hits or a ball overlaps, and runs the
 * contacts once per step. Each query first brings all volumes up to date, movers included, and
 * then searches solids, triggers and movers alike, filtered by layer.
 */
#include "engine/physics/physics.h"

#include <algorithm>
#include <array>

#include "engine/physics/colliders.h"
#include "engine/physics/contacts.h"

namespace engine {

namespace {

constexpr float kFarthest = 1e5f;  // stands for an endless ray

using Matrix = std::array<LayerMask, 32>;

Matrix& LayersThatMeet() {
  static Matrix matrix = [] {
    const int markers = LayerNumber("Point");  // there for casts alone
    Matrix meeting;
    // Each row is a mask of the layers met. The marker bit is cleared in every row and its own row
    // is emptied, so the matrix stays symmetric.
    meeting.fill(~(1u << markers));
    meeting[markers] = 0;
    return meeting;
  }();
  return matrix;
}

std::optional<Hit> Cast(Vec3 from, Vec3 way, LayerMask layers) {
  Colliders& all = Colliders::All();
  all.SyncMovers();
  const Colliders::Entry* nearest = nullptr;
  Vec3 normal;
  float reach = 1;
  const auto test = [&](int number) {
    const auto& entry = all[number];
    if (!(layers >> entry.object->Layer() & 1)) return;
    const auto stop = Enter(entry.volume, from, way);
    // A hit at the very end of the way counts, and of two equally near ones the first found stays.
    if (!stop || stop->share > reach || (nearest && stop->share == reach)) return;
    nearest = &entry;
    normal = stop->normal;
    reach = stop->share;
  };
  // `reach` carries over from grid to grid, so a near hit shortens the search in the next.
  for (Grid* places : {&all.Solids(), &all.Triggers(), &all.Movers()}) places->Follow(from, way, reach, test);
  if (!nearest) return {};
  // `reach` is a share of the way: 0.3 of a way 10 long gives a distance of 3.
  return Hit{nearest->handle, nearest->object, from + way * reach, normal, glm::length(way) * reach};
}

}  // namespace

std::optional<Hit> Physics::RayCast(Vec3 from, Vec3 direction, float length, LayerMask layers) {
  // A zero direction cannot be normalized, so it hits nothing.
  if (direction == Vec3(0)) return {};
  return Cast(from, glm::normalize(direction) * std::min(length, kFarthest), layers);
}

std::optional<Hit> Physics::LineCast(Vec3 from, Vec3 to, LayerMask layers) { return Cast(from, to - from, layers); }

std::vector<Ref<Collider>> Physics::OverlapSphere(Vec3 center, float radius, LayerMask layers) {
  Colliders& all = Colliders::All();
  all.SyncMovers();
  const Volume ball = Volume::Ball(center, radius);
  std::vector<int> found;
  const auto test = [&](int number) {
    if (layers >> all[number].object->Layer() & 1 && Between(ball, all[number].volume).distance <= 0)
      found.push_back(number);
  };
  for (Grid* places : {&all.Solids(), &all.Triggers(), &all.Movers()}) places->Visit(ball.Around(), test);
  // Sorted by appearance, so the result does not depend on how the grids are laid out.
  std::sort(found.begin(), found.end(), [&](int a, int b) { return all[a].since < all[b].since; });
  std::vector<Ref<Collider>> colliders;
  for (int number : found) colliders.push_back(all[number].handle);
  return colliders;
}

LayerMask Physics::MeetingLayers(int layer) { return LayersThatMeet()[layer]; }

void StepPhysics() {
  // Made on the first step and kept, because it remembers who touched whom.
  static auto& contacts = *new Contacts;
  contacts.Step();
}

}  // namespace engine
