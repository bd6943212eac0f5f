#pragma once

#include <deque>
#include <string_view>

#include "frame/tables/table_data.h"

namespace Manager {

// All tables of the game, as the table asset holds them.
struct ExcelData {
  std::deque<TableData> DataArray;

  static ExcelData Read(std::string_view json);  // throws nlohmann::json::exception
};

}  // namespace Manager
