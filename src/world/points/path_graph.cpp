/*
 * Computes shortest ways between all pairs of points, in groups of up to 32 targets. For each
 * group, Spread starts at the targets and passes lengths from neighbour to neighbour until nothing
 * gets shorter. The weights are the same both ways, so the neighbour that passes a length on is
 * also the first step towards the target. Compute copies these results into the tables that Way
 * follows.
 */
#include "world/points/path_graph.h"

#include <algorithm>
#include <limits>
#include <numeric>
#include <span>

namespace {

constexpr int kTargets = 32;  // worked on side by side
constexpr float kUnknown = std::numeric_limits<float>::infinity();

// Who is joined to whom.
class Neighbours {
 public:
  struct Edge {
    int to;
    float length;
  };
  Neighbours(const std::vector<float>& weights, int count) {
    const float* weight = weights.data();
    for (int from = 0; from < count; ++from) {
      begin_.push_back(edges_.size());
      for (int to = 0; to < count; ++to, ++weight)
        if (to != from && *weight < PathGraph::kNoWay) edges_.push_back({to, *weight});
    }
    // The closing entry lets Of find the end of the last point's edges in the same way as for the
    // others.
    begin_.push_back(edges_.size());
  }
  std::span<const Edge> Of(int point) const {
    return std::span(edges_).subspan(begin_[point], begin_[point + 1] - begin_[point]);
  }

 private:
  std::vector<size_t> begin_;
  std::vector<Edge> edges_;
};

// Ways from one point to the targets, and the first step of each.
struct Ways {
  float length[kTargets];
  int hop[kTargets];
};

// Goes through a neighbour to each target that is nearer that way; true when there was one.
[[gnu::target_clones("avx2", "default")]] bool Shorten(Ways& ways, const Ways& neighbour, float distance, int hop) {
  int shorter = 0;
  for (int i = 0; i < kTargets; ++i) {
    const float length = neighbour.length[i] + distance;
    // Unknown lengths are infinite and stay so after adding, so they never win. The comparison is
    // strict: equal lengths bring no news, which lets the spreading end even where edges have
    // length 0.
    const bool better = length < ways.length[i];
    ways.length[i] = better ? length : ways.length[i];
    ways.hop[i] = better ? hop : ways.hop[i];
    shorter |= better;
  }
  return shorter;
}

// Ways from everywhere to a group of targets: each point tells its neighbours whenever its own ways have got shorter.
class Spread {
 public:
  Spread(const Neighbours& neighbours, int count) : neighbours_(neighbours), ways_(count), waits_(count) {}

  const std::vector<Ways>& To(int first, int end) {
    // Old hops may stay, because Compute reads a hop only where this run has set a length.
    for (Ways& ways : ways_) std::ranges::fill(ways.length, kUnknown);
    for (int target = first; target < end; ++target) {
      ways_[target].length[target - first] = 0;
      Tell(target);
    }
    // Goes by index because Tell appends to the queue during the loop, which may move its storage.
    for (size_t next = 0; next < news_.size(); ++next) {
      const int from = news_[next];
      // Cleared before the neighbours are told, so that the point can queue again if its own ways
      // get shorter later.
      waits_[from] = false;
      for (const auto& [to, distance] : neighbours_.Of(from))
        if (Shorten(ways_[to], ways_[from], distance, from)) Tell(to);
    }
    news_.clear();
    return ways_;
  }

 private:
  void Tell(int point) {
    // A point that is already waiting isn't queued twice; it will pass on its newest lengths
    // anyway.
    if (!waits_[point]) news_.push_back(point);
    waits_[point] = true;
  }

  const Neighbours& neighbours_;
  std::vector<Ways> ways_;
  std::vector<int> news_;
  std::vector<char> waits_;
};

}  // namespace

void PathGraph::Start(const std::vector<float>& edges, int count) {
  count_ = size_ = count;
  distances_ = edges;
  next_.resize(edges.size());
  // Each pair starts with the target itself as the next point: for 3 points the rows are 0 1 2,
  // three times. Pairs without a way keep this, so Way ends at once.
  for (auto row = next_.begin(); row != next_.end(); row += count) std::iota(row, row + count, 0);
}

void PathGraph::Compute(const std::vector<float>& edges, int count) {
  if (Knows(count)) return;
  Start(edges, count);
  const Neighbours neighbours(edges, count);
  Spread spread(neighbours, count);
  for (int first = 0; first < count; first += kTargets) {
    const int end = std::min(first + kTargets, count);
    const std::vector<Ways>& ways = spread.To(first, end);
    for (int from = 0; from < count; ++from) {
      for (int to = first; to < end; ++to) {
        // Ways of kNoWay or longer count as none, and the pair keeps its entry from Start.
        if (from == to || ways[from].length[to - first] >= kNoWay) continue;
        distances_[Index(from, to)] = ways[from].length[to - first];
        next_[Index(from, to)] = ways[from].hop[to - first];
      }
    }
  }
  // From a point to itself it is there and back to the nearest neighbour.
  for (int point = 0; point < count; ++point) {
    const auto edges_here = neighbours.Of(point);
    const auto nearest = std::ranges::min_element(edges_here, {}, &Neighbours::Edge::length);
    if (nearest == edges_here.end()) continue;
    // With point 7 as the nearest neighbour at 2 m, the distance is 4 and the way begins with 7. A
    // point without neighbours keeps its entry from Start.
    distances_[Index(point, point)] = 2 * nearest->length;
    next_[Index(point, point)] = nearest->to;
  }
}

std::vector<int> PathGraph::Way(int from, int to) const {
  // Checked against size_, not count_, so the old tables can still be read after Forget.
  if (std::min(from, to) < 0 || std::max(from, to) >= size_) return {};
  std::vector<int> way;
  // Each step looks up the first point of the remaining way: from 2 to 5 by way of 4 gives 4, 5.
  for (int at = next_[Index(from, to)]; at != to; at = next_[Index(at, to)]) way.push_back(at);
  way.push_back(to);
  return way;
}
