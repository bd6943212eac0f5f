#pragma once

namespace engine {

// Things the world outside owes us: an answer of the server, a web request. A headless run that steps faster than the
// clock holds its frames while one is due, so that time-outs mean the same at every speed. All calls from any thread.
class Outside {
 public:
  static void Expect();   // one answer is due
  static void Arrived();  // it came, or is no longer waited for
  static bool Due();
  // False when time ran out: what is still due then holds up no frame any more.
  static bool WaitUntilNothingDue(int milliseconds);
};

}  // namespace engine
