/*
 * Compiles a content folder and writes the resulting files below the output folder. Mistakes and
 * notes go to stderr, but only mistakes prevent writing, with exit code 1. Wrong usage gives 2,
 * and an exception ends in the handler of main with 1.
 */
#include <fmt/format.h>

#include <fstream>
#include <stdexcept>

#include "tools/plan/plan.h"

namespace {

// Files that did not change keep their time, so that nothing is packed again for them.
void Write(const std::filesystem::path& file, const std::string& text) {
  if (std::filesystem::exists(file) && plan::ReadFile(file) == text) return;
  std::filesystem::create_directories(file.parent_path());
  // Binary mode keeps line ends as they are in the text.
  std::ofstream out(file, std::ios::binary);
  out << text;
  // Flushing here brings out write errors that the destructor would swallow.
  if (!out.flush()) throw std::runtime_error("cannot write " + file.string());
}

}  // namespace

int main(int count, char** arguments) try {
  if (count != 3) {
    fmt::print(stderr, "usage: resort-plan CONTENT_DIR OUT_DIR\n");
    return 2;
  }
  const plan::Result result = plan::CompileAll(arguments[1]);
  for (const std::string& mistake : result.mistakes) fmt::print(stderr, "{}\n", mistake);
  for (const std::string& note : result.notes) fmt::print(stderr, "{}\n", note);
  if (!result.mistakes.empty()) return 1;
  for (const auto& [path, text] : result.files) Write(std::filesystem::path(arguments[2]) / path, text);
  return 0;
} catch (const std::exception& e) {
  fmt::print(stderr, "resort-plan: {}\n", e.what());
  return 1;
}
