#pragma once

#include <cstddef>
#include <vector>

// Shortest ways between all pairs of numbered points, worked out once and then only read.
class PathGraph {
 public:
  static constexpr float kNoWay = 10000;  // pairs with this weight or more aren't joined

  // `edges` holds the weights of all pairs, row after row, the same both ways. As many points as last time are the same
  // points: nothing is done then.
  void Compute(const std::vector<float>& edges, int count);
  bool Knows(int count) const { return count_ == count; }
  void Forget() { count_ = 0; }  // other points from now on

  // The points after `from` up to `to`; `to` alone when no way is known, nothing before the first Compute.
  std::vector<int> Way(int from, int to) const;
  float Distance(int from, int to) const { return distances_[Index(from, to)]; }
  int Size() const { return size_; }

 private:
  size_t Index(int from, int to) const { return static_cast<size_t>(from) * size_ + to; }
  void Start(const std::vector<float>& edges, int count);

  int count_ = 0;  // of the last computation; 0 once forgotten
  int size_ = 0;   // of the tables, which stay until the next one
  std::vector<float> distances_;
  std::vector<int> next_;  // [from, to]: the first point after `from`
};
