#pragma once

#include <memory>

#include "engine/component.h"
#include "frame/task_state.h"

// Runs the tasks of plain classes: CoroutineManager::Instance().StartTask(UpdateLater(id)).
// Ends with the scene, and its tasks with it.
class CoroutineManager : public engine::Component {
 public:
  static CoroutineManager& Instance();
  static std::shared_ptr<TaskState> CreateTask(engine::Task task);  // not started yet

 private:
  static engine::Ref<CoroutineManager> _singleton;
};
