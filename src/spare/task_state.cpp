/*
 * Steps a wrapped task from a coroutine of its own, which looks at the running and paused flags
 * before each step and calls the finished handlers after the last.
 */
#include "spare/task_state.h"

#include "frame/coroutine_manager.h"

std::shared_ptr<TaskState> TaskState::CreateTask(engine::Task task) {
  return std::make_shared<TaskState>(std::move(task));
}

void TaskState::Start() {
  running_ = true;
  CoroutineManager::Instance().StartTask(Run(shared_from_this()));
}

void TaskState::Stop() {
  running_ = false;
  stopped_ = true;
}

int TaskState::AddFinished(FinishedHandler handler) {
  finished_.emplace(++last_number_, std::move(handler));
  return last_number_;
}

engine::Task TaskState::Run(std::shared_ptr<TaskState> self) {
  // Nothing is stepped before the next frame, so handlers may still be added right after Start.
  co_await engine::NextFrame();
  while (self->running_) {
    if (self->paused_) {
      co_await engine::NextFrame();
    } else if (const std::optional<engine::Wait> wait = self->task_.Step()) {
      co_await *wait;
    } else {
      self->running_ = false;
      if (const std::exception_ptr error = self->task_.Error()) std::rethrow_exception(error);
    }
  }
  // Handlers may add or remove handlers while they are called, hence the copy.
  const auto handlers = self->finished_;
  for (const auto& [number, handler] : handlers) handler(self->stopped_);
}
