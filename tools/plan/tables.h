#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace plan {

// One tab-separated table: the first line names the columns, the first column is the row's id.
class Table {
 public:
  explicit Table(std::filesystem::path file = {}) : file_(std::move(file)) {}

  void Read(std::string_view text);
  size_t Size() const { return rows_.size(); }
  int Row(std::string_view id) const;                               // -1 when there is none
  const std::string& Cell(int row, std::string_view column) const;  // empty when missing
  const std::string& Id(int row) const { return rows_[row][0]; }
  std::vector<std::string> Columns() const;
  bool HasColumn(std::string_view column) const { return columns_.contains(std::string(column)); }
  std::string Where(int row) const;  // "file:line"
  const std::vector<std::string>& Broken() const { return broken_; }

 private:
  std::filesystem::path file_;
  std::unordered_map<std::string, size_t> columns_;
  std::vector<std::vector<std::string>> rows_;
  std::unordered_map<std::string, int> by_id_;
  std::vector<std::string> broken_;
};

struct Tables {
  std::map<std::string, Table> all{};
  std::filesystem::path content;  // the folder that holds tables/, models/ and maps/

  const Table& operator[](std::string_view name) const;
};

Tables ReadTables(const std::filesystem::path& content);

// Every reference between the world's tables; answers "file:line: reason".
std::vector<std::string> CheckTables(const Tables& tables);

std::string ReadFile(const std::filesystem::path& file);
bool IsNumber(const std::string& text);
double ToNumber(const std::string& text);  // throws when it is none
std::vector<std::string> Split(std::string_view text, char separator);

}  // namespace plan
