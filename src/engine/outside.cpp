#include "engine/outside.h"

#include <chrono>
#include <condition_variable>
#include <mutex>

#include "engine/log.h"
#include "engine/main_thread.h"

namespace engine {

namespace {
std::mutex lock;
std::condition_variable changed;
int due = 0;
std::vector<std::function<void()>> posted;
}  // namespace

void Outside::Expect() {
  std::lock_guard hold(lock);
  ++due;
}

void Outside::Arrived() {
  std::lock_guard hold(lock);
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

void RunOnMainThread(std::function<void()> call) {
  std::lock_guard hold(lock);
  posted.push_back(std::move(call));
}

void RunPosted() {
  std::vector<std::function<void()>> calls;
  {
    std::lock_guard hold(lock);
    calls.swap(posted);
  }
  for (const auto& call : calls) Guard([] { return std::string("a call from another thread"); }, call);
}

}  // namespace engine
