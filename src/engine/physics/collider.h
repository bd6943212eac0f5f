#pragma once

#include "engine/component.h"
#include "engine/math.h"
#include "engine/physics/volume.h"

namespace engine {

// What casts hit and movers bump into, on the layer of its object. A trigger stops nobody: it only tells who is inside.
// It follows its object wherever code, tweens or animations put it.
class Collider : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override;

  bool Trigger() const { return trigger_; }
  void SetTrigger(bool trigger);
  Bounds WorldBounds() const;
  virtual Volume WorldVolume() const = 0;  // as the object stands now

 protected:
  void ShapeChanged();
  bool trigger_ = false;

 private:
  friend class Colliders;
  int number_ = -1;  // its place among the live colliders
};

class BoxCollider final : public Collider {
 public:
  void Fields(engine::Fields& f) override;
  Vec3 Center() const { return center_; }
  Vec3 Size() const { return size_; }
  void SetSize(Vec3 size);
  void FitToMesh();  // of the object's own MeshRenderer; without one the box stays as it is
  Volume WorldVolume() const override;

 private:
  Vec3 center_{0}, size_{1};
};

class SphereCollider final : public Collider {
 public:
  void Fields(engine::Fields& f) override;
  Vec3 Center() const { return center_; }
  void SetRadius(float radius);
  Volume WorldVolume() const override;

 private:
  Vec3 center_{0};
  float radius_ = 0.5f;
};

// The box around the object's mesh; nothing without a mesh.
class MeshCollider final : public Collider {
 public:
  Volume WorldVolume() const override;
};

}  // namespace engine
