/*
 * Counts the answers still due under one lock, and wakes whoever waits when the count falls to
 * zero.
 */
#include "engine/outside.h"

#include <chrono>
#include <condition_variable>
#include <mutex>

namespace engine {

namespace {
std::mutex lock;
std::condition_variable changed;
int due = 0;
}  // namespace

void Outside::Expect() {
  std::lock_guard hold(lock);
  ++due;
}

void Outside::Arrived() {
  std::lock_guard hold(lock);
  // An answer that comes after a timed-out wait has reset the count must not push it below zero.
  if (due > 0 && --due == 0) changed.notify_all();
}

bool Outside::Due() {
  std::lock_guard hold(lock);
  return due > 0;
}

bool Outside::WaitUntilNothingDue(int milliseconds) {
  std::unique_lock hold(lock);
  const bool came = changed.wait_for(hold, std::chrono::milliseconds(milliseconds), [] { return due == 0; });
  due = 0;  // who is that late is waited for no longer
  return came;
}

}  // namespace engine
