#pragma once

#include <unistd.h>

#include <filesystem>
#include <string>

// Where a test's process and those it forks keep their files; gone when it ends.
inline const struct TestFiles {
  ~TestFiles() {
    std::error_code ignored;
    if (::getpid() == owner) std::filesystem::remove_all(folder, ignored);
  }
  const pid_t owner = ::getpid();
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("resort_test_" + std::to_string(owner));
} test_files;

// A new and empty one with each call.
inline std::filesystem::path FreshFolder() {
  static int count = 0;
  const std::filesystem::path folder = test_files.folder / (std::to_string(::getpid()) + "-" + std::to_string(++count));
  std::filesystem::remove_all(folder);
  std::filesystem::create_directories(folder);
  return folder;
}
