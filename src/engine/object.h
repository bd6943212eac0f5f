#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/component.h"
#include "engine/math.h"
#include "engine/ref.h"

namespace engine {

// Whether a change of parent keeps the local numbers or the place in the world.
enum class Keep { Local, World };

// Something that decides an object's local position in its place: interface rectangles do.
class Placement {
 public:
  virtual ~Placement() = default;
  virtual Vec3 LocalPosition() const = 0;
  virtual void SetLocalPosition(Vec3 position) = 0;
};

// A named node of the scene, or of a template outside it, with its place, children and components.
class Object final : public Tracked {
 public:
  const std::string& Name() const { return name_; }
  void SetName(std::string name);
  std::string Path() const;  // "Canvas/Panel/Ok", for logs
  int Layer() const { return layer_; }
  void SetLayer(int layer) { layer_ = layer; }  // of this object alone; see layers.h
  void SetLayer(std::string_view name);
  const std::string& Tag() const { return tag_; }
  void SetTag(std::string tag) { tag_ = std::move(tag); }

  bool Active() const { return active_; }       // its own flag
  bool ActiveInScene() const { return live_; }  // with all its parents, and in the scene
  void SetActive(bool active);

  // Tree. Hidden children count and are found; destroyed ones are gone at once.
  Ref<Object> Parent() const { return parent_; }
  void SetParent(Ref<Object> parent, Keep keep = Keep::World);  // empty: a root of the scene
  int ChildCount() const { return static_cast<int>(children_.size()); }
  Ref<Object> Child(int index) const;                              // throws std::out_of_range
  std::vector<Ref<Object>> Children() const;                       // a copy: the tree may change while it is walked
  std::vector<Ref<Object>> Descendants(bool hidden = true) const;  // tree order, without this object
  Ref<Object> Find(std::string_view path) const;                   // "Panel/Ok"; empty when missing
  int SiblingIndex() const;
  void SetSiblingIndex(int index);  // 0 is drawn first; beyond the end is last
  void DestroyChildren();

  // Components. T matches subclasses too.
  template <class T>
  Ref<T> Add() {
    return static_cast<T*>(Add(ClassOf<T>()).Get());
  }
  Ref<Component> Add(const ClassInfo& info);
  template <class T>
  Ref<T> Get() const {
    for (const auto& component : components_)
      if (T* match = As<T>(*component); match && !match->Gone()) return match;
    return nullptr;
  }
  template <class T>
  Ref<T> GetOrAdd() {
    if (Ref<T> found = Get<T>()) return found;
    return Add<T>();
  }
  template <class T>
  std::vector<Ref<T>> GetAll() const {
    std::vector<Ref<T>> all;
    Collect(all, true, false);
    return all;
  }
  // Here or below, in tree order.
  template <class T>
  std::vector<Ref<T>> GetAllInChildren(bool hidden = false) const {
    std::vector<Ref<T>> all;
    Collect(all, hidden, true);
    return all;
  }
  template <class T>
  Ref<T> GetInChildren(bool hidden = false) const {
    const auto all = GetAllInChildren<T>(hidden);
    return all.empty() ? Ref<T>() : all.front();
  }
  template <class T>
  Ref<T> GetInParents() const {
    for (const Object* at = this; at; at = at->parent_)
      if (Ref<T> found = at->Get<T>()) return found;
    return nullptr;
  }
  // By the very name of their class, as content writes it.
  Ref<Component> Get(std::string_view class_name) const;
  std::vector<Ref<Component>> GetAllInChildren(std::string_view class_name, bool hidden = false) const;
  std::vector<Ref<Component>> Components() const;

  // Place. Euler angles in degrees.
  Vec3 LocalPosition() const { return placement_ ? placement_->LocalPosition() : position_; }
  Quat LocalRotation() const { return rotation_; }
  Vec3 LocalScale() const { return scale_; }
  Vec3 LocalEuler() const { return ToEuler(rotation_); }
  void SetLocalPosition(Vec3 position);
  void SetLocalRotation(Quat rotation);
  void SetLocalScale(Vec3 scale);
  void SetLocalEuler(Vec3 degrees) { SetLocalRotation(FromEuler(degrees)); }

  Vec3 Position() const { return World().position; }
  Quat Rotation() const { return World().rotation; }
  Vec3 Scale() const { return World().scale; }
  Vec3 Euler() const { return ToEuler(World().rotation); }
  void SetPosition(Vec3 position);
  void SetRotation(Quat rotation);
  void SetEuler(Vec3 degrees) { SetRotation(FromEuler(degrees)); }
  void Translate(Vec3 delta) { SetPosition(Position() + delta); }
  void Turn(Vec3 degrees) { SetLocalRotation(rotation_ * FromEuler(degrees)); }  // about its own axes
  void LookAt(Vec3 point);

  Vec3 Right() const { return Rotation() * kRight; }
  Vec3 Up() const { return Rotation() * kUp; }
  Vec3 Forward() const { return Rotation() * kForward; }
  Vec3 ToWorld(Vec3 local) const;
  Vec3 ToLocal(Vec3 world) const;
  Mat4 Matrix() const;

  // For the engine's own parts.
  Placement* GetPlacement() const { return placement_; }
  void SetPlacement(Placement* placement);  // keeps the present position; null: places itself again
  void PlaceChanged();                      // local place of this object or the size of its rectangle
  void WatchMoves(bool watch);
  // Watched objects whose place in the world changed since the last call, in place of what `out` holds.
  static void TakeMoved(std::vector<Ref<Object>>& out);

 private:
  friend class Component;
  friend class World;
  struct Place {
    Vec3 position{0};
    Quat rotation = kNoTurn;
    Vec3 scale{1};
  };

  explicit Object(std::string name) : name_(std::move(name)) {}
  ~Object() override;
  const Place& World() const;
  template <class T>
  static T* As(Component& component) {
    if constexpr (std::is_final_v<T>) {
      return component.class_ == &ClassOf<T>() ? static_cast<T*>(&component) : nullptr;
    } else {
      return dynamic_cast<T*>(&component);
    }
  }
  template <class T>
  void Collect(std::vector<Ref<T>>& all, bool hidden, bool deep) const {
    if (!hidden && !active_) return;
    for (const auto& component : components_)
      if (T* match = As<T>(*component); match && !match->Gone()) all.push_back(match);
    if (!deep) return;
    for (const Object* child : children_) child->Collect(all, hidden, true);
  }

  std::string name_;
  std::string tag_;
  Object* parent_ = nullptr;
  std::vector<Object*> children_;
  std::vector<std::unique_ptr<Component>> components_;
  Vec3 position_{0};
  Quat rotation_ = kNoTurn;
  Vec3 scale_{1};
  mutable Place world_;
  Placement* placement_ = nullptr;
  int layer_ = 0;
  mutable bool moved_ = true;  // world_ is out of date, here and in every child
  bool watched_ = false, listed_ = false;
  bool active_ = true;
  bool in_scene_ = false;  // false: part of a template
  bool live_ = false;
  bool kept_ = false;    // survives scene loads
  bool ending_ = false;  // being destroyed
};

template <class T>
Ref<T> Component::Get() const {
  return owner_->Get<T>();
}

}  // namespace engine
