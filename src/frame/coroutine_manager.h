#pragma once

#include "engine/component.h"

// Runs the tasks of plain classes: CoroutineManager::Instance().StartTask(UpdateLater(id)).
// Ends with the scene, and its tasks with it.
class CoroutineManager : public engine::Component {
 public:
  static CoroutineManager& Instance();

 private:
  static engine::Ref<CoroutineManager> _singleton;
};
