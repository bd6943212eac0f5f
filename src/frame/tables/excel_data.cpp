/*
 * Builds the tables from a JSON array. A missing field makes `at` throw, so a partly read result
 * is never returned. Each row also carries its table's filename.
 */
#include "frame/tables/excel_data.h"

#include "engine/json.h"

namespace Manager {

ExcelData ExcelData::Read(std::string_view json) {
  ExcelData data;
  for (const engine::Json& table : engine::Json::parse(json)) {
    TableData& read = data.DataArray.emplace_back();
    read.filename = table.at("filename");
    for (const engine::Json& row : table.at("rows"))
      read.rowList.push_back({row.at("values"), row.at("keys"), row.at("id"), read.filename});
  }
  return data;
}

}  // namespace Manager
