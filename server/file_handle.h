#pragma once

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <system_error>

namespace server {

// An open file or folder. What it creates is for its owner only.
class FileHandle {
 public:
  FileHandle(const std::filesystem::path& path, int flags) : number_(::open(path.c_str(), flags | O_CLOEXEC, 0600)) {
    if (number_ < 0) throw std::system_error(errno, std::generic_category(), "can't open '" + path.string() + "'");
  }
  FileHandle(const FileHandle&) = delete;
  FileHandle& operator=(const FileHandle&) = delete;
  ~FileHandle() { ::close(number_); }

  int operator*() const { return number_; }

 private:
  int number_;
};

}  // namespace server
