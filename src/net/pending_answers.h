#pragma once

#include <chrono>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

// Tells engine::Outside what the server owes, so that a run that is faster than the clock waits for its answers. A
// server that leaves an answer out is waited for no more until it speaks again.
class PendingAnswers {
 public:
  ~PendingAnswers() { Forget(); }

  void Sent(const std::string& id);  // a request, or "0" for the attempt to connect
  void Forget();                     // the connection has ended
  void GiveUpLate();                 // once a frame

  // From any thread.
  void Came(std::string_view line);
  void ReadEnded();  // all lines of one read have come: now the game may go on

 private:
  struct Due {
    int number = 0;  // of the request's id
    std::chrono::steady_clock::time_point since;
    std::string after;  // the reply that answered an equal request before it: its other lines are none to this one
  };

  std::mutex lock_;
  std::vector<Due> due_;
  int came_ = 0;         // answers whose read has not ended
  bool silent_ = false;  // an answer did not come in time
};
