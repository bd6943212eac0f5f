#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "engine/physics/collider.h"
#include "engine/physics/grid.h"

namespace engine {

// The live colliders of the scene and where they are, for the parts of the physics. Each has a number while it lives.
class Colliders {
 public:
  struct Entry {
    Collider* collider = nullptr;  // null once it is switched off
    Ref<Collider> handle;
    Object* object = nullptr;
    Volume volume;
    uint64_t since = 0;  // grows with each collider that appears
    int next = -1;       // on the same object, in a ring
    bool trigger = false;
    bool mover = false;
    bool late = false;      // a mover whose volume is out of date
    bool restless = false;  // among the restless ones
  };

  static Colliders& All();

  void Add(Collider& collider, bool mover);
  void Remove(Collider& collider);
  void Update(const Collider& collider);  // its shape or trigger flag has changed
  void PlaceMover(const Collider& mover, Vec3 position);
  Volume VolumeOf(const Collider& collider) const;  // after Sync()

  void Sync();        // takes over what has moved, but for movers, which nobody bumps into
  void SyncMovers();  // everything

  const Entry& operator[](int number) const { return entries_[number]; }
  int On(const Object& object) const;  // one of its colliders, or -1
  Grid& Solids() { return solids_; }
  Grid& Triggers() { return triggers_; }
  Grid& Movers() { return movers_; }

  // Those that appeared, moved, changed or were switched off since the last call. The latter keep their numbers until
  // Release.
  void TakeRestless(std::vector<int>& out);
  void Release(int number) { free_.push_back(number); }

 private:
  void Refresh(int number);
  void Disturb(int number);
  void Moved(int number);
  Grid& PlacesOf(const Entry& entry) { return entry.mover ? movers_ : entry.trigger ? triggers_ : solids_; }

  std::vector<Entry> entries_;
  std::vector<int> free_, late_, restless_;
  std::vector<Ref<Object>> moved_;  // kept for its room
  std::unordered_map<const Object*, int> on_object_;
  Grid solids_, triggers_, movers_;
  uint64_t count_ = 0;
};

}  // namespace engine
