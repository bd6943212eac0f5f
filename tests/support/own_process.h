#pragma once

#include <sys/types.h>

#include <functional>
#include <string>

namespace support {

// The game runs once a process: these start `job` in another one and come back at once.
pid_t InAProcess(const std::function<void()>& job);
// With a data folder of its own.
pid_t InAFolder(const std::function<void(const std::string&)>& job);

bool WaitFor(pid_t process);  // false when its job threw
bool WaitForAll();

}  // namespace support
