/*
 * Keeps a tree of nodes whose place in the world is worked out only when it is read. A changed
 * local place marks the object and everything below it as out of date, and the next read computes
 * the parents first, then the object. Watched objects that go out of date are gathered in one list
 * shared by the whole engine until TakeMoved hands it over. An object owns its children and
 * components, while linking, entering the scene and waking go through World.
 */
#include "engine/object.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/layers.h"
#include "engine/world.h"
#include "engine/world_state.h"

namespace engine {

namespace {
// Watched objects that went out of date since the last TakeMoved, each listed once thanks to
// listed_.
std::vector<Ref<Object>> moved;
}

// Components go first, while the children below still exist; the children are plain pointers owned
// here, so each must be deleted by hand.
Object::~Object() {
  components_.clear();
  for (Object* child : children_) delete child;
}

void Object::SetName(std::string name) { name_ = std::move(name); }

void Object::SetLayer(std::string_view name) { SetLayer(LayerNumber(name)); }

std::string Object::Path() const { return parent_ ? parent_->Path() + "/" + name_ : name_; }

void Object::SetActive(bool active) {
  if (active_ == active) return;
  active_ = active;
  if (in_scene_) World::Refresh({this});
}

void Object::SetParent(Ref<Object> parent, Keep keep) {
  Object* to = parent.Get();
  if (to == parent_) return;
  // Starts at the new parent itself, so an object can't become its own parent either. With no
  // parent the loop doesn't run.
  for (const Object* above = to; above; above = above->parent_)
    if (above == this) throw std::logic_error(Path() + " can't become a child of its own child");
  // A copy, since World() returns the cache that the relinking and the setters below make stale.
  const Place place = keep == Keep::World ? World() : Place();
  const Ref<Object> from = parent_;
  World::Unlink(*this);
  World::Link(*this, to);
  if (keep == Keep::World) {
    SetRotation(place.rotation);
    // Scales multiply per axis: to keep a world scale of 3 under a parent scaled by 2, the local
    // one becomes 1.5. An axis the parent flattens to 0 gets 0 instead of a division by zero.
    const Vec3 outer = parent_ ? parent_->Scale() : Vec3(1);
    SetLocalScale({outer.x != 0 ? place.scale.x / outer.x : 0, outer.y != 0 ? place.scale.y / outer.y : 0,
                   outer.z != 0 ? place.scale.z / outer.z : 0});
    SetPosition(place.position);
  }
  World::EnterScene(*this);
  World::TellChildrenChanged(from.Get());
  World::TellChildrenChanged(parent.Get());
}

Ref<Object> Object::Child(int index) const { return children_.at(static_cast<size_t>(index)); }

std::vector<Ref<Object>> Object::Children() const { return {children_.begin(), children_.end()}; }

// Walks with its own stack instead of recursion. Without `hidden`, an inactive child is left out
// with everything below it, but this object's own flag isn't asked.
std::vector<Ref<Object>> Object::Descendants(bool hidden) const {
  std::vector<Ref<Object>> all;
  std::vector<const Object*> open{this};
  while (!open.empty()) {
    const Object* at = open.back();
    open.pop_back();
    if (at != this) all.push_back(const_cast<Object*>(at));
    // Pushed last to first, so that the first child is popped first: children B (with child D) and
    // C come out as B, D, C.
    for (auto child = at->children_.rbegin(); child != at->children_.rend(); ++child)
      if (hidden || (*child)->active_) open.push_back(*child);
  }
  return all;
}

Ref<Object> Object::Find(std::string_view path) const {
  const size_t slash = path.find('/');
  const std::string_view first = path.substr(0, slash);
  for (Object* child : children_) {
    if (child->name_ != first) continue;
    if (slash == std::string_view::npos) return child;
    // A miss goes on to the next sibling, so of two children named "Panel" the second is searched
    // when the first has no "Ok".
    if (Ref<Object> found = child->Find(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

int Object::SiblingIndex() const {
  const auto& siblings = parent_ ? parent_->children_ : World::Roots();
  return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Object::SetSiblingIndex(int index) {
  auto& siblings = parent_ ? parent_->children_ : const_cast<std::vector<Object*>&>(World::Roots());
  const auto at = std::find(siblings.begin(), siblings.end(), this);
  // Also keeps an empty list away from the clamp below, whose upper bound would be -1.
  if (at == siblings.end()) return;
  const auto to = siblings.begin() + std::clamp<long>(index, 0, static_cast<long>(siblings.size()) - 1);
  if (at == to) return;
  // Moves one entry and keeps the order of the others: in A B C D, A sent to 2 gives B C A D.
  at < to ? std::rotate(at, at + 1, to + 1) : std::rotate(to, at, at + 1);
  World::TellChildrenChanged(parent_);
}

void Object::DestroyChildren() {
  for (Ref<Object> child : Children()) Destroy(child);
}

Ref<Component> Object::Add(const ClassInfo& info) {
  Component* component = components_.emplace_back(info.make()).get();
  component->class_ = &info;
  component->owner_ = this;
  // Done before the component is woken, so that it already decides the position by then.
  if (auto* placement = dynamic_cast<Placement*>(component)) SetPlacement(placement);
  if (live_) World::Wake(*component);
  return component;
}

Ref<Component> Object::Get(std::string_view class_name) const {
  for (const auto& component : components_)
    if (component->ClassName() == class_name) return component.get();
  return nullptr;
}

std::vector<Ref<Component>> Object::GetAllInChildren(std::string_view class_name, bool hidden) const {
  std::vector<Ref<Component>> all = GetAllInChildren<Component>(hidden);
  std::erase_if(all, [&](Ref<Component> component) { return component->ClassName() != class_name; });
  return all;
}

std::vector<Ref<Component>> Object::Components() const {
  std::vector<Ref<Component>> all;
  for (const auto& component : components_) all.emplace_back(component.get());
  return all;
}

// Brings the cache up to date, asking the parent first. A local x of 1 under an unturned parent at
// x 10 with scale 2 gives 10 + 2 * 1 = 12.
const Object::Place& Object::World() const {
  if (!moved_) return world_;
  const Vec3 local = LocalPosition();
  if (parent_) {
    const Place& outer = parent_->World();
    world_ = {outer.position + outer.rotation * (outer.scale * local), outer.rotation * rotation_,
              outer.scale * scale_};
  } else {
    world_ = {local, rotation_, scale_};
  }
  moved_ = false;
  return world_;
}

// Below an object that is out of date everything is.
void Object::PlaceChanged() {
  // Stopping here is right because World() refreshes the parents before it clears an object's own
  // flag. It also means that a watched object is listed again only after its place has been read.
  if (moved_) return;
  moved_ = true;
  if (watched_ && !listed_) {
    listed_ = true;
    moved.push_back(this);
  }
  for (Object* child : children_) child->PlaceChanged();
}

void Object::WatchMoves(bool watch) {
  watched_ = watch;
  // Reading the place clears moved_; if it stayed set, PlaceChanged would return early and the
  // next move would go unlisted.
  if (watch) World();
}

void Object::TakeMoved(std::vector<Ref<Object>>& out) {
  out.clear();
  out.swap(moved);
  // Objects destroyed since they were listed leave empty entries in `out`, so callers must check
  // each one.
  for (Ref<Object> object : out)
    if (object) object->listed_ = false;
}

void Object::SetPlacement(Placement* placement) {
  // Read before the switch, while the old source of the position still answers.
  const Vec3 position = LocalPosition();
  placement_ = placement;
  SetLocalPosition(position);
}

void Object::SetLocalPosition(Vec3 position) {
  // position_ stays untouched here, as LocalPosition() doesn't read it while there is a placement.
  if (placement_) return placement_->SetLocalPosition(position);  // tells of the change itself
  position_ = position;
  PlaceChanged();
}

void Object::SetLocalRotation(Quat rotation) {
  rotation_ = rotation;
  PlaceChanged();
}

void Object::SetLocalScale(Vec3 scale) {
  // Setting the same scale again leaves the caches below valid.
  if (std::exchange(scale_, scale) != scale) PlaceChanged();
}

void Object::SetPosition(Vec3 position) { SetLocalPosition(parent_ ? parent_->ToLocal(position) : position); }

void Object::SetRotation(Quat rotation) {
  // Takes the parent's turn off first: 90 degrees in the world under a parent turned by 30 about
  // the same axis is 60 locally.
  SetLocalRotation(parent_ ? glm::inverse(parent_->Rotation()) * rotation : rotation);
}

void Object::LookAt(Vec3 point) {
  const Vec3 way = point - Position();
  // A point closer than about a millionth of a unit gives no direction, so the rotation stays.
  if (glm::dot(way, way) > 1e-12f) SetRotation(LookRotation(way));
}

Vec3 Object::ToWorld(Vec3 local) const {
  const Place& place = World();
  return place.position + place.rotation * (place.scale * local);
}

// Undoes ToWorld in reverse order: position, rotation, then scale. An axis scaled to 0 can't be
// undone and gives 0.
Vec3 Object::ToLocal(Vec3 world) const {
  const Place& place = World();
  const Vec3 turned = glm::inverse(place.rotation) * (world - place.position);
  return {place.scale.x != 0 ? turned.x / place.scale.x : 0, place.scale.y != 0 ? turned.y / place.scale.y : 0,
          place.scale.z != 0 ? turned.z / place.scale.z : 0};
}

Mat4 Object::Matrix() const {
  const Place& place = World();
  Mat4 matrix = glm::mat4_cast(place.rotation);
  // Scaling the columns of the rotation applies the scale before the turn, as ToWorld does.
  for (int axis = 0; axis < 3; ++axis) matrix[axis] *= place.scale[axis];
  matrix[3] = Vec4(place.position, 1);
  return matrix;
}

}  // namespace engine
