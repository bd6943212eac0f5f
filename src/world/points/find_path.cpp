/*
 * Numbers the waypoints of a map and works out which of them see each other. Find stores each
 * point's index as its pathId, and Join turns line casts into a weight for every pair. PathGraph
 * then computes the ways from these weights, so pathId, list order and matrix rows must agree.
 */
#include "world/points/find_path.h"

#include <cmath>

#include "engine/physics/physics.h"
#include "world/map_rules.h"
#include "world/points/point_record.h"
#include "world/scene_helper.h"

using engine::Layers;

namespace {

constexpr float kElbowRoom = 0.45f;  // metres to either side: people turn a little before they reach a point
constexpr float kDetour = 3;         // metres that they walk to get round a corner with that much room

struct Spot {
  Ref<Object> marker;
  Vec3 place;
};

bool Narrow(const Sight& sight, const Spot& from, const Spot& to) {
  const Vec3 way = to.place - from.place;
  const float length = std::hypot(way.x, way.z);
  // A room of 0 switches this test off. Leaving on short lines also keeps the division below away
  // from a length of 0.
  if (sight.room == 0 || length < sight.room) return false;
  // At right angles to the way and as long as the room: (3, 0, 4) with 0.45 gives (0.36, 0,
  // -0.27).
  const Vec3 side = Vec3(way.z, 0, -way.x) * (sight.room / length);
  const engine::LayerMask solid = sight.layers & ~Layers({"Point"});
  const auto meets = [solid](Vec3 a, Vec3 b) {  // a cast that begins inside a thing doesn't meet it
    return engine::Physics::LineCast(a, b, solid) || engine::Physics::LineCast(b, a, solid);
  };
  return meets(from.place + side, to.place + side) || meets(from.place - side, to.place - side);
}

float Weight(const Sight& sight, const Spot& from, const Spot& to) {
  const float distance = glm::distance(from.place, to.place);
  if (distance < map_rules::kSameSpot) return 0;
  // Adding the distance keeps the pair at or above kNoWay, so it isn't joined: 12 m becomes 10012.
  if (distance > sight.reach) return PathGraph::kNoWay + distance;
  const auto hit = engine::Physics::LineCast(from.place, to.place, sight.layers);
  // The first thing met must be the target's own marker; anything else blocks the view.
  if (hit && hit->object != to.marker) return PathGraph::kNoWay + distance;
  // A tight way stays open but costs more: 10 m counts as 13, so a roomier way of 12 m is
  // preferred.
  if (hit) return Narrow(sight, from, to) ? distance + kDetour : distance;
  LogWarning("{}：碰撞有问题！{}-->{}", sight.name, from.marker->Name(), to.marker->Name());
  return 0;
}

}  // namespace

std::vector<float> Join(const FindPath::Points& points, const Sight& sight) {
  std::vector<Spot> spots;
  for (const Ref<Object>& point : points) spots.push_back({point, point->Position()});
  const size_t count = spots.size();
  std::vector<float> edges(count * count, PathGraph::kNoWay);
  // Each pair is cast once and written both ways, which gives PathGraph its symmetric table. The
  // diagonal stays at kNoWay.
  for (size_t from = 0; from < count; ++from)
    for (size_t to = from + 1; to < count; ++to)
      edges[from * count + to] = edges[to * count + from] = Weight(sight, spots[from], spots[to]);
  return edges;
}

// False when there is nothing to number.
static bool Number(const FindPath::Points& points) {
  for (size_t i = 0; i < points.size(); ++i) points[i]->Get<PointRecord>()->pathId = static_cast<int>(i);
  if (points.empty()) LogWarning("寻找不到路线的点");
  return !points.empty();
}

void FindPath::InitPath(Points points) {
  *path_id_list_ = std::move(points);
  Find();
}

bool FindPath::Find() {
  if (!Number(*path_id_list_)) return false;
  PathGraph& ways = SceneHelper::Instance().Ways;
  const int count = static_cast<int>(path_id_list_->size());
  // Points are numbered even when the graph already knows them, because the list may hold new
  // objects. The graph goes by their count alone.
  if (ways.Knows(count)) return true;
  const Sight sight{~Layers({"Water", "Region", "CarAndBoat", "Welcome"}), map_rules::kSight, "Linecast", kElbowRoom};
  ways.Compute(Join(*path_id_list_, sight), count);
  return true;
}

void FindPath::OnDispose() {
  for (const Ref<Object>& point : *path_id_list_)
    if (point) Destroy(point);
  // The list is emptied, not replaced, because others share it.
  path_id_list_->clear();
  // Without this, a next map with equally many points would keep the old ways.
  SceneHelper::Instance().Ways.Forget();
}
