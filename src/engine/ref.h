#pragma once

#include <cstdint>
#include <stdexcept>
#include <type_traits>
#include <typeinfo>

namespace engine {

// Thrown when an empty handle is used. The engine catches it around every hook, task and callback.
class MissingObject : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};
[[noreturn]] void ThrowMissing(const char* type);

// Base of everything a Ref can point to: objects and components.
class Tracked {
 public:
  Tracked();
  virtual ~Tracked();
  Tracked(const Tracked&) = delete;
  Tracked& operator=(const Tracked&) = delete;

  // True from Destroy() on, though the memory stays until the end of the frame.
  bool Gone() const { return gone_; }

 protected:
  void Forget();  // from now on every Ref to this reads as empty

 private:
  template <class T>
  friend class Ref;
  friend class World;
  struct Slot {
    Tracked* target;
    uint32_t version;
  };
  static Slot none_;    // what empty handles look at
  static Slot* slots_;  // grows, never shrinks

  uint32_t slot_;
  uint32_t version_;
  bool gone_ = false;
  Tracked* twin_ = nullptr;  // its copy, while the tree around it is being copied
};

// A weak handle: empty by itself once its target is destroyed, checked on every use, copied like a number.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) {
    if (target && !target->gone_) {
      const Tracked* tracked = target;
      slot_ = tracked->slot_;
      version_ = tracked->version_;
    }
  }
  template <class U>
  requires(!std::is_same_v<T, U> && std::is_convertible_v<U*, T*>) Ref(Ref<U> other)
      : slot_(other.slot_), version_(other.version_) {}

  T* Get() const {
    const Tracked::Slot& slot = Tracked::slots_[slot_];
    return slot.version == version_ ? static_cast<T*>(slot.target) : nullptr;
  }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (T* target = Get()) return *target;
    ThrowMissing(typeid(T).name());
  }
  explicit operator bool() const { return Get() != nullptr; }
  friend bool operator==(Ref a, Ref b) { return a.Get() == b.Get(); }

 private:
  template <class U>
  friend class Ref;
  uint32_t slot_ = 0;  // slot 0 is never taken
  uint32_t version_ = 0;
};

}  // namespace engine
