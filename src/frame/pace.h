#pragma once

// The world stands still while anybody holds one of these, and runs again when the last one lets go: guests, clock and
// whatever waits in scaled time. Nobody else changes the time scale.
//   const Standstill still("a lesson");
class Standstill final {
 public:
  explicit Standstill(const char* why);  // a literal; for the log
  ~Standstill();
  Standstill(const Standstill&) = delete;
  Standstill& operator=(const Standstill&) = delete;

 private:
  const char* why_;
};
