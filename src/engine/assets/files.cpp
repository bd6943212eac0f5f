/*
 * Reads and replaces whole files through POSIX calls. ReplaceFile writes a neighbouring ".new"
 * file, forces it to disk and renames it over the old one, so a reader sees either the old content
 * or the new. Failures travel as exceptions carrying errno, and ReadFile turns those into an empty
 * optional.
 */
#include "engine/assets/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <system_error>

namespace engine {

namespace {

// Closes the descriptor on every way out, exceptions included; a negative number marks a failed
// open.
struct File {
  int number;
  ~File() {
    if (number >= 0) close(number);
  }
};

[[noreturn]] void Fail(const std::string& what) { throw std::system_error(errno, std::generic_category(), what); }

// write may take only part of the bytes or be interrupted by a signal, so it goes on with the rest
// until nothing is left.
void WriteWhole(int file, std::string_view bytes) {
  while (!bytes.empty()) {
    const ssize_t written = write(file, bytes.data(), bytes.size());
    if (written < 0 && errno != EINTR) Fail("write");
    if (written > 0) bytes.remove_prefix(static_cast<size_t>(written));
  }
}

// A rename is lasting only once its folder is on disk too. Errors are ignored, as the new file is
// already in place.
void Sync(const std::string& path) {
  const File folder{open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)};
  fsync(folder.number);
}

}  // namespace

void ReplaceFile(const std::string& path, std::string_view bytes, unsigned permissions) {
  const std::string fresh = path + ".new";
  const std::string folder = std::filesystem::path(path).parent_path();
  std::filesystem::create_directories(folder);
  // A leftover from an interrupted run would make O_EXCL fail.
  std::filesystem::remove(fresh);
  try {
    const File file{open(fresh.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, permissions)};
    if (file.number < 0) Fail("open");
    WriteWhole(file.number, bytes);
    if (fsync(file.number) != 0) Fail("fsync");
    std::filesystem::rename(fresh, path);
  } catch (...) {
    std::error_code ignored;
    std::filesystem::remove(fresh, ignored);
    throw;
  }
  Sync(folder);
}

std::string ReadWhole(const std::string& path) {
  const std::string what = "can't read '" + path + "'";
  const File file{open(path.c_str(), O_RDONLY | O_CLOEXEC)};
  struct stat info {};
  if (file.number < 0 || fstat(file.number, &info) != 0) Fail(what);
  // Reads at most the size seen here; if the file shrank meanwhile, the resize below drops the
  // unused end.
  std::string bytes(static_cast<size_t>(info.st_size), '\0');
  size_t size = 0;
  for (ssize_t count = -1; count != 0;) {
    count = read(file.number, bytes.data() + size, bytes.size() - size);
    if (count < 0 && errno != EINTR) Fail(what);
    if (count > 0) size += static_cast<size_t>(count);
  }
  bytes.resize(size);
  return bytes;
}

std::optional<std::string> ReadFile(const std::string& path) try {
  return ReadWhole(path);
} catch (const std::system_error&) {
  return std::nullopt;
}

std::string Stem(std::string_view path) { return std::filesystem::path(path).stem().string(); }

}  // namespace engine
