#pragma once

#include <deque>
#include <string>

#include "frame/tables/row_data.h"

namespace Manager {

struct TableData {
  std::deque<RowData> rowList;  // in the order of the sheet
  std::string filename;
};

}  // namespace Manager
