#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/object.h"

namespace engine {

// What object.cpp, component.cpp, scenes and the frame loop share: who is in the scene, who is stepped, who is gone.
class World {
 public:
  static Object* New(std::string name, Object* parent, bool in_scene);
  static Object* Copy(const Object& original);  // outside the scene, without parent
  static Tracked* TwinOf(Tracked* original) { return original->twin_ ? original->twin_ : original; }

  static void Attach(Object& object, Object* parent);  // a new one, with its hooks
  static void Link(Object& object, Object* parent);    // at the end of its children or of the roots
  static void Unlink(Object& object);
  static void TellChildrenChanged(Object* parent);  // none for a root
  static void EnterScene(Object& object);           // with all below, when it now stands there
  // Active flags or parents have changed: wakes and puts to sleep.
  static void Refresh(const std::vector<Object*>& tops);
  static void Wake(Component& component);
  static void Sleep(Component& component);
  static void Hide(Component& component);  // with its object
  static void End(Object& object);
  static void End(Component& component);
  static void Put(Object& copy, Object* parent, Keep keep);  // a fresh copy into the scene, or into a template
  static void KeepRoot(Object& root) { root.kept_ = true; }
  static void DestroyLater(Ref<Object> object, float seconds);

  static const std::vector<Object*>& Roots();
  static void EnterRoots(const Object& scene);  // copies of its children become roots, all at once
  static void ClearScene(bool kept_too);
  static void StepTasksOf(Component& component);  // from now on

  // The steps of a frame.
  static void Start();
  static void FixedStep();
  static void Frame();
  static void Tasks(bool end_of_frame);
  static void LateFrame();
  static void FreeMemory();
  static void TellAll(const char* hook, void (*call)(Component&));  // every live component

 private:
  static void FieldsFrom(Component& to, const Component& from);
  static void Twins(const Object& original, Object& copy);
  static void FollowTwins(const Object& original);
  static void MarkInScene(Object& object);
  static void MarkLive(Object& object, std::vector<Object*>& changed);
  static void Forget(Object& object);
  static void StopTasks(const Object& object);
  static bool EndHooks(Object& object);  // false when there was nobody to tell
  static void ForgetTwins(const Object& original);
  static void Join(Component& component);
  static void Leave(Component& component);
  template <class Call>
  static void StepAll(int list, const char* hook, Call call);
};

}  // namespace engine
