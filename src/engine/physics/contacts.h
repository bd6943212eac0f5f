#pragma once

#include <cstdint>
#include <vector>

#include "engine/physics/colliders.h"

namespace engine {

// Who touches whom, and telling both sides when that begins and ends. With a trigger it is a trigger contact; two
// solid colliders are in contact when one of them has a Body. Whoever is switched off leaves; whoever is destroyed
// leaves without a word.
class Contacts {
 public:
  void Step();

 private:
  using Hook = void (Component::*)(Ref<Collider>);
  enum class Kind : uint8_t { None, Trigger, Solid };
  struct Partner {
    int number = 0;
    Kind kind{};
    bool operator==(const Partner&) const = default;
  };
  struct News {
    Ref<Collider> one, other;
    Kind kind{};
    bool begins = false;
  };

  Kind KindOf(int one, int other) const;
  void Look(int number);
  void Begin(int number, Partner partner);
  void End(int number, Partner partner);
  static void Tell(const News& news);
  static void Tell(Ref<Collider> listener, Ref<Collider> other, Hook hook);

  Colliders& all_ = Colliders::All();
  std::vector<std::vector<Partner>> partners_;  // by number, each pair on both sides
  std::vector<int> restless_;
  std::vector<Partner> before_, found_;
  std::vector<News> news_;
};

}  // namespace engine
