/*
 * Checks the columns that the project's code reads by name against the list in kReadColumns.
 * ColumnsOf spells out the columns of one entry, and UnlistedReads puts them in a set, searches
 * the lines of the files under src and server with regular expressions, and reports what the set
 * lacks.
 */
#include "tools/plan/read_columns.h"

#include <fmt/format.h>

#include <regex>
#include <set>

#include "tools/plan/tables.h"

namespace plan {

std::vector<std::string> ColumnsOf(const ReadColumns& read) {
  std::vector<std::string> columns;
  for (const std::string& column : Split(read.columns, ' ')) {
    // A star is replaced by each language: "dec_*" gives dec_Chinese and dec_English, a lone "*"
    // gives Chinese and English.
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
  // Of a class that stands for one table: File_Name = "Scene"; struct Property { … car_time = "car_time";
  static const std::regex names("const char\\* (\\w+) = \"(\\w+)\";");
  // Each column goes in twice, with its table and behind a bare space. A read whose table the line
  // doesn't show, such as row.Int("price"), looks for " price" and passes if some table lists it.
  std::set<std::string> listed{" id"};
  for (const ReadColumns& read : kReadColumns)
    for (const std::string& column : ColumnsOf(read)) listed.insert({read.table + (" " + column), " " + column});

  std::vector<std::string> mistakes;
  for (const char* folder : {"src", "server"}) {
    if (!std::filesystem::exists(project / folder)) continue;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(project / folder)) {
      if (!entry.is_regular_file()) continue;
      int number = 0;
      std::string file_name;  // the table that a class stands for
      for (const std::string& line : Split(ReadFile(entry.path()), '\n')) {
        ++number;
        const auto need = [&](const std::string& table, const std::string& column) {
          if (column != "id" && !listed.contains(table + " " + column))
            mistakes.push_back(fmt::format("{}:{}: reads column {}, which tools/plan/read_columns.h lacks",
                                           entry.path().lexically_relative(project).string(), number, column));
        };
        std::smatch name;
        // A column constant counts only once File_Name has named its table; the plain find spares
        // other lines the slower expression.
        if (line.find("const char* ") != line.npos && std::regex_search(line, name, names)) {
          if (name[1] == "File_Name")
            file_name = name[2];
          else if (!file_name.empty())
            need(file_name, name[2]);
        }
        if (line == "  };") file_name.clear();  // behind its columns
        if (line.find("(\"") == line.npos) continue;
        // One half of the expression matches, and the groups of the other are empty, so joining
        // them picks the right pair.
        for (std::sregex_iterator read(line.begin(), line.end(), reads), end; read != end; ++read)
          need((*read)[1].str() + (*read)[3].str(), (*read)[2].str() + (*read)[4].str());
      }
    }
  }
  return mistakes;
}

}  // namespace plan
