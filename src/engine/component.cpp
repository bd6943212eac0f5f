/*
 * Ties a component to its object and to the world's stepping. Switching it on or off goes through
 * World::Wake and World::Sleep, while tasks and delayed calls live in a TaskList that is made at
 * the first need. Both ways of starting work register the component with World::StepTasksOf before
 * handing the work to the list.
 */
#include "engine/component.h"

#include "engine/log.h"
#include "engine/task_list.h"
#include "engine/world_state.h"

namespace engine {

Component::Component() = default;
Component::~Component() = default;

Ref<Object> Component::object() const { return owner_; }

const std::string& Component::ClassName() const { return class_->name; }

std::string Component::Where(std::string_view what) const {
  return owner_->Path() + " " + class_->name + " " + std::string(what);
}

bool Component::ActiveInScene() const { return live_; }

void Component::SetEnabled(bool enabled) {
  if (enabled_ == enabled) return;
  enabled_ = enabled;
  // On a hidden object only the flag changes; nothing is woken here.
  if (enabled && owner_->live_) World::Wake(*this);
  if (!enabled) World::Sleep(*this);
}

TaskId Component::StartTask(Task task) {
  TaskId id;
  StartTask(id, std::move(task));
  return id;
}

void Component::StartTask(TaskId& slot, Task task) {
  // The slot is emptied before the old task is stopped, and stays empty when the new one is
  // refused below.
  StopTask(std::exchange(slot, {}));
  // Gone comes first, since the other test goes through the owner. The log likewise uses the bare
  // class name then, because Where reads the owner's path.
  if (Gone() || !owner_->ActiveInScene())
    return LogInfo("{}: not started, the object is hidden", Gone() ? ClassName() : Where("task"));
  if (!tasks_) tasks_ = std::make_unique<TaskList>(*this);
  World::StepTasksOf(*this);
  tasks_->Start(std::move(task), slot);
}

TaskId Component::Later(float seconds, std::function<void()> call) {
  // Only a destroyed component is refused; being hidden is no obstacle here, unlike in StartTask.
  if (Gone()) return {};
  if (!tasks_) tasks_ = std::make_unique<TaskList>(*this);
  World::StepTasksOf(*this);
  return tasks_->Later(seconds, std::move(call));
}

void Component::StopTask(TaskId id) {
  if (tasks_) tasks_->Stop(id);
}

void Component::StopTasks() {
  if (tasks_) tasks_->StopAll();
}

Ref<Object> Component::Child(std::string_view path) const {
  Ref<Object> found = owner_->Find(path);
  if (!found) LogMissing(owner_->Path() + " has no child '" + std::string(path) + "'");
  return found;
}

}  // namespace engine
