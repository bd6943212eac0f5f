#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <variant>

namespace engine {

// What a task waits for.
struct NextFrame {};
struct EndOfFrame {};
struct Seconds {  // of scaled time: stands still while the time scale is 0
  float seconds;
};
struct RealSeconds {
  float seconds;
};
struct Until {  // asked once a frame, from the next one on
  explicit Until(std::function<bool()> test) : test(std::move(test)) {}
  std::function<bool()> test;
};
using Wait = std::variant<NextFrame, EndOfFrame, Seconds, RealSeconds, Until>;

// A frame-stepped routine. Takes its parameters by value; a lambda with captures must not be one.
//   Task Guest::Wave() { co_await Seconds(2); Show(); }
//   StartTask(Wave());            // in a component: runs at once up to its first wait, ends with its object
//   co_await Wave();              // in another task: goes on when Wave has ended; what Wave throws arrives here
class [[nodiscard]] Task {
 public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  Task() = default;
  explicit Task(Handle handle) : handle_(handle) {}
  Task(Task&& other) noexcept : handle_(std::exchange(other.handle_, {})) {}
  Task& operator=(Task&& other) noexcept {
    std::swap(handle_, other.handle_);
    return *this;
  }
  ~Task() {
    if (handle_) handle_.destroy();
  }

  bool Done() const { return !handle_ || handle_.done(); }
  // Goes on from the present wait, whatever that is, to the next one and tells it; nothing once the task has ended.
  std::optional<Wait> Step();
  // What the task threw, if it ended that way.
  std::exception_ptr Error() const;

 private:
  Handle handle_;
};

struct Task::promise_type {
  struct Nested {
    promise_type& outer;
    bool await_ready();
    void await_suspend(Handle) {}
    void await_resume();
  };

  Wait wait;
  Task inner;  // the task that this one awaits at present
  std::exception_ptr error;

  Task get_return_object() { return Task(Handle::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { error = std::current_exception(); }

  template <class W>
  requires std::is_constructible_v<Wait, W> std::suspend_always await_transform(W what) {
    wait = std::move(what);
    return {};
  }
  // A web request, a bundle or an asset on its way: goes on when it is Done().
  template <class Request>
  requires requires(Request& request) { request.Done(); }
  std::suspend_always await_transform(std::shared_ptr<Request> request) {
    wait = Until(std::function<bool()>([request] { return request->Done(); }));
    return {};
  }
  Nested await_transform(Task task) {
    inner = std::move(task);
    return {*this};
  }
};

// Names one started task or delayed call; harmless once that has ended.
struct TaskId {
  uint64_t number = 0;
  explicit operator bool() const { return number != 0; }
};

}  // namespace engine
