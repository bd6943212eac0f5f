/*
 * Finds rows of the data tables and reads their cells. A Row is just a pointer into a table, and a
 * null one answers with empty texts, so lookups can be chained without checks. Lookups by id or by
 * cell text go through an Index that is built once for each table and kept in a static map;
 * listing a whole table goes without it.
 */
#include "frame/tables/row.h"

#include <algorithm>
#include <map>
#include <unordered_map>

#include "engine/log.h"
#include "frame/tables/excel_data_helper.h"
#include "frame/tables/extension_string.h"

namespace {

// Text and Id return references, so the empty answer has to be an object that outlives the call.
const std::string kNone;

// The rows of a table by the texts of a column; each column is sorted when it is first asked for.
class Index {
 public:
  // emplace leaves the first row of a repeated id in place. The keys are views into the rows' own
  // ids, so an id must not change while the index lives.
  explicit Index(const TableData& table) : table_(table) {
    for (const RowData& row : table.rowList) by_id_.emplace(row.id, &row);
  }
  const RowData* ById(std::string_view id) const {
    const auto found = by_id_.find(id);
    return found == by_id_.end() ? nullptr : found->second;
  }
  const std::vector<Row>& With(std::string_view column, std::string_view value) {
    static const std::vector<Row> none;
    auto known = columns_.find(column);
    if (known == columns_.end()) {
      // The groups are filled in table order. A row that lacks the column lands under the empty
      // text, and Text logs it.
      known = columns_.emplace(column, Groups()).first;
      for (const RowData& row : table_.rowList) known->second[Row(&row).Text(column)].push_back(&row);
    }
    const auto found = known->second.find(value);
    return found == known->second.end() ? none : found->second;
  }

 private:
  using Groups = std::map<std::string, std::vector<Row>, std::less<>>;

  const TableData& table_;
  std::unordered_map<std::string_view, const RowData*> by_id_;  // the first of each id
  std::map<std::string, Groups, std::less<>> columns_;
};

// Null for a missing table. Tables live on when they are loaded anew.
Index* IndexOf(std::string_view name) {
  static std::unordered_map<const TableData*, Index> indexes;
  const TableData* table = ExcelDataHelper::Instance().GetTable(std::string(name));
  // try_emplace builds the index at the first question to a table only. Elements of an
  // unordered_map stay where they are when it grows, so the pointer holds.
  return table ? &indexes.try_emplace(table, *table).first->second : nullptr;
}

}  // namespace

Row::Row(std::string_view table, std::string_view id) {
  if (const Index* index = IndexOf(table)) data_ = index->ById(id);
}

Row Row::With(std::string_view table, std::initializer_list<std::pair<std::string_view, std::string_view>> cells) {
  Index* index = IndexOf(table);
  if (!index || cells.size() == 0) return {};
  const auto fits = [&](const Row& row) {
    return std::ranges::all_of(cells, [&](const auto& cell) { return row.Text(cell.first) == cell.second; });
  };
  // The column that leaves the fewest to look at.
  const std::vector<Row>* fewest = nullptr;
  // Grouping a further column does not move the earlier lists, so fewest stays valid. If scene_id
  // fits 40 rows and area_id 4, just those 4 are checked.
  for (const auto& [column, value] : cells)
    if (const std::vector<Row>& rows = index->With(column, value); !fewest || rows.size() < fewest->size())
      fewest = &rows;
  // A group keeps the order of the table, so the first fit here is also the first in the table.
  const auto found = std::ranges::find_if(*fewest, fits);
  return found == fewest->end() ? Row() : *found;
}

const std::string& Row::Id() const { return data_ ? data_->id : kNone; }

const std::string& Row::Text(std::string_view column) const {
  if (!data_) return kNone;
  const size_t place = std::ranges::find(data_->keyList, column) - data_->keyList.begin();
  // When the two lists differ in length, the shorter one sets the limit; a key without a value
  // counts as a missing column.
  if (place < std::min(data_->keyList.size(), data_->valueList.size())) return data_->valueList[place];
  engine::LogMissing("table " + data_->fileName + " has no column \"" + std::string(column) + "\"");
  return kNone;
}

int Row::Int(std::string_view column) const { return ToInt(Text(column)); }
float Row::Float(std::string_view column) const { return ToFloat(Text(column)); }
bool Row::Bool(std::string_view column) const { return Int(column) == 1; }

std::vector<std::string> Row::List(std::string_view column, char separator) const {
  const std::string& text = Text(column);
  if (text.empty()) return {};
  return text.front() == '[' ? ToStrArray(text, separator) : ToStrArray2(text, separator);
}

std::vector<Row> Rows(std::string_view table) {
  std::vector<Row> rows;
  if (const TableData* data = ExcelDataHelper::Instance().GetTable(std::string(table)))
    for (const RowData& row : data->rowList) rows.push_back(&row);
  return rows;
}

std::vector<Row> Rows(std::string_view table, std::string_view column, std::string_view value) {
  Index* index = IndexOf(table);
  return index ? index->With(column, value) : std::vector<Row>();
}
