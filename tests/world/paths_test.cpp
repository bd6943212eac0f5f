/*
 * Checks shortest ways on two levels: PathGraph alone against a plain reference on random graphs,
 * and FindPath with real markers and colliders. InitPath works out the ways between its markers
 * and leaves them in SceneHelper's Ways, which are asked by marker index. A way leaves out its
 * start and ends with its goal. OnDispose destroys the markers and empties the shared list, so the
 * fixture calls it after each test.
 */
#include <gmock/gmock.h>

#include <random>

#include "engine/physics/collider.h"
#include "tests/frame/frame_test.h"
#include "world/points/find_path.h"
#include "world/points/path_graph.h"
#include "world/points/point_manager.h"
#include "world/scene_helper.h"

using engine::Vec3;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Weights of all pairs of points scattered over a square; about a third of the near ones are joined.
std::vector<float> RandomEdges(int count, uint32_t seed) {
  std::mt19937 random(seed);
  std::uniform_real_distribution<float> place(0, 60);
  std::vector<engine::Vec2> places(count);
  for (auto& spot : places) spot = {place(random), place(random)};
  // The diagonal keeps kNoWay, since the loops fill b < a and its mirror. The distance from a
  // point to itself is therefore the shortest round trip, not 0: with a single edge of 5 it is 10.
  std::vector<float> edges(count * count, PathGraph::kNoWay);
  for (int a = 0; a < count; ++a) {
    for (int b = 0; b < a; ++b) {
      const float distance = glm::distance(places[a], places[b]);
      const bool joined = distance < 25 && random() % 3 == 0;
      // About one pair in 50 weighs 0, however far apart its points are.
      edges[a * count + b] = edges[b * count + a] = random() % 50 == 0 ? 0 : joined ? distance : distance + 10000;
    }
  }
  return edges;
}

std::vector<float> AllDistances(std::vector<float> edges, int count) {
  // This is Floyd-Warshall: the middle point has to be the outer loop, so that each pass builds on
  // the ways through all earlier middles. Sums with a missing way are skipped.
  for (int middle = 0; middle < count; ++middle)
    for (int from = 0; from < count; ++from)
      for (int to = 0; to < count; ++to) {
        const float one = edges[from * count + middle], two = edges[middle * count + to];
        if (one < PathGraph::kNoWay && two < PathGraph::kNoWay)
          edges[from * count + to] = std::min(edges[from * count + to], one + two);
      }
  return edges;
}

class Paths : public FrameTest {
 protected:
  ~Paths() override { find_.OnDispose(); }

  static Ref<Object> Point(Vec3 place) {
    return PointManager::CreatePoint(nullptr, place, "hall", 2, NPCPointType::MovePoint, "");
  }
  static void Wall(Vec3 place, Vec3 size) {
    const Ref<Object> wall = engine::NewObject("wall");
    wall->SetPosition(place);
    wall->Add<engine::BoxCollider>()->SetSize(size);
  }
  static std::vector<int> Way(int from, int to) { return SceneHelper::Instance().Ways.Way(from, to); }

  FindPath find_;
};

}  // namespace

TEST(PathGraph, FindsTheShortestWaysOfAnyGraph) {
  for (int count : {1, 2, 31, 33, 70, 150}) {
    SCOPED_TRACE(count);
    const std::vector<float> edges = RandomEdges(count, count), distances = AllDistances(edges, count);
    PathGraph graph;
    graph.Compute(edges, count);
    for (int from = 0; from < count; ++from) {
      for (int to = 0; to < count; ++to) {
        const float distance = distances[from * count + to];
        ASSERT_NEAR(graph.Distance(from, to), distance, 0.01f) << from << " to " << to;
        const std::vector<int> way = graph.Way(from, to);
        ASSERT_EQ(way.back(), to);
        if (distance >= PathGraph::kNoWay) {
          ASSERT_EQ(way.size(), 1u) << "without a way it is straight on";
          continue;
        }
        float walked = 0;
        int at = from;
        // exchange returns the point being left and moves on to the next, so each edge of the way
        // is added. Comparing lengths instead of routes allows for several ways of equal length.
        for (int next : way) walked += edges[std::exchange(at, next) * count + next];
        ASSERT_NEAR(walked, distance, 0.01f) << from << " to " << to;
      }
    }
  }
}

TEST_F(Paths, LeadRoundWallsFromMarkerToMarker) {
  // The wall covers x 4.9 to 5.1 and z -3 to 3. It cuts the line from marker 0 to 1, while the
  // lines to marker 2 pass beyond its end.
  Wall({5, 1, 0}, {0.2f, 3, 6});
  const FindPath::Points points{Point({0, 0, 0}), Point({10, 0, 0}), Point({5, 0, 6}), Point({40, 0, 6})};
  EXPECT_THAT(Way(0, 1), IsEmpty()) << "nothing is worked out yet";
  find_.InitPath(points);
  EXPECT_THAT(Way(0, 1), ElementsAre(2, 1));
  EXPECT_THAT(Way(0, 2), ElementsAre(2));
  EXPECT_THAT(Way(0, 3), ElementsAre(3)) << "too far from all: straight on";
  EXPECT_THAT(Way(0, 9), IsEmpty());
  EXPECT_EQ((*find_.GetPathIdList())[2], points[2]);
}

TEST_F(Paths, OtherMarkersAndWhatIsBetweenThemBreakALineButPeopleDoNot) {
  const Ref<Object> guest = engine::NewObject("guest");
  // If the guest blocked the line, 0 and 1 wouldn't be joined; if marker 1 didn't, the way would
  // be 2 alone.
  guest->SetPosition({5, 0.7f, 0});
  guest->SetLayer("Water");
  guest->Add<engine::BoxCollider>();
  find_.InitPath({Point({0, 0, 0}), Point({10, 0, 0}), Point({20, 0, 0})});
  EXPECT_THAT(Way(0, 2), ElementsAre(1, 2));
}

TEST_F(Paths, AreWorkedOutAnewForMoreMarkersAndForAnotherMap) {
  FindPath::Points points{Point({0, 0, 0}), Point({10, 0, 0}), Point({20, 0, 0})};
  const FindPath::PathIds ids = find_.GetPathIdList();
  find_.InitPath(points);
  points.push_back(Point({10, 0, 8}));
  find_.InitPath(points);
  EXPECT_EQ(ids->size(), 4u) << "characters keep their list";

  find_.OnDispose();
  EXPECT_TRUE(ids->empty());
  EXPECT_FALSE(points[0]);
  // From 0 to 3 it is 31.2 straight and 8.9 + 22.6 = 31.6 by marker 2, so the expected detour
  // shows that the long line isn't joined.
  find_.InitPath({Point({0, 0, 0}), Point({10, 0, 0}), Point({4, 0, 8}), Point({20, 0, 24})});
  EXPECT_THAT(Way(0, 3), ElementsAre(2, 3)) << "as many markers, elsewhere";
}
