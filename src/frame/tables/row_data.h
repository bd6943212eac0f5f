#pragma once

#include <string>
#include <vector>

namespace Manager {

// One row of a table: texts under column keys.
struct RowData {
  std::vector<std::string> valueList;
  std::vector<std::string> keyList;  // parallel to valueList
  std::string id;
  std::string fileName;  // name of the table

  void Add(const std::string& key, const std::string& value);  // seen by every later reader of the row
  const std::string* GetValue(const std::string& key) const;   // null when the row has no such column
};

}  // namespace Manager
