#pragma once

#include <string>

namespace plan {

struct Vec {
  double x = 0, y = 0, z = 0;
  Vec operator+(Vec b) const { return {x + b.x, y + b.y, z + b.z}; }
  Vec operator-(Vec b) const { return {x - b.x, y - b.y, z - b.z}; }
  Vec operator*(double k) const { return {x * k, y * k, z * k}; }
};
double Dot(Vec a, Vec b);
double Length(Vec v);
Vec Turn(Vec v, double yaw);  // degrees about y: 0 looks along z, 90 along x

// A solid box, tilted about its own x axis first and then turned about y.
struct Box {
  Vec center, size;
  double yaw = 0, pitch = 0;  // degrees
  std::string what;

  Vec ToLocal(Vec world) const;
  Vec ToWorld(Vec local) const;
  bool Contains(Vec world) const;
  // Share of the way from a to b at which the line enters; above 1 when it does not. A line that starts inside passes.
  double Enter(Vec a, Vec b) const;
  // Height of the upper side at this place; far below everything when the box is not under it.
  double TopAt(double x, double z) const;
};

double EnterSphere(Vec center, double radius, Vec a, Vec b);  // as Box::Enter

}  // namespace plan
