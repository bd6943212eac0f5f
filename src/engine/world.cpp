/*
 * Keeps the tree of objects and calls the hooks of their components. A change to the tree first
 * brings the live_ flags up to date and then wakes or hides components, which puts them into the
 * step lists or takes them out. Woken components wait for Start before they get their first step.
 * Ending runs the last hooks and forgets the objects at once, but their memory stays until
 * FreeMemory, because callers still read it after a hook returns. Hooks may change the shared
 * lists at nearly any point, hence the index loops and the Refs.
 */
#include "engine/world.h"

#include <algorithm>

#include "engine/clock.h"
#include "engine/fields.h"
#include "engine/log.h"
#include "engine/task_list.h"
#include "engine/world_state.h"

namespace engine {

namespace {

struct Later {
  Ref<Object> object;
  double due;
};

struct WithTasks {
  Ref<Component> component;  // empty: its tasks have ended
  double due = 0;            // Time::Now() before which none of them can go on
};

// The raw pointers in steps are blanked by Leave before a component is freed. The entries of
// starting, with_tasks and ending are Refs, since nobody takes them out when their target ends.
struct State {
  std::vector<Object*> roots;
  std::vector<Component*> steps[3];  // fixed step, frame, late frame; empty places while a step runs
  std::vector<Ref<Component>> starting;
  std::vector<WithTasks> with_tasks;
  std::vector<Later> ending;
  std::vector<Object*> dead_objects;  // freed at the end of the frame
  std::vector<std::unique_ptr<Component>> dead_components;
};

State& Lists() {
  static auto& state = *new State;  // hooks may run until the end of the process
  return state;
}

template <class Call>
void Try(const Component& component, const char* hook, Call call) {
  Guard([&] { return component.Where(hook); }, call);
}

}  // namespace

const std::vector<Object*>& World::Roots() { return Lists().roots; }

// With neither a parent nor in_scene the object is linked nowhere: it is not among the roots and
// EnterScene is not called for it.
Object* World::New(std::string name, Object* parent, bool in_scene) {
  auto* object = new Object(std::move(name));
  if (parent || in_scene) Attach(*object, parent);
  return object;
}

// Linking comes first, as EnterScene reads the flags of the parent. The parent is told last, so
// its hook finds the child already awake.
void World::Attach(Object& object, Object* parent) {
  Link(object, parent);
  EnterScene(object);
  TellChildrenChanged(parent);
}

void World::Link(Object& object, Object* parent) {
  object.parent_ = parent;
  (parent ? parent->children_ : Lists().roots).push_back(&object);
  object.moved_ = false;
  object.PlaceChanged();
}

void World::Unlink(Object& object) {
  auto& siblings = object.parent_ ? object.parent_->children_ : Lists().roots;
  const auto at = std::find(siblings.begin(), siblings.end(), &object);
  if (at != siblings.end()) siblings.erase(at);
  object.parent_ = nullptr;
  object.PlaceChanged();
}

void World::TellChildrenChanged(Object* parent) {
  if (!parent || !parent->live_) return;
  const auto& components = parent->components_;
  // Each component has its own allocation, and an ended one moves to dead_components, so the
  // reference outlasts the hook even if the vector changes.
  for (size_t i = 0; i < components.size(); ++i) {  // may change meanwhile
    Component& component = *components[i];
    if (component.class_->children_changed && component.created_ && !component.Gone())
      Try(component, "OnChildrenChanged", [&] { component.OnChildrenChanged(); });
  }
}

// A new subtree under a parent outside the scene stays outside too. Without a parent it counts as
// a root and enters.
void World::EnterScene(Object& object) {
  if (object.parent_ && !object.parent_->in_scene_ && !object.in_scene_) return;
  if (!object.in_scene_) MarkInScene(object);
  Refresh({&object});
}

void World::MarkInScene(Object& object) {
  std::vector<Object*> open{&object};
  while (!open.empty()) {
    Object* at = open.back();
    open.pop_back();
    at->in_scene_ = true;
    open.insert(open.end(), at->children_.begin(), at->children_.end());
  }
}

// First every flag below the tops is brought up to date, then the hooks run in tree order: a hook finds the whole
// scene as it will be.
void World::Refresh(const std::vector<Object*>& tops) {
  std::vector<Object*> changed;
  for (Object* top : tops) MarkLive(*top, changed);
  // Refs replace the raw pointers before the first hook runs, since a hook may end objects further
  // down the list. The flag is stored with them to notice an object that has changed again
  // meanwhile.
  std::vector<std::pair<Ref<Object>, bool>> hooks;
  for (Object* object : changed) hooks.emplace_back(object, object->live_);
  for (const auto& [object, live] : hooks) {
    if (!object) continue;
    for (Ref<Component> component : object->Components()) {
      // If the first component's OnEnable makes live_ false, the others are not woken here.
      if (!object || object->live_ != live) break;
      if (!component) continue;
      live ? Wake(*component) : Hide(*component);
    }
  }
}

// An object is live only under a live parent, so the new flag is stored before the children are
// visited. Where the flag stays the same the walk can stop, as nothing changes below. Parents come
// before their children in `changed`.
void World::MarkLive(Object& object, std::vector<Object*>& changed) {
  const bool live = object.in_scene_ && !object.ending_ && object.active_ && (!object.parent_ || object.parent_->live_);
  if (object.live_ == live) return;
  object.live_ = live;
  changed.push_back(&object);
  for (Object* child : object.children_) MarkLive(*child, changed);
}

// Creates the component on the first call, even a disabled one, and enables it only if it and its
// object allow that. Both marks are set before their hooks, so a nested call does not repeat them.
void World::Wake(Component& component) {
  if (component.ending_) return;
  if (!component.created_) {
    component.created_ = true;
    Try(component, "OnCreate", [&] { component.OnCreate(); });
  }
  // Everything is tested again because OnCreate may have ended or disabled the component or its
  // object.
  if (component.live_ || component.Gone() || !component.enabled_ || !component.owner_->live_) return;
  component.live_ = true;
  // A component that has not started waits for Start to add it to the step lists, so it gets no
  // step before that.
  if (component.started_) {
    Join(component);
  } else {
    Lists().starting.emplace_back(&component);
  }
  Try(component, "OnEnable", [&] { component.OnEnable(); });
}

// The flag and the step lists are settled before OnDisable, so a nested call returns at once. An
// entry in `starting` stays, and Start skips it.
void World::Sleep(Component& component) {
  if (!component.live_) return;
  component.live_ = false;
  Leave(component);
  Try(component, "OnDisable", [&] { component.OnDisable(); });
}

// Tasks stop only when the object itself is no longer live; Sleep alone leaves them. The flag is
// read after OnDisable, which may have changed it.
void World::Hide(Component& component) {
  Sleep(component);
  if (component.tasks_ && !component.owner_->live_) component.tasks_->StopTasks();
}

// steps_ holds the component's place in each list, or -1 if it is not there, so joining twice adds
// nothing.
void World::Join(Component& component) {
  const bool wanted[] = {component.class_->fixed_step, component.class_->frame, component.class_->late_frame};
  for (int list = 0; list < 3; ++list) {
    if (!wanted[list] || component.steps_[list] >= 0) continue;
    component.steps_[list] = static_cast<int>(Lists().steps[list].size());
    Lists().steps[list].push_back(&component);
  }
}

// Blanks the place instead of erasing it, so the places of the others and a running StepAll stay
// valid. StepAll closes the gaps.
void World::Leave(Component& component) {
  for (int list = 0; list < 3; ++list) {
    if (component.steps_[list] >= 0) Lists().steps[list][component.steps_[list]] = nullptr;
    component.steps_[list] = -1;
  }
}

void World::Start() {
  auto& starting = Lists().starting;
  for (size_t i = 0; i < starting.size(); ++i) {  // grows while it runs
    Component* component = starting[i].Get();
    // A component that slept and woke again before its start is listed twice; started_ makes the
    // second entry do nothing.
    if (!component || !component->live_ || component->started_) continue;
    component->started_ = true;
    Join(*component);
    Try(*component, "OnStart", [&] { component->OnStart(); });
  }
  starting.clear();
}

// Components that join during the step wait for the next one.
template <class Call>
void World::StepAll(int list, const char* hook, Call call) {
  auto& steps = Lists().steps[list];
  for (size_t i = 0, count = steps.size(); i < count; ++i) {
    if (Component* component = steps[i]) Try(*component, hook, [&] { call(*component); });
  }
  // Closes the gaps in order and writes the new places back: A, empty, C becomes A, C, and C's
  // place goes from 2 to 1. With a stale place Leave would blank another component.
  size_t kept = 0;
  for (Component* component : steps) {
    if (!component) continue;
    component->steps_[list] = static_cast<int>(kept);
    steps[kept++] = component;
  }
  steps.resize(kept);
}

void World::FixedStep() {
  StepAll(0, "OnFixedStep", [](Component& component) { component.OnFixedStep(); });
}

void World::Frame() {
  StepAll(1, "OnFrame", [](Component& component) { component.OnFrame(); });
}

void World::LateFrame() {
  StepAll(2, "OnLateFrame", [](Component& component) { component.OnLateFrame(); });
}

// Enters the component unless it has a place, and sets due to 0 so that the next Tasks call looks
// at it without waiting. The component must have a task list.
void World::StepTasksOf(Component& component) {
  auto& with_tasks = Lists().with_tasks;
  int& place = component.tasks_->place;
  if (place < 0) {
    place = static_cast<int>(with_tasks.size());
    with_tasks.push_back({&component, 0});
  }
  with_tasks[place].due = 0;
}

void World::Tasks(bool end_of_frame) {
  auto& with_tasks = Lists().with_tasks;
  if (end_of_frame && !TaskList::AnyAtEnd()) return;
  size_t over = 0;
  for (size_t i = 0; i < with_tasks.size(); ++i) {  // grows while it runs
    if (!end_of_frame && Time::Now() < with_tasks[i].due) continue;
    if (Component* component = with_tasks[i].component.Get()) {
      component->tasks_->Step(end_of_frame);
      // Indexed anew, as tasks may have added entries during Step and moved the storage.
      with_tasks[i].due = component->tasks_->NextLook();
      if (!component->tasks_->Empty()) continue;
      component->tasks_->place = -1;
    }
    with_tasks[i] = {};
    ++over;
  }
  // Tidies up only once a quarter of the places are empty: of 8 entries, 1 is too few (4 < 8) and
  // 2 are enough.
  if (over * 4 < with_tasks.size()) return;
  std::erase_if(with_tasks, [](const WithTasks& one) { return !one.component; });
  // The entries have moved, and StepTasksOf would reset another component's due through an old
  // place.
  for (size_t i = 0; i < with_tasks.size(); ++i) with_tasks[i].component->tasks_->place = static_cast<int>(i);
}

void World::TellAll(const char* hook, void (*call)(Component&)) {
  for (Ref<Component> component : engine::FindAll<Component>(true))
    if (component && component->live_) Try(*component, hook, [&] { call(*component); });
}

// Takes the whole subtree out. ending_ makes the object count as not live, so Refresh puts
// everything below to sleep before any OnDestroy runs. Then come the final hooks, the unlinking,
// the forgetting and the stopping of tasks. Only the top object is queued for deletion, and its
// former parent is told last.
void World::End(Object& object) {
  if (object.Gone() || object.ending_) return;
  object.ending_ = true;
  Refresh({&object});
  // Repeats until a pass has told no component of its end, so children attached by a hook get
  // theirs too.
  while (EndHooks(object)) {  // again for what a hook has moved here
  }
  if (object.Gone()) return;  // a hook destroyed something above
  Object* parent = object.parent_;
  // A template without a parent was never put among the roots.
  if (parent || object.in_scene_) Unlink(object);
  Forget(object);
  StopTasks(object);
  Lists().dead_objects.push_back(&object);
  TellChildrenChanged(parent);
}

// An object that a hook moves elsewhere lives on, and is created anew if it was told of its end.
bool World::EndHooks(Object& object) {
  bool told = false;
  for (Ref<Component> handle : object.Components()) {
    if (!handle) continue;
    Component& component = *handle;
    // Catches components that a hook has woken since the Refresh in End.
    if (!object.live_) Sleep(component);
    // A hook has moved the object to a live place, so the remaining components keep their state.
    if (object.live_) return told;
    // Clearing the mark first means a nested call does not run OnDestroy twice. With started_
    // cleared as well, a survivor goes through OnCreate and OnStart again.
    if (!std::exchange(component.created_, false)) continue;
    component.started_ = false;
    Try(component, "OnDestroy", [&] { component.OnDestroy(); });
    if (component.tasks_) component.tasks_->StopAll();
    told = true;
  }
  // A child that a hook has given another parent is passed over.
  for (Ref<Object> child : object.Children())
    if (child && child->parent_ == &object) told |= EndHooks(*child);
  return told;
}

void World::Forget(Object& object) {
  static_cast<Tracked&>(object).Forget();
  for (const auto& component : object.components_) component->Forget();
  for (Object* child : object.children_) Forget(*child);
}

// Destroying a task may run code, which by now finds none of these objects.
void World::StopTasks(const Object& object) {
  for (const auto& component : object.components_)
    if (component->tasks_) component->tasks_->StopAll();
  for (const Object* child : object.children_) StopTasks(*child);
}

// Follows the order of ending an object, for one component. ending_ keeps Wake from reviving it
// during its last hooks.
void World::End(Component& component) {
  if (component.Gone() || component.ending_) return;
  component.ending_ = true;
  Sleep(component);
  if (std::exchange(component.created_, false)) Try(component, "OnDestroy", [&] { component.OnDestroy(); });
  component.Forget();
  if (component.tasks_) component.tasks_->StopAll();
  // The object holds its placement separately and must let go of it before the component is freed.
  if (dynamic_cast<Placement*>(&component)) component.owner_->SetPlacement(nullptr);
  auto& siblings = component.owner_->components_;
  const auto at =
      std::find_if(siblings.begin(), siblings.end(), [&](const auto& one) { return one.get() == &component; });
  if (at == siblings.end()) return;
  // Kept alive until FreeMemory, since the component may be ending itself from one of its own
  // hooks.
  Lists().dead_components.push_back(std::move(*at));
  siblings.erase(at);
}

void World::DestroyLater(Ref<Object> object, float seconds) {
  Lists().ending.push_back({object, Time::Now() + seconds});
}

// Ends the objects whose time has come, then frees everything ended so far. No hook of those
// objects may still be running when this is called.
void World::FreeMemory() {
  auto& ending = Lists().ending;
  // By index, because hooks may add entries through DestroyLater.
  for (size_t i = 0; i < ending.size(); ++i)
    if (ending[i].due <= Time::Now() && ending[i].object) End(*ending[i].object);
  std::erase_if(ending, [](const Later& later) { return !later.object; });
  // Components go first, as they may look at their objects to the end.
  std::exchange(Lists().dead_components, {}).clear();
  // The list is taken out first, so objects that end during the deletions wait for the next call.
  for (Object* object : std::exchange(Lists().dead_objects, {})) delete object;
}

// The scene object serves only as a container: the children of its copy become roots, and they are
// moved out before the emptied copy is deleted. One Refresh for all of them lets the first hook
// find the whole scene.
void World::EnterRoots(const Object& scene) {
  Object* copy = Copy(scene);
  const std::vector<Object*> roots = std::exchange(copy->children_, {});
  copy->in_scene_ = false;
  delete copy;
  for (Object* root : roots) {
    root->parent_ = nullptr;
    Lists().roots.push_back(root);
    MarkInScene(*root);
  }
  Refresh(roots);
}

void World::ClearScene(bool kept_too) {
  const auto ends = [&](Ref<Object> root) { return root && (kept_too || !root->kept_); };
  // The limit keeps hooks that make a new object each time from holding this up forever; what is
  // left after ten rounds stays.
  for (int round = 0; round < 10; ++round) {  // hooks may make new objects
    const std::vector<Ref<Object>> roots = engine::Roots();
    if (std::none_of(roots.begin(), roots.end(), ends)) return;
    for (Ref<Object> root : roots)
      if (ends(root)) End(*root);
  }
}

// Works in two passes, with twin_ on the originals as a temporary map from old to new. A reference
// may point to an object copied later, so it can be turned only when all copies exist. The map is
// cleared on failure too, or it would point to deleted copies. The result is not linked anywhere
// yet.
Object* World::Copy(const Object& original) {
  auto* copy = new Object(original.name_);
  try {
    Twins(original, *copy);
    FollowTwins(original);
  } catch (...) {
    ForgetTwins(original);
    delete copy;
    throw;
  }
  ForgetTwins(original);
  return copy;
}

void World::Twins(const Object& original, Object& copy) {
  const_cast<Object&>(original).twin_ = &copy;
  copy.tag_ = original.tag_;
  copy.layer_ = original.layer_;
  copy.active_ = original.active_;
  copy.position_ = original.position_;
  copy.rotation_ = original.rotation_;
  copy.scale_ = original.scale_;
  copy.components_.reserve(original.components_.size());
  for (const auto& from : original.components_) {
    Component& to = *copy.Add(*from->class_);
    to.enabled_ = from->enabled_;
    from->twin_ = &to;
    FieldsFrom(to, *from);
  }
  copy.children_.reserve(original.children_.size());
  for (const Object* child : original.children_) {
    auto* twin = new Object(child->name_);
    twin->parent_ = &copy;
    // Linked before it is filled, so that if a copy below throws, the child can still be reached
    // from its parent.
    copy.children_.push_back(twin);
    Twins(*child, *twin);
  }
}

// SetParent does the linking itself when the world place is to be kept. Otherwise the local values
// stay as they are under the new parent.
void World::Put(Object& copy, Object* parent, Keep keep) {
  if (keep == Keep::World && parent) return copy.SetParent(parent, keep);
  Attach(copy, parent);
}

// Both must be of the same class, as one list of fields serves to reach into either.
void World::FieldsFrom(Component& to, const Component& from) {
  for (const FieldInfo& field : from.class_->Fields(to)) field.kind->copy(field.In(to), field.In(from));
}

// Once the whole tree has its copies, references into the original turn to them.
void World::FollowTwins(const Object& original) {
  for (const auto& from : original.components_) {
    auto& to = static_cast<Component&>(*from->twin_);
    for (const FieldInfo& field : to.class_->Fields(to))
      if (field.kind->follow) field.kind->follow(field.In(to));
  }
  for (const Object* child : original.children_) FollowTwins(*child);
}

void World::ForgetTwins(const Object& original) {
  const_cast<Object&>(original).twin_ = nullptr;
  for (const auto& from : original.components_) from->twin_ = nullptr;
  for (const Object* child : original.children_) ForgetTwins(*child);
}

// Searches depth first in tree order; roots and children are pushed backwards so that the first is
// taken first. Inactive subtrees are skipped. For a/b, each object named a is asked for b, and the
// search goes on if it has none.
Ref<Object> Find(std::string_view name_or_path) {
  const size_t slash = name_or_path.find('/');
  const std::string_view first = name_or_path.substr(0, slash);
  std::vector<Ref<Object>> open;
  for (auto root = World::Roots().rbegin(); root != World::Roots().rend(); ++root) open.emplace_back(*root);
  while (!open.empty()) {
    const Ref<Object> at = open.back();
    open.pop_back();
    if (!at->ActiveInScene()) continue;
    if (at->Name() == first) {
      if (slash == std::string_view::npos) return at;
      if (Ref<Object> found = at->Find(name_or_path.substr(slash + 1))) return found;
    }
    for (int i = at->ChildCount(); i-- > 0;) open.push_back(at->Child(i));
  }
  return nullptr;
}

std::vector<Ref<Object>> Roots() { return {World::Roots().begin(), World::Roots().end()}; }

Ref<Object> NewObject(std::string name, Ref<Object> parent) { return World::New(std::move(name), parent.Get(), true); }

// Differs from NewObject only without a parent, where the object stays outside the scene instead
// of becoming a root.
Ref<Object> NewTemplateObject(std::string name, Ref<Object> parent) {
  return World::New(std::move(name), parent.Get(), false);
}

Ref<Object> Instantiate(Ref<Object> original, Ref<Object> parent, Keep keep) {
  Ref<Object> copy = World::Copy(*original);
  // Renamed before Put, whose hooks may already read the name.
  copy->SetName(original->Name() + "(Clone)");
  World::Put(*copy, parent.Get(), keep);
  return copy;
}

Ref<Object> Instantiate(Ref<Object> original, Vec3 position, Quat rotation, Ref<Object> parent) {
  Ref<Object> copy = World::Copy(*original);
  copy->SetName(original->Name() + "(Clone)");
  // The copy has no parent yet, so these are world values, and Keep::World preserves them under
  // the parent.
  copy->SetLocalPosition(position);
  copy->SetLocalRotation(rotation);
  World::Put(*copy, parent.Get(), Keep::World);
  return copy;
}

void Destroy(Ref<Object> object) {
  if (object) World::End(*object);
}

void Destroy(Ref<Component> component) {
  if (component) World::End(*component);
}

void Destroy(Ref<Object> object, float after_seconds) {
  if (object) World::DestroyLater(object, after_seconds);
}

void KeepAcrossScenes(Ref<Object> object) {
  // ClearScene decides by root and ends whole trees, so the object must become a root to be
  // spared.
  object->SetParent(nullptr);
  World::KeepRoot(*object);
}

}  // namespace engine
