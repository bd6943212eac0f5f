#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "frame/tables/row_data.h"

// One row of a data table, with cells that read as what they are meant to be. A missing row or cell is 0 or empty.
//   const int price = Row("SceneArea", region).Int("price");
//   for (const Row& area : Rows("SceneArea", "scene_id", map)) Add(area.Text("area_id"));
//   const Row bar = Row::With("SceneArea", {{"scene_id", map}, {"area_id", "bar"}});
// Tables are indexed: no question walks through them. Rows may be kept for the whole run.
class Row {
 public:
  Row() = default;
  Row(const Manager::RowData* data) : data_(data) {}  // null: a missing one
  Row(std::string_view table, std::string_view id);
  Row(std::string_view table, int id) : Row(table, std::string_view(std::to_string(id))) {}
  // The first one whose cells under these columns are these texts.
  static Row With(std::string_view table, std::initializer_list<std::pair<std::string_view, std::string_view>> cells);

  explicit operator bool() const { return data_ != nullptr; }
  bool operator==(const Row&) const = default;

  const std::string& Id() const;
  const std::string& Text(std::string_view column) const;
  int Int(std::string_view column) const;
  float Float(std::string_view column) const;
  bool Bool(std::string_view column) const;                                            // 1
  std::vector<std::string> List(std::string_view column, char separator = ',') const;  // "a,b" or "[a,b]"

 private:
  const Manager::RowData* data_ = nullptr;
};

// In the order of the table: all rows, or those whose cell under the column is that text.
std::vector<Row> Rows(std::string_view table);
std::vector<Row> Rows(std::string_view table, std::string_view column, std::string_view value);
inline std::vector<Row> Rows(std::string_view table, std::string_view column, int value) {
  return Rows(table, column, std::string_view(std::to_string(value)));
}

// A single number of the game: Cost(cost::kHorn).
inline int Cost(int row) { return Row("Cost", row).Int("numValue"); }
