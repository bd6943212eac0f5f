#include "world/models/facility_rows.h"

#include "frame/tables/extension_string.h"

namespace {

template <class Map, class Key>
const RowData* Find(const Map& map, const Key& key) {
  const auto found = map.find(key);
  return found == map.end() ? nullptr : found->second;
}

}  // namespace

void FacilityRows::Refresh() {
  ExcelDataHelper& tables = ExcelDataHelper::Instance();
  const TableData* levels = tables.GetTable("SceneAreaFacilityLevel");
  if (levels == levels_) return;
  levels_ = levels;
  level_by_id_.clear();
  level_of_list_.clear();
  model_by_id_.clear();
  model_by_name_.clear();
  if (!levels) return;
  // The first row of a key counts.
  for (const RowData& row : levels->rowList) {
    level_by_id_.emplace(row.id, &row);
    level_of_list_.emplace(std::pair(Cell(&row, "list_id"), Cell(&row, "lv")), &row);
  }
  if (const TableData* models = tables.GetTable("Model")) {
    for (const RowData& row : models->rowList) {
      model_by_id_.emplace(row.id, &row);
      model_by_name_.emplace(Cell(&row, "model"), &row);
    }
  }
}

const RowData* FacilityRows::Level(int itemID) {
  Refresh();
  return Find(level_by_id_, std::to_string(itemID));
}

const RowData* FacilityRows::Level(int listID, int lv) {
  Refresh();
  return Find(level_of_list_, std::pair(std::to_string(listID), std::to_string(lv)));
}

const RowData* FacilityRows::Model(int modelID) {
  Refresh();
  return Find(model_by_id_, std::to_string(modelID));
}

const RowData* FacilityRows::Model(const std::string& templateName) {
  Refresh();
  return Find(model_by_name_, templateName);
}

std::string FacilityRows::Cell(const RowData* row, const char* column) {
  return ExcelDataHelper::Instance().GetValue(row, column);
}

int FacilityRows::Number(const RowData* row, const char* column) { return ToInt(Cell(row, column)); }
