/*
 * Appends and looks up cells in two parallel lists; the first of equal keys wins, and a key
 * without a value gives null.
 */
#include "frame/tables/row_data.h"

#include <algorithm>

namespace Manager {

void RowData::Add(const std::string& key, const std::string& value) {
  valueList.push_back(value);
  keyList.push_back(key);
}

const std::string* RowData::GetValue(const std::string& key) const {
  const size_t index = std::ranges::find(keyList, key) - keyList.begin();
  return index < std::min(keyList.size(), valueList.size()) ? &valueList[index] : nullptr;
}

}  // namespace Manager
