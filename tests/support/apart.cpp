#include "tests/support/apart.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <exception>

namespace support {

namespace {

constexpr int kReport = 3;  // the descriptor by which the answer goes back

int Results() { return testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count(); }

[[noreturn]] void Work(const std::function<std::string()>& work, int report) {
  const int before = Results();
  ::dup2(report, kReport);
  ::closefrom(kReport + 1);
  std::string answer;
  try {
    answer = work();
  } catch (const std::exception& error) {
    ADD_FAILURE() << error.what();
  }
  for (size_t at = 0; at < answer.size();) {
    const ssize_t written = ::write(kReport, answer.data() + at, answer.size() - at);
    if (written <= 0) break;
    at += static_cast<size_t>(written);
  }
  std::fflush(nullptr);
  ::_exit(Results() > before ? 1 : 0);
}

}  // namespace

std::string Apart(const std::function<std::string()>& work) {
  int pipe[2];
  if (::pipe(pipe) != 0) throw std::runtime_error("no pipe");
  std::fflush(nullptr);
  const pid_t child = ::fork();
  if (child == 0) Work(work, pipe[1]);
  ::close(pipe[1]);
  std::string answer;
  char part[4096];
  for (ssize_t size; (size = ::read(pipe[0], part, sizeof part)) > 0;) answer.append(part, static_cast<size_t>(size));
  ::close(pipe[0]);
  int status = 0;
  ::waitpid(child, &status, 0);
  EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) == 0) << "the other process failed";
  return answer;
}

}  // namespace support
