/*
 * Forks a child for a job and reports through its exit status: 0 when the job returned, 1 when it
 * threw a std::exception.
 */
#include "tests/support/own_process.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <exception>

#include "tests/support/fresh_folder.h"

namespace support {

pid_t InAProcess(const std::function<void()>& job) {
  // Text still buffered at the fork would be printed by both processes.
  std::fflush(nullptr);
  const pid_t child = ::fork();
  if (child != 0) return child;
  int result = 0;
  try {
    job();
  } catch (const std::exception& error) {
    std::puts(error.what());
    result = 1;
  }
  // _exit flushes no stdio buffers, so the child's own output has to go out here.
  std::fflush(nullptr);
  ::_exit(result);
}

pid_t InAFolder(const std::function<void(const std::string&)>& job) {
  return InAProcess([&] { job(FreshFolder()); });
}

bool WaitFor(pid_t process) {
  int status = 0;
  return ::waitpid(process, &status, 0) == process && WIFEXITED(status) && WEXITSTATUS(status) == 0;
}

bool WaitForAll() {
  bool good = true;
  for (int status = 0; ::wait(&status) > 0;) good = good && WIFEXITED(status) && WEXITSTATUS(status) == 0;
  return good;
}

}  // namespace support
