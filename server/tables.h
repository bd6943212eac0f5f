#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "rules/table.h"

namespace server {

using rules::Row;
using rules::Table;

// Every NAME.tsv of the folders; one in a later folder stands in place of an earlier one's. Throws std::runtime_error
// when a folder can't be read, or when a table is missing that no resort can do without.
class Tables {
 public:
  explicit Tables(const std::vector<std::filesystem::path>& folders);

  const Table& operator[](std::string_view name) const;

 private:
  std::map<std::string, Table, std::less<>> tables_;
};

}  // namespace server
