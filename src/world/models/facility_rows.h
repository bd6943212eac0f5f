#pragma once

#include <map>
#include <string>
#include <unordered_map>
#include <utility>

#include "frame/tables/excel_data_helper.h"

// Rows of "SceneAreaFacilityLevel" and "Model" that building a map asks for hundreds of times. Missing rows are null,
// as ExcelDataHelper's, and their cells read as empty.
class FacilityRows : public Singleton<FacilityRows> {
 public:
  const RowData* Level(int itemID);          // by row id
  const RowData* Level(int listID, int lv);  // a facility at a level
  const RowData* Model(int modelID);
  const RowData* Model(const std::string& templateName);

  static std::string Cell(const RowData* row, const char* column);
  static int Number(const RowData* row, const char* column);

 private:
  void Refresh();  // after the tables were reloaded

  const TableData* levels_ = nullptr;
  std::unordered_map<std::string, const RowData*> level_by_id_, model_by_id_, model_by_name_;
  std::map<std::pair<std::string, std::string>, const RowData*> level_of_list_;
};
