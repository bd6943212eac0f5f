#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "rules/table.h"

namespace plan {

using rules::ReadFile;
using rules::Row;
using rules::Table;

struct Tables {
  std::map<std::string, Table, std::less<>> all{};
  std::filesystem::path content;  // the folder that holds tables/, models/ and maps/

  const Table& operator[](std::string_view name) const;
};

Tables ReadTables(const std::filesystem::path& content);

// Every reference between the world's tables; answers "file:line: reason".
std::vector<std::string> CheckTables(const Tables& tables);

bool IsNumber(const std::string& text);
double ToNumber(const std::string& text);  // throws when it is none
inline std::vector<std::string> Split(std::string_view text, char separator) {
  return rules::Split<std::string>(text, separator);
}

}  // namespace plan
