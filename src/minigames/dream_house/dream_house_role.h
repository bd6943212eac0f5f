#pragma once

#include "minigames/dream_house/dream_house_pieces.h"

// Somebody in the dream house. He does one thing at a time.
class DreamHouseRole : public DreamHouseBase {
 public:
  bool isDead = false;

  virtual void Dead();  // falls over
  void OnFrame() override;

 protected:
  void Do(Task task) { StartTask(doing_, std::move(task)); }
  void Play(const char* motion);
  Task WalkTo(float x);  // in the world; once he stands
  void Face(float x);    // 0: us

  TaskId doing_;
};

class DreamHousePlayer final : public DreamHouseRole {
 public:
  enum class Fate { Open, Won, Lost };
  Fate fate = Fate::Open;
  bool hasGift = false;

  bool Waits() const { return fate == Fate::Open && !isDead && !moving_ && Standing(); }
  void Win(Ref<DreamHouseItem> exit);
  void Freeze();  // somebody comes for him …
  void Fail();    // … and has got him
  void Dead() override { Fail(); }

  void OnTriggerEnter(Ref<engine::Collider> other) override;

 private:
  Task Follow(Ref<DreamHouseTrigger> trigger);
  Task Jump(float way);

  bool moving_ = false;
};

// Comes for the hero once the hero has reached one of the triggers, or once all the pins are pulled, and both stand on
// one floor.
class DreamHouseEnemy final : public DreamHouseRole {
 public:
  Ref<DreamHousePlayer> hero;
  std::vector<Ref<DreamHouseNeedle>> pins;
  std::vector<Ref<DreamHouseTrigger>> triggers;

  void Fields(engine::Fields& f) override;
  void OnStart() override { Do(Guard()); }
  void Dead() override;
  void OnTriggerEnter(Ref<engine::Collider> other) override;

 private:
  bool Roused() const;
  Task Guard();
};
