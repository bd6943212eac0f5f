#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A text as its author wrote it, with the name to show in messages.
struct ContentFile {
  std::string name;
  std::string text;
};

// "file:line: reason", one line for each mistake found.
class ContentError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// Gathers what is wrong, so that an author sees everything at once.
class Mistakes {
 public:
  void Add(std::string_view file, int line, std::string_view reason);
  void Add(std::string_view lines) { lines_ += (lines_.empty() ? "" : "\n") + std::string(lines); }
  bool Any() const { return !lines_.empty(); }
  void Throw() const;  // a ContentError, when there are any
  const std::string& Lines() const { return lines_; }

 private:
  std::string lines_;
};

int LineAt(std::string_view text, size_t offset);  // 1 is the first

}  // namespace engine
