#pragma once

#include <vector>

#include "engine/physics/colliders.h"

namespace engine {

// Who touches which trigger, and telling both sides when that begins and ends. Whoever is switched off leaves; whoever
// is destroyed leaves without a word.
class Contacts {
 public:
  void Step();

 private:
  using Hook = void (Component::*)(Ref<Collider>);
  struct News {
    Ref<Collider> one, other;
    bool begins = false;
  };

  bool Notice(int one, int other) const;
  void Look(int number);
  void Begin(int number, int partner);
  void End(int number, int partner);
  static void Tell(const News& news);
  static void Tell(Ref<Collider> listener, Ref<Collider> other, Hook hook);

  Colliders& all_ = Colliders::All();
  std::vector<std::vector<int>> partners_;  // by number, each pair on both sides
  std::vector<int> restless_, before_, found_;
  std::vector<News> news_;
};

}  // namespace engine
