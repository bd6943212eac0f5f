#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/task.h"

namespace engine {

class Component;

// The running tasks and delayed calls of one component.
class TaskList {
 public:
  explicit TaskList(Component& owner) : owner_(owner) {}

  void Start(Task task, TaskId& name);  // named before it runs
  TaskId Later(float seconds, std::function<void()> call);
  void Stop(TaskId id);
  void StopTasks();  // but not the delayed calls
  void StopAll();
  void Step(bool end_of_frame);
  bool Empty() const { return entries_.empty(); }
  double NextLook() const;  // Time::Now() before which Step() would find nothing to do
  static bool AnyAtEnd();   // somebody waits for the end of this frame; asked once, right before it

  int place = -1;  // among those that the world steps

 private:
  struct Entry {
    uint64_t number = 0;
    Task task;
    std::function<void()> call;  // of a delayed call, instead of a task
    Wait wait;
    double due = 0;
    int64_t since = 0;  // frame in which the wait began
    bool running = false, ended = false;
  };
  bool Due(const Entry& entry, bool end_of_frame) const;
  void Run(Entry& entry);
  void Await(Entry& entry, Wait wait);
  void End(Entry& entry);
  void Sweep();

  Component& owner_;
  std::vector<std::unique_ptr<Entry>> entries_;  // in starting order; entries stay put while the list grows
  int depth_ = 0;
};

}  // namespace engine
