/*
 * Keeps a numbered entry for each live collider and its box in one of three grids: solids,
 * triggers or movers. Moves reported by objects come in through Sync, which refreshes volumes at
 * once, except those of movers, which wait for SyncMovers. Whatever changes is also put on the
 * restless list, from which the contacts are worked out.
 */
#include "engine/physics/colliders.h"

#include <utility>

namespace engine {

Colliders& Colliders::All() {
  static auto& all = *new Colliders;  // colliders may end after every static object
  return all;
}

void Colliders::Add(Collider& collider, bool mover) {
  int number = static_cast<int>(entries_.size());
  if (free_.empty()) {
    entries_.emplace_back();
  } else {
    number = free_.back();
    free_.pop_back();
  }
  collider.number_ = number;
  // Wipes what a former holder of the number left behind, its flags included.
  Entry& entry = entries_[number] = {};
  entry.collider = &collider;
  entry.handle = &collider;
  entry.object = collider.object().Get();
  // Numbers are used again but this count is not, so it gives the order of appearance.
  entry.since = ++count_;
  entry.mover = mover;

  const auto [first, alone] = on_object_.emplace(entry.object, number);
  // The first on an object points to itself, later ones go in behind the known one: with 4 alone,
  // adding 7 makes 4 point to 7 and 7 to 4.
  entry.next = alone ? number : std::exchange(entries_[first->second].next, number);
  entry.object->WatchMoves(true);
  Refresh(number);
}

void Colliders::Remove(Collider& collider) {
  // A second Remove finds -1 and does nothing.
  const int number = std::exchange(collider.number_, -1);
  if (number < 0) return;
  Entry& entry = entries_[number];
  PlacesOf(entry).Remove(number);
  if (entry.next == number) {
    on_object_.erase(entry.object);
    entry.object->WatchMoves(false);
  } else {
    int before = entry.next;
    while (entries_[before].next != number) before = entries_[before].next;
    entries_[before].next = entry.next;
    // The map may have named the one that leaves, so it now names a neighbour that stays.
    on_object_[entry.object] = before;
  }
  entry.collider = nullptr;
  // The number is not free yet: the contacts must first end its pairs, and then call Release.
  Disturb(number);
}

void Colliders::Update(const Collider& collider) {
  if (collider.number_ >= 0) Refresh(collider.number_);
}

// Alone on its object, a mover needs no report of its own move.
void Colliders::PlaceMover(const Collider& mover, Vec3 position) {
  const int number = mover.number_;
  const Entry& entry = entries_[number];
  const bool alone = entry.next == number;
  if (alone) entry.object->WatchMoves(false);
  entry.object->SetPosition(position);
  if (alone) entry.object->WatchMoves(true);
  // Stands in for the report left out above; without it the old volume would stay in use.
  Moved(number);
}

Volume Colliders::VolumeOf(const Collider& collider) const {
  const Entry& entry = entries_[collider.number_];
  // Sync leaves movers late, so their volume is then worked out from the object.
  return entry.late ? collider.WorldVolume() : entry.volume;
}

int Colliders::On(const Object& object) const {
  const auto found = on_object_.find(&object);
  return found == on_object_.end() ? -1 : found->second;
}

void Colliders::Sync() {
  Object::TakeMoved(moved_);
  for (const Ref<Object> object : moved_) {
    const int first = object ? On(*object) : -1;
    if (first < 0) continue;
    object->Position();  // only an object whose place has been read reports its next move
    int number = first;
    do {
      Moved(number);
      number = entries_[number].next;
    } while (number != first);
  }
}

void Colliders::SyncMovers() {
  Sync();
  for (int number : late_)
    if (entries_[number].late && entries_[number].collider) Refresh(number);
  late_.clear();
}

void Colliders::Moved(int number) {
  Entry& entry = entries_[number];
  if (!entry.mover) {
    Refresh(number);
  } else if (!entry.late) {
    // However often a mover moves between two queries, it is listed and refreshed once.
    entry.late = true;
    late_.push_back(number);
  }
}

void Colliders::Refresh(int number) {
  Entry& entry = entries_[number];
  entry.late = false;
  const bool trigger = !entry.mover && entry.collider->Trigger();
  // Must come before the flag changes, because PlacesOf picks the grid by it.
  if (trigger != entry.trigger) PlacesOf(entry).Remove(number);
  entry.trigger = trigger;
  entry.volume = entry.collider->WorldVolume();
  if (entry.volume.kind == Volume::Kind::None) {
    PlacesOf(entry).Remove(number);
  } else {
    PlacesOf(entry).Put(number, entry.volume.Around());
  }
  Disturb(number);
}

void Colliders::Disturb(int number) {
  if (std::exchange(entries_[number].restless, true)) return;
  restless_.push_back(number);
}

void Colliders::TakeRestless(std::vector<int>& out) {
  out.clear();
  // Hands over the list and keeps the room of the old one for the next round.
  out.swap(restless_);
  for (int number : out) entries_[number].restless = false;
}

}  // namespace engine
