#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "tools/plan/geometry.h"

namespace plan {

// One coloured shape of a model, as its file writes it.
struct Shape {
  std::string kind;  // box, cylinder, ball, cone, wedge
  Vec at{}, size{}, rot{};
  std::string color{}, more{};  // more: the remaining attributes (glow, alpha), ready to write
};

struct Model {
  std::vector<Shape> shapes{};
  Vec low, high;  // bounds
};

class Models {
 public:
  explicit Models(std::filesystem::path folder) : folder_(std::move(folder)) {}
  const Model* Find(const std::string& name);  // nothing when there is no such file; throws on a broken one

 private:
  std::filesystem::path folder_;
  std::map<std::string, Model> known_;
};

Vec ToVec(const std::string& text);  // "x,y,z" or one number for all three; throws
std::string ToText(Vec v);           // three decimals at most

// The shapes of a model as text, scaled, turned and moved; colors replace its palette slots.
std::string Place(const Model& model, Vec at, double yaw, double scale, const std::vector<std::string>& colors);
std::string WriteShape(const Shape& shape);

}  // namespace plan
