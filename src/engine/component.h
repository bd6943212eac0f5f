#pragma once

#include <functional>
#include <memory>
#include <string>
#include <type_traits>

#include "engine/class_info.h"
#include "engine/ref.h"
#include "engine/task.h"

namespace engine {

class Collider;
class Fields;
class Object;
class TaskList;

// A piece of behaviour on an object. Derived classes override the hooks they need, publicly; what a hook throws is
// logged with the object's path and ends that call only.
class Component : public Tracked {
 public:
  Component();
  ~Component() override;

  // In this order:
  virtual void OnCreate() {}     // inside Instantiate or Add, once the object is first active; parents first
  virtual void OnEnable() {}     // each time the component becomes active
  virtual void OnStart() {}      // once, before the first step, after all that the opener did in its frame
  virtual void OnFixedStep() {}  // every Time::FixedStep() of scaled time
  virtual void OnFrame() {}      // then tasks, animations and tweens
  virtual void OnLateFrame() {}
  virtual void OnDisable() {}  // each time it stops being active, also before OnDestroy
  virtual void OnDestroy() {}  // only when OnCreate has run

  virtual void OnTriggerEnter(Ref<Collider> /*other*/) {}
  virtual void OnTriggerExit(Ref<Collider> /*other*/) {}
  virtual void OnClipEvent(const std::string& /*name*/) {}  // an animation reached an event
  virtual void OnChildrenChanged() {}
  virtual void OnPause(bool /*paused*/) {}
  virtual void OnQuit() {}

  // What content may set and copies take over: f("m_guestBtn", m_guestBtn);
  virtual void Fields(engine::Fields&) {}

  Ref<Object> object() const;
  const std::string& ClassName() const;
  std::string Where(std::string_view what) const;  // "Canvas/Panel LoginWindow what", for logs
  bool Enabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  bool ActiveInScene() const;  // enabled, on an object that is active with all its parents

  // Runs the task at once up to its first wait. It ends without a sound when the object is hidden or destroyed.
  // On a hidden object nothing starts.
  TaskId StartTask(Task task);
  // The same in place of the task that `slot` names. The slot names the new one before it runs, so that a task that
  // starts its own successor leaves none that nobody can stop.
  void StartTask(TaskId& slot, Task task);
  // A call after some scaled seconds, 0 being the next frame at any time scale; goes on waiting while the object is
  // hidden, ends with the component.
  TaskId Later(float seconds, std::function<void()> call);
  void StopTask(TaskId id);
  void StopTasks();  // all tasks and delayed calls

  // Shorthands for the object's own.
  template <class T>
  Ref<T> Get() const;
  Ref<Object> Child(std::string_view path) const;  // logged once when missing; empty then

 private:
  friend class Object;
  friend class World;

  const ClassInfo* class_ = nullptr;
  Object* owner_ = nullptr;
  std::unique_ptr<TaskList> tasks_;
  bool enabled_ = true;
  bool created_ = false, started_ = false, live_ = false;
  bool ending_ = false;          // being destroyed by itself
  int steps_[3] = {-1, -1, -1};  // its places in the world's step lists
};

}  // namespace engine

#include "engine/object.h"  // IWYU pragma: export
