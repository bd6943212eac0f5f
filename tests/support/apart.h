#pragma once

#include <functional>
#include <string>

namespace support {

// Runs `work` in a process of its own, which finds no trace of earlier runs, and returns what it returns. What fails
// there fails the test here. Servers of the test go on here; their ports are not held by the other process.
std::string Apart(const std::function<std::string()>& work);

}  // namespace support
