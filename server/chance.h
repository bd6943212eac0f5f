#pragma once

#include <cstddef>
#include <cstdint>
#include <limits>
#include <optional>
#include <random>
#include <string>

namespace server {

// What prizes are drawn with: the system's secure source, which nobody can foretell. With a seed the same numbers each
// time.
class Chance {
 public:
  using result_type = std::uint64_t;

  explicit Chance(std::optional<std::uint64_t> seed) {
    if (seed) seeded_.emplace(*seed);
  }
  static constexpr result_type min() { return 0; }
  static constexpr result_type max() { return std::numeric_limits<result_type>::max(); }
  result_type operator()();

 private:
  std::optional<std::mt19937_64> seeded_;
};

// From the system's secure source.
std::string RandomHex(std::size_t bytes);

}  // namespace server
