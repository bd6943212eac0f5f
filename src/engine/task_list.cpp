/*
 * Steps one component's tasks and delayed calls from wait to wait. Start() runs a task at once up
 * to its first wait, while Later() only sets a deadline; from then on Step() asks Due() about each
 * entry and lets Run() take it further. Await() notes the frame and the deadline of a wait, on
 * which Due() and NextLook() rely. Whatever ends is only marked, and Sweep() removes it once no
 * Start() or Step() is under way, so entries in use stay valid.
 */
#include "engine/task_list.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/clock.h"
#include "engine/component.h"
#include "engine/log.h"

namespace engine {

namespace {

// A hair's breadth of tolerance: sixty frames of 1/60 s make a second.
constexpr double kHair = 1e-5;

// Shared by the lists of all components: Await() sets it, AnyAtEnd() reads and clears it.
bool any_at_end = false;

// Begins at 1, since 0 in a TaskId means no task.
uint64_t NextNumber() {
  static uint64_t number = 0;
  return ++number;
}

void LogFailure(const Component& owner, const std::exception_ptr& error) {
  Guard([&] { return owner.Where("task"); }, [&] { std::rethrow_exception(error); });
}

}  // namespace

void TaskList::Start(Task task, TaskId& name) {
  Entry& entry = *entries_.emplace_back(std::make_unique<Entry>());
  entry.number = NextNumber();
  entry.task = std::move(task);
  name = {entry.number};
  // While this is above 0, a Stop() or Start() from within the task cannot sweep away the entry
  // that Run() still uses.
  ++depth_;
  Run(entry);
  --depth_;
  Sweep();
}

TaskId TaskList::Later(float seconds, std::function<void()> call) {
  Entry& entry = *entries_.emplace_back(std::make_unique<Entry>());
  entry.number = NextNumber();
  entry.call = std::move(call);
  Await(entry, Seconds{seconds});
  return {entry.number};
}

void TaskList::Await(Entry& entry, Wait wait) {
  entry.since = Time::Frame();
  if (const auto* scaled = std::get_if<Seconds>(&wait)) entry.due = Time::Now() + scaled->seconds;
  if (const auto* real = std::get_if<RealSeconds>(&wait)) entry.due = Time::Real() + real->seconds;
  any_at_end |= std::holds_alternative<EndOfFrame>(wait);
  entry.wait = std::move(wait);
}

bool TaskList::AnyAtEnd() { return std::exchange(any_at_end, false); }

// Only scaled seconds can be foretold on this clock; another kind of wait gives 0, a look every
// time. Waits due at 3 and 5 give 2.99999, an empty list the highest double.
double TaskList::NextLook() const {
  double next = std::numeric_limits<double>::max();
  for (const auto& entry : entries_)
    next = std::min(next, std::holds_alternative<Seconds>(entry->wait) ? entry->due - kHair : 0);
  return next;
}

bool TaskList::Due(const Entry& entry, bool end_of_frame) const {
  // A coroutine that is running must not be resumed again.
  if (entry.ended || entry.running) return false;
  if (std::holds_alternative<EndOfFrame>(entry.wait)) return end_of_frame;
  // A wait that began in this frame is over in the next one at the earliest, so a task that awaits
  // NextFrame in a loop goes round once a frame.
  if (end_of_frame || entry.since >= Time::Frame()) return false;
  if (const auto* scaled = std::get_if<Seconds>(&entry.wait))  // 0 s: the next frame, also while time stands still
    return (Time::Delta() > 0 || scaled->seconds <= 0) && Time::Now() + kHair >= entry.due;
  if (std::holds_alternative<RealSeconds>(entry.wait)) return Time::Real() + kHair >= entry.due;
  return true;
}

void TaskList::Step(bool end_of_frame) {
  ++depth_;
  // By index and with the size read anew, since a task may start others and so move the vector's
  // storage.
  for (size_t i = 0; i < entries_.size(); ++i) {
    Entry& entry = *entries_[i];
    if (!Due(entry, end_of_frame)) continue;
    if (const auto* until = std::get_if<Until>(&entry.wait)) {
      bool reached = false;
      const bool asked = Guard([&] { return owner_.Where("wait"); }, [&] { reached = until->test(); });
      // A wait whose test fails would never be reached, so its task ends here.
      if (!asked) End(entry);
      if (!reached) continue;
    }
    Run(entry);
  }
  --depth_;
  Sweep();
}

void TaskList::Run(Entry& entry) {
  if (entry.call) {
    const auto call = std::move(entry.call);
    // Marked before the call, so that a Step() from within it does not run it twice.
    entry.ended = true;
    Guard([&] { return owner_.Where("delayed call"); }, call);
    return;
  }
  entry.running = true;
  std::optional<Wait> wait = entry.task.Step();
  entry.running = false;
  if (wait) {
    // A task stopped while it ran may still come back with a wait; `ended` stays set, so it is not
    // resumed.
    Await(entry, std::move(*wait));
    return;
  }
  entry.ended = true;
  if (const auto error = entry.task.Error()) LogFailure(owner_, error);
}

// A task that ends itself is destroyed later, when it no longer runs.
void TaskList::End(Entry& entry) {
  entry.ended = true;
  // The assignment swaps, so the entry is already empty when the old coroutine's locals are
  // destroyed.
  if (!entry.running) entry.task = Task();
}

void TaskList::Stop(TaskId id) {
  for (size_t i = 0; i < entries_.size(); ++i)
    if (entries_[i]->number == id.number) End(*entries_[i]);
  Sweep();
}

void TaskList::StopTasks() {
  for (size_t i = 0; i < entries_.size(); ++i)
    if (!entries_[i]->call) End(*entries_[i]);
  Sweep();
}

void TaskList::StopAll() {
  for (size_t i = 0; i < entries_.size(); ++i) End(*entries_[i]);
  Sweep();
}

// The tasks are destroyed as it returns, since what they hold may start others.
void TaskList::Sweep() {
  if (depth_ > 0) return;
  std::vector<std::unique_ptr<Entry>> ended;
  for (auto& entry : entries_)
    if (entry->ended) ended.push_back(std::move(entry));
  if (!ended.empty()) std::erase(entries_, nullptr);
}

}  // namespace engine
