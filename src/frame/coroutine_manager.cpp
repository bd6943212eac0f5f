/*
 * Creates the task runner on first use, and anew when the Ref reads empty because the scene took
 * the old one with it.
 */
#include "frame/coroutine_manager.h"

#include "engine/world.h"

engine::Ref<CoroutineManager> CoroutineManager::_singleton;

CoroutineManager& CoroutineManager::Instance() {
  if (!_singleton) _singleton = engine::NewObject("CoroutineManager")->Add<CoroutineManager>();
  return *_singleton;
}
