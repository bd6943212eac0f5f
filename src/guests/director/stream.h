#pragma once

// Something that comes every so many seconds; never while these are 0.
class Stream {
 public:
  void Every(float seconds) { seconds_ = seconds; }
  void FirstIn(float seconds) { passed_ = seconds_ - seconds; }
  void Pass(float seconds) { passed_ += seconds_ > 0 ? seconds : 0; }
  bool Due() const { return seconds_ > 0 && passed_ > seconds_; }
  void Restart() { passed_ = 0; }
  // All three at once, for streams that come as soon as they are due.
  bool Next(float seconds) {
    Pass(seconds);
    const bool due = Due();
    if (due) Restart();
    return due;
  }

 private:
  float seconds_ = 0, passed_ = 0;
};
