#pragma once

#include <functional>
#include <map>
#include <memory>

#include "engine/task.h"

// A task that can be paused, resumed and stopped, and tells when it has ended.
class TaskState : public std::enable_shared_from_this<TaskState> {
 public:
  using FinishedHandler = std::function<void(bool manual)>;  // manual: ended by Stop

  explicit TaskState(engine::Task task) : task_(std::move(task)) {}
  static std::shared_ptr<TaskState> CreateTask(engine::Task task);  // not started yet

  bool Running() const { return running_; }
  bool Paused() const { return paused_; }
  void Start();
  void Stop();  // takes effect after the wait that the task is in
  void Pause() { paused_ = true; }
  void Unpause() { paused_ = false; }
  int AddFinished(FinishedHandler handler);  // gives the number for RemoveFinished
  void RemoveFinished(int number) { finished_.erase(number); }

 private:
  static engine::Task Run(std::shared_ptr<TaskState> self);

  engine::Task task_;
  bool running_ = false, paused_ = false, stopped_ = false;
  std::map<int, FinishedHandler> finished_;
  int last_number_ = 0;
};
