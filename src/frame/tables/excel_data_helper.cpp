/*
 * Loads the table asset on construction and answers lookups with pointers into it. A lookup goes
 * from file name to table, to row, to cell; a null at one step is accepted by the next and ends as
 * null, an empty list or the empty text. Searches are linear and take the first match in table
 * order.
 */
#include "frame/tables/excel_data_helper.h"

#include <algorithm>
#include <exception>

#include "engine/assets/asset.h"
#include "engine/log.h"
#include "frame/assets/asset_bundle_loader.h"
#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"
#include "frame/tables/extension_string.h"

namespace Manager {
namespace {

template <class Test>
RowData* FirstRow(TableData* table, const Test& test) {
  if (!table) return nullptr;
  const auto row = std::ranges::find_if(table->rowList, test);
  return row == table->rowList.end() ? nullptr : &*row;
}

std::vector<RowData*> AllRows(TableData* table) {
  std::vector<RowData*> rows;
  if (table)
    for (RowData& row : table->rowList) rows.push_back(&row);
  return rows;
}

// The empty text, with a log line, when the row has no such column.
const std::string& Cell(const RowData& row, const std::string& key) {
  // Static, because the function returns a reference that must outlive the call.
  static const std::string none;
  if (const std::string* value = row.GetValue(key)) return *value;
  engine::LogInfo("cound not found key:{} in id:{}", key, row.id);
  return none;
}

bool IsOrHolds(const std::string& cell, const std::string& wanted) {
  // The whole cell is tried first, then its items. ToStrArray drops the outer characters, so a
  // list needs its brackets; items are not trimmed, so "[3, 5]" holds " 5" and not "5".
  return cell == wanted || std::ranges::count(ToStrArray(cell, ','), wanted) > 0;
}

}  // namespace

ExcelDataHelper::ExcelDataHelper() { LoadExcelAsset(); }

TableData* ExcelDataHelper::FindTable(const std::string& filename) {
  if (!excel_data_) return nullptr;
  const auto table = std::ranges::find(excel_data_->DataArray, filename, &TableData::filename);
  return table == excel_data_->DataArray.end() ? nullptr : &*table;
}

TableData* ExcelDataHelper::GetTable(const std::string& filename) {
  TableData* table = FindTable(filename);
  // Tells apart two causes of null: no data loaded at all, and data without this table.
  if (!excel_data_)
    engine::LogError("table is null  ==== fileName = {}", filename);
  else if (!table)
    engine::LogInfo("cound not found file:{}", filename);
  return table;
}

RowData* ExcelDataHelper::GetRow(const std::string& filename, const std::string& id) {
  // Uses FindTable, so an unknown table gives null here without a log line, unlike the overloads
  // that search by column.
  return GetRow(FindTable(filename), id);
}

RowData* ExcelDataHelper::GetRow(TableData* table, const std::string& id) {
  return FirstRow(table, [&](const RowData& row) { return row.id == id; });
}

RowData* ExcelDataHelper::GetRow(const std::string& filename, const std::string& key, const std::string& value) {
  TableData* table = GetTable(filename);
  if (table && filename == "NPCInfos") engine::LogInfo("-.>{}", table->rowList.size());
  // A row without the column reads as the empty text, so it matches when `value` is empty.
  return FirstRow(table, [&](const RowData& row) { return Cell(row, key) == value; });
}

RowData* ExcelDataHelper::GetRow(const std::string& filename, const KeyValue& keyValue) {
  std::vector<RowData*> rows = AllRows(GetTable(filename));
  // Each pair narrows the rows left by the one before. A column name without a value at the end is
  // ignored, and with no pairs the table's first row is returned.
  for (size_t i = 0; i + 1 < keyValue.size(); i += 2)
    std::erase_if(rows, [&](const RowData* row) { return !IsOrHolds(Cell(*row, keyValue[i]), keyValue[i + 1]); });
  return rows.empty() ? nullptr : rows.front();
}

std::vector<RowData*> ExcelDataHelper::GetRowList(const std::string& filename, const std::string& key,
                                                  const std::string& value) {
  return GetRowList(filename, KeyValue{key, value});
}

std::vector<RowData*> ExcelDataHelper::GetRowList(const std::string& filename, const KeyValue& keyValue) {
  std::vector<RowData*> rows = AllRows(GetTable(filename));
  std::erase_if(rows, [&](const RowData* row) {
    bool equal = true;
    // Cells must equal the value exactly; items of a list cell do not match here, unlike in GetRow
    // with pairs. With no pairs every row stays.
    for (size_t i = 0; i + 1 < keyValue.size(); i += 2) equal &= Cell(*row, keyValue[i]) == keyValue[i + 1];
    return !equal;
  });
  return rows;
}

std::string ExcelDataHelper::GetValue(const RowData* row, const std::string& key) { return row ? Cell(*row, key) : ""; }

std::string ExcelDataHelper::GetValue(const std::string& filename, const std::string& id, const std::string& key) {
  return GetValue(GetTable(filename), id, key);
}

std::string ExcelDataHelper::GetValue(TableData* table, const std::string& id, const std::string& key) {
  return GetValue(GetRow(table, id), key);
}

void ExcelDataHelper::LoadExcelAsset() {
  using Pellmora::Asset::AssetManager;
  // The old data is kept, not freed, because callers may still hold RowData pointers into it.
  if (excel_data_) outdated_.push_back(std::move(excel_data_));
  excel_data_ = nullptr;
  const std::string path = GameConfigs::GetExcelPath("ExcelAsset");
  const auto text = AssetManager::Instance().LoadAsset<engine::TextAsset>(path);
  if (!text) return;
  // The member is assigned only after Read has returned, so it stays null when Read throws on
  // malformed text.
  engine::Guard([&] { return path; },
                [&] { excel_data_ = std::make_shared<ExcelData>(ExcelData::Read(text->Text())); });
  // Text that was found but could not be read leads to another try, provided Drop reports true for
  // the path. The recursion ends when a read succeeds, the asset is not found or Drop returns
  // false.
  if (!excel_data_ && Pellmora::Asset::AssetBundleLoader::Drop(path)) LoadExcelAsset();
}

void ExcelDataHelper::ReloadAsset() {
  // Unloading must come first, so that the load that follows does not get the bundle already in
  // memory.
  Pellmora::Asset::AssetManager::Instance().UnloadBundle(GameConfigs::GetExcelPath("ExcelAsset"));
  LoadExcelAsset();
}

}  // namespace Manager
