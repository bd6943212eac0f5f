#include "engine/task.h"

namespace engine {

std::optional<Wait> Task::Step() {
  if (Done()) return std::nullopt;
  promise_type& self = handle_.promise();
  if (!self.inner.Done()) {
    if (auto wait = self.inner.Step()) return wait;
  }
  handle_.resume();
  if (handle_.done()) return std::nullopt;
  return self.wait;
}

std::exception_ptr Task::Error() const { return handle_ && handle_.done() ? handle_.promise().error : nullptr; }

// Runs the awaited task at once up to its first wait, which becomes the wait of the outer one.
bool Task::promise_type::Nested::await_ready() {
  const auto first = outer.inner.Step();
  if (first) outer.wait = *first;
  return !first;
}

void Task::promise_type::Nested::await_resume() {
  const std::exception_ptr error = outer.inner.Error();
  outer.inner = Task();
  if (error) std::rethrow_exception(error);
}

}  // namespace engine
