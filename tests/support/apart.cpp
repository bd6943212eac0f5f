/*
 * Runs a function in a child process and brings its text back through a pipe. The child writes to
 * one fixed descriptor and closes those above it; the parent reads to the end and only then waits
 * for the child.
 */
#include "tests/support/apart.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <stdexcept>

#include "tests/support/own_process.h"

namespace support {

namespace {

constexpr int kReport = 3;  // the descriptor by which the answer goes back

int Results() { return testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count(); }

void Report(const std::string& answer) {
  // write may take only a part, so it goes on from there.
  for (size_t at = 0; at < answer.size();) {
    const ssize_t written = ::write(kReport, answer.data() + at, answer.size() - at);
    if (written <= 0) throw std::runtime_error("nobody reads the answer");
    at += static_cast<size_t>(written);
  }
}

}  // namespace

std::string Apart(const std::function<std::string()>& work) {
  int pipe[2];
  if (::pipe(pipe) != 0) throw std::runtime_error("no pipe");
  const pid_t child = InAProcess([&] {
    // Compared with the count after the work, so earlier results don't count as new failures.
    const int before = Results();
    ::dup2(pipe[1], kReport);
    ::closefrom(kReport + 1);
    Report(work());
    if (Results() > before) throw std::runtime_error("a check failed");
  });
  ::close(pipe[1]);
  std::string answer;
  char part[4096];
  // Ends when no writing end is open, hence the close before it. Waiting first could block both,
  // as a long answer fills the pipe.
  for (ssize_t size; (size = ::read(pipe[0], part, sizeof part)) > 0;) answer.append(part, static_cast<size_t>(size));
  ::close(pipe[0]);
  EXPECT_TRUE(WaitFor(child)) << "the other process failed";
  return answer;
}

}  // namespace support
