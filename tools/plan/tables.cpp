/*
 * Loads the .tsv files that lie directly in content/tables into a map keyed by file stem, and
 * tells which cell texts are numbers.
 */
#include "tools/plan/tables.h"

#include <cstdlib>
#include <stdexcept>

namespace plan {

bool IsNumber(const std::string& text) {
  char* end = nullptr;
  std::strtod(text.c_str(), &end);
  // The parse must end at the terminator: "12x" stops at the x. Empty text ends there too, so it
  // is refused separately.
  return !text.empty() && *end == 0;
}

double ToNumber(const std::string& text) {
  if (!IsNumber(text)) throw std::runtime_error("\"" + text + "\" is no number");
  return std::strtod(text.c_str(), nullptr);
}

const Table& Tables::operator[](std::string_view name) const {
  // One shared default Table answers for unknown names, so the returned reference stays valid.
  static const Table none;
  const auto found = all.find(name);
  return found == all.end() ? none : found->second;
}

Tables ReadTables(const std::filesystem::path& content) {
  Tables tables{.content = content};
  for (const auto& entry : std::filesystem::directory_iterator(content / "tables"))
    if (entry.path().extension() == ".tsv")
      tables.all.emplace(entry.path().stem().string(),
                         Table(ReadFile(entry.path()), "content/tables/" + entry.path().filename().string()));
  return tables;
}

}  // namespace plan
