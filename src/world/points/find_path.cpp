#include "world/points/find_path.h"

#include <cmath>

#include "engine/physics/physics.h"
#include "player/global_data_manater.h"
#include "world/map_rules.h"
#include "world/points/point_record.h"
#include "world/scene_helper.h"

using engine::Layers;

namespace {

constexpr float kAnywhere = 1e9f;
constexpr float kElbowRoom = 0.45f;  // metres to either side: people turn a little before they reach a point
constexpr float kDetour = 3;         // metres that they walk to get round a corner with that much room

// Two points are joined when the line between them meets nothing else on these layers.
struct Sight {
  engine::LayerMask layers = 0;
  float reach = 0;  // metres
  const char* name = "Linecast";
  float room = 0;  // metres to either side, where there is another way
};

Sight VisitorsSight() {
  const std::string& map = Player().m_mapId;
  if (map == "1") return {Layers({"Point", "Region", "CarAndBoat", "Water", "AirWall"}), 20, "visitPaLinecast"};
  if (map == "2") return {~Layers({"Region"}), 11.8f, "visitPaLinecast"};
  return {0, kAnywhere, "visitPaLinecast"};
}

struct Spot {
  Ref<Object> marker;
  Vec3 place;
};

bool Narrow(const Sight& sight, const Spot& from, const Spot& to) {
  const Vec3 way = to.place - from.place;
  const float length = std::hypot(way.x, way.z);
  if (sight.room == 0 || length < sight.room) return false;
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
  if (distance > sight.reach) return PathGraph::kNoWay + distance;
  const auto hit = engine::Physics::LineCast(from.place, to.place, sight.layers);
  if (hit && hit->object != to.marker) return PathGraph::kNoWay + distance;
  if (hit) return Narrow(sight, from, to) ? distance + kDetour : distance;
  LogWarning("{}：碰撞有问题！{}-->{}", sight.name, from.marker->Name(), to.marker->Name());
  return 0;
}

ScenePaths::Edges Join(const FindPath::Points& points, const Sight& sight) {
  std::vector<Spot> spots;
  for (const Ref<Object>& point : points) spots.push_back({point, point->Position()});
  const size_t count = spots.size();
  ScenePaths::Edges edges(count * count, PathGraph::kNoWay);
  for (size_t from = 0; from < count; ++from)
    for (size_t to = from + 1; to < count; ++to)
      edges[from * count + to] = edges[to * count + from] = Weight(sight, spots[from], spots[to]);
  return edges;
}

// False when there is nothing to number.
bool Number(const FindPath::Points& points) {
  for (size_t i = 0; i < points.size(); ++i) points[i]->Get<PointRecord>()->pathId = static_cast<int>(i);
  if (points.empty()) LogWarning("寻找不到路线的点");
  return !points.empty();
}

int Count(const FindPath::PathIds& points) { return static_cast<int>(points->size()); }

}  // namespace

void FindPath::InitPath(Points points) {
  *path_id_list_ = std::move(points);
  Find();
}

bool FindPath::Find() {
  if (!Number(*path_id_list_)) return false;
  SceneHelper& paths = SceneHelper::Instance();
  if (paths.KnowsWays(Count(path_id_list_))) return true;
  const Sight sight{~Layers({"Water", "Region", "CarAndBoat", "Welcome"}), map_rules::kSight, "Linecast", kElbowRoom};
  paths.ShortestPath_Floyd(Join(*path_id_list_, sight), Count(path_id_list_));
  return true;
}

void FindPath::VisitCarInitPath(Points points) {
  *visit_car_path_id_list_ = std::move(points);
  visitCarFind();
}

bool FindPath::visitCarFind() {
  if (!Number(*visit_car_path_id_list_)) return false;
  const Sight sight{Layers({"Water", "Region", "CarAndBoat", "AirWall"}), 20};
  SceneHelper::Instance().visitCar_ShortestPath_Floyd(Join(*visit_car_path_id_list_, sight),
                                                      Count(visit_car_path_id_list_));
  return true;
}

void FindPath::VisitInitPath(Points points) {
  LogInfo("point count visitPathPointList.Count:{}", points.size());
  *visit_path_id_list_ = std::move(points);
  vistFind();
}

bool FindPath::vistFind() {
  if (!Number(*visit_path_id_list_)) return false;
  SceneHelper::Instance().visit_ShortestPath_Floyd(Join(*visit_path_id_list_, VisitorsSight()),
                                                   Count(visit_path_id_list_));
  return true;
}

void FindPath::OnDispose() {
  for (const PathIds& points : {path_id_list_, visit_car_path_id_list_, visit_path_id_list_}) {
    for (const Ref<Object>& point : *points)
      if (point) Destroy(point);
    points->clear();
  }
  SceneHelper::Instance().ForgetPaths();
}
