#pragma once

#include <string>
#include <vector>

#include "engine/names.h"

class ActionBase;
class CustomBase;
namespace engine {
class MeshRenderer;
}

// What is around a guest while it does something. As locals of its routine these go by themselves, also when the guest
// is called away.
//   const Effect ripples(guest->object(), Define::OtherPrefabKey::EFF_youyong);
class Meanwhile {
 public:
  Meanwhile() = default;
  Meanwhile(const Meanwhile&) = delete;
  Meanwhile& operator=(const Meanwhile&) = delete;
};

// Pieces of its model that are hidden otherwise; an empty name is none.
class InHand : Meanwhile {
 public:
  InHand(Ref<ActionBase> holder, std::vector<const char*> props);
  ~InHand();

 private:
  Ref<ActionBase> holder_;
  std::vector<const char*> props_;
};

// A template of table "NPCInfos", at a place in the scene or on an object. Nothing when it isn't loaded.
class Effect : Meanwhile {
 public:
  Effect(const char* name, Vec3 place, Vec3 degrees = Vec3(0));
  Effect(Ref<Object> parent, const char* name, Vec3 place = Vec3(0));
  ~Effect();
  Ref<Object> object() const { return object_; }

 private:
  Ref<Object> object_;
};

// Nobody sees it or what is on it.
class Unseen : Meanwhile {
 public:
  explicit Unseen(Ref<Object> figure);
  ~Unseen();

 private:
  std::vector<Ref<engine::MeshRenderer>> parts_;
};

// It wears what its row of table "NPCInfos" has for the water.
class InSwimsuit : Meanwhile {
 public:
  explicit InSwimsuit(Ref<CustomBase> guest);
  ~InSwimsuit();

 private:
  Ref<CustomBase> guest_;
  Unseen body_;
  Ref<Object> suit_;
};
