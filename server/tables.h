#pragma once

#include <filesystem>
#include <initializer_list>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "server/protocol.h"

namespace server {

class Table;

// One row of a table; a missing row or column reads as "" and 0.
class Row {
 public:
  Row() = default;
  Row(const Table* table, std::size_t index) : table_(table), index_(index) {}

  explicit operator bool() const { return table_ != nullptr; }
  const std::string& Id() const;
  const std::string& Text(std::string_view column) const;
  int Int(std::string_view column) const;
  float Float(std::string_view column) const;

 private:
  const Table* table_ = nullptr;
  std::size_t index_ = 0;
};

class Table {
 public:
  Table() = default;
  explicit Table(std::string_view tsv);
  explicit Table(const Json& packed_rows);

  Row Get(std::string_view id) const;
  Row Get(int id) const { return Get(std::to_string(id)); }
  Row Find(
      std::initializer_list<std::pair<std::string_view, std::string_view>> cells) const;  // first that has them all
  std::vector<Row> Rows() const;                                                          // in the order of the file

 private:
  friend class Row;
  std::unordered_map<std::string, std::size_t> columns_;
  std::unordered_map<std::string, std::size_t> ids_;
  std::vector<std::vector<std::string>> rows_;
};

// Every table of the packed content, unless one of the folders has a NAME.tsv in its place. What the economy can't do
// without has a built-in stand-in: a small resort on map 2.
class Tables {
 public:
  explicit Tables(const std::vector<std::filesystem::path>& folders, std::string_view packed = {});

  const Table& operator[](std::string_view name) const;

 private:
  void ReadPacked(std::string_view text);

  std::map<std::string, Table, std::less<>> tables_;
};

}  // namespace server
