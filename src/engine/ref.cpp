/*
 * Keeps the table through which every Ref finds its target. A Ref holds a slot number and a
 * version, and reads as empty once the two versions differ.
 */
#include "engine/ref.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <string>
#include <vector>

namespace engine {

namespace {

std::vector<uint32_t>& FreeSlots() {
  static auto& free = *new std::vector<uint32_t>;  // outlives every static object
  return free;
}

}  // namespace

constinit Tracked::Slot Tracked::none_{};
constinit Tracked::Slot* Tracked::slots_ = &none_;

Tracked::Tracked() {
  static uint32_t count = 1, room = 1;
  auto& free = FreeSlots();
  if (!free.empty()) {
    slot_ = free.back();
    free.pop_back();
  } else {
    // Slot 0 is kept for empty handles, so the count starts at 1 and the first object already
    // moves the table to new memory.
    if (count == room) {
      room *= 2;
      Slot* larger = new Slot[room]{};
      std::copy(slots_, slots_ + count, larger);
      if (slots_ != &none_) delete[] slots_;
      slots_ = larger;
    }
    slot_ = count++;
  }
  Slot& slot = slots_[slot_];
  slot.target = this;
  version_ = ++slot.version;
}

Tracked::~Tracked() { Forget(); }

void Tracked::Forget() {
  if (gone_) return;
  gone_ = true;
  // A new version empties all old handles before the slot is used again: 1 while first taken, 2
  // when free, 3 for the next owner.
  ++slots_[slot_].version;
  FreeSlots().push_back(slot_);
}

void ThrowMissing(const char* type) {
  int failed = 0;
  std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type, nullptr, nullptr, &failed), std::free);
  throw MissingObject(std::string("there is no ") + (failed ? type : name.get()) + " any more, or there never was");
}

}  // namespace engine
