#pragma once

#include <memory>
#include <string>
#include <vector>

#include "frame/singleton.h"
#include "frame/tables/excel_data.h"

namespace Manager {

// The data tables. What is missing reads as null, an empty list or the empty text, and texts are turned into values by
// ExtensionString:
//   RowData* scene = ExcelDataHelper::Instance().GetRow("Scene", mapId);
//   float wait = ToFloat(ExcelDataHelper::Instance().GetValue(scene, "customer_time"));
// Rows stay valid for the whole run; after ReloadAsset old ones are out of date.
class ExcelDataHelper : public Singleton<ExcelDataHelper> {
 public:
  using KeyValue = std::vector<std::string>;  // column, value, column, value …

  ExcelDataHelper();

  TableData* GetTable(const std::string& filename);

  RowData* GetRow(const std::string& filename, const std::string& id);
  RowData* GetRow(TableData* table, const std::string& id);
  RowData* GetRow(const std::string& filename, const std::string& key, const std::string& value);
  // The first row that matches all pairs; a list cell ("[3,5,9]") matches each of its items too.
  RowData* GetRow(const std::string& filename, const KeyValue& keyValue);
  RowData* GetRow(const std::string& filename, std::initializer_list<std::string> keyValue) {
    return GetRow(filename, KeyValue(keyValue));
  }

  std::vector<RowData*> GetRowList(const std::string& filename, const std::string& key, const std::string& value);
  std::vector<RowData*> GetRowList(const std::string& filename, const KeyValue& keyValue);

  std::string GetValue(const RowData* row, const std::string& key);
  std::string GetValue(const std::string& filename, const std::string& id, const std::string& key);
  std::string GetValue(TableData* table, const std::string& id, const std::string& key);

  void LoadExcelAsset();
  void ReloadAsset();  // after the table asset was updated on disk

 private:
  TableData* FindTable(const std::string& filename);  // without a log line

  std::shared_ptr<ExcelData> excel_data_;  // empty when the asset could not be loaded
  std::vector<std::shared_ptr<ExcelData>> outdated_;
};

}  // namespace Manager

using Manager::ExcelDataHelper;
using Manager::RowData;
using Manager::TableData;
