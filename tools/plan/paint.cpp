/*
 * Computes with colours by unpacking them into one number, treating its three bytes separately and
 * writing the result as lower-case hex.
 */
#include "tools/plan/paint.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace plan {
namespace {

unsigned Parse(const std::string& color) {
  if (color.size() != 7 || color[0] != '#') throw std::runtime_error("\"" + color + "\" is no colour like #aa8844");
  return std::stoul(color.substr(1), nullptr, 16);
}

}  // namespace

std::string Brighter(const std::string& color) {
  unsigned rgb = Parse(color), bright = 0;
  // A channel of 64 becomes 80 and black becomes 8; the limit of 255 keeps a bright channel from
  // spilling into the next.
  for (int shift : {0, 8, 16}) bright |= std::min((rgb >> shift & 255) * 9 / 8 + 8, 255u) << shift;
  return fmt::format("#{:06x}", bright);
}

std::string Mix(const std::string& color, const std::string& other, double share) {
  unsigned a = Parse(color), b = Parse(other), mixed = 0;
  // A quarter of the way from 0 to 255 is 63.75, rounded to 64. The share must stay within 0 and
  // 1, or a channel may leave its byte.
  for (int shift : {0, 8, 16})
    mixed |= static_cast<unsigned>(std::lround(std::lerp(a >> shift & 255, b >> shift & 255, share))) << shift;
  return fmt::format("#{:06x}", mixed);
}

}  // namespace plan
