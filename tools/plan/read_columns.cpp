#include "tools/plan/read_columns.h"

#include <fmt/format.h>

#include <regex>
#include <set>

#include "tools/plan/tables.h"

namespace plan {

std::vector<std::string> ColumnsOf(const ReadColumns& read) {
  std::vector<std::string> columns;
  for (const std::string& column : Split(read.columns, ' ')) {
    const size_t language = column.find('*');
    if (language == column.npos)
      columns.push_back(column);
    else
      for (const char* name : {"Chinese", "English"}) columns.push_back(std::string(column).replace(language, 1, name));
  }
  return columns;
}

std::vector<std::string> UnlistedReads(const std::filesystem::path& project) {
  // row.Int("price"), Row("Scene", id).Text("name"), Rows("Shop", "type", 2), Row::With("Scene", {{"name", …
  static const std::regex reads(
      "(?:\\bRow\\(\"(\\w+)\"[^;\"]*\\))?\\.(?:Text|Int|Float|Bool|List)\\(\"(\\w+)\"(?:, '.')?\\)"
      "|(?:Row::With|Rows)\\(\"(\\w+)\", (?:\\{\\{)?\"(\\w+)\"");
  std::set<std::string> listed{" id"};
  for (const ReadColumns& read : kReadColumns)
    for (const std::string& column : ColumnsOf(read)) listed.insert({read.table + (" " + column), " " + column});

  std::vector<std::string> mistakes;
  for (const char* folder : {"src", "server"}) {
    if (!std::filesystem::exists(project / folder)) continue;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(project / folder)) {
      if (!entry.is_regular_file()) continue;
      int number = 0;
      for (const std::string& line : Split(ReadFile(entry.path()), '\n')) {
        ++number;
        if (line.find("(\"") == line.npos) continue;
        for (std::sregex_iterator read(line.begin(), line.end(), reads), end; read != end; ++read) {
          const std::string table = (*read)[1].str() + (*read)[3].str(), column = (*read)[2].str() + (*read)[4].str();
          if (column != "id" && !listed.contains(table + " " + column))
            mistakes.push_back(fmt::format("{}:{}: reads column {}, which tools/plan/read_columns.h lacks",
                                           entry.path().lexically_relative(project).string(), number, column));
        }
      }
    }
  }
  return mistakes;
}

}  // namespace plan
