#include "tools/plan/tables.h"

#include <fmt/format.h>

#include <cstdlib>
#include <fstream>
#include <iterator>
#include <stdexcept>

namespace plan {

std::string ReadFile(const std::filesystem::path& file) {
  std::ifstream in(file, std::ios::binary);
  if (!in) throw std::runtime_error("cannot read " + file.string());
  return {std::istreambuf_iterator<char>(in), {}};
}

bool IsNumber(const std::string& text) {
  char* end = nullptr;
  std::strtod(text.c_str(), &end);
  return !text.empty() && *end == 0;
}

double ToNumber(const std::string& text) {
  if (!IsNumber(text)) throw std::runtime_error("\"" + text + "\" is no number");
  return std::strtod(text.c_str(), nullptr);
}

std::vector<std::string> Split(std::string_view text, char separator) {
  std::vector<std::string> parts;
  for (size_t begin = 0;;) {
    const size_t end = text.find(separator, begin);
    parts.emplace_back(text.substr(begin, end - begin));
    if (end == std::string_view::npos) return parts;
    begin = end + 1;
  }
}

void Table::Read(std::string_view text) {
  if (!text.ends_with('\n')) broken_.push_back(file_.string() + ": ends in the middle of a row");
  int line = 0;
  for (std::string& row : Split(text, '\n')) {
    ++line;
    if (!row.empty() && row.back() == '\r') row.pop_back();
    if (row.empty() && line > 1) continue;
    std::vector<std::string> cells = Split(row, '\t');
    if (line == 1) {
      for (size_t i = 0; i < cells.size(); ++i)
        if (!columns_.emplace(cells[i], i).second)
          broken_.push_back(fmt::format("{}:1: column \"{}\" twice", file_.string(), cells[i]));
      continue;
    }
    if (cells.size() > columns_.size())
      broken_.push_back(
          fmt::format("{}:{}: {} cells for {} columns", file_.string(), line, cells.size(), columns_.size()));
    if (!by_id_.emplace(cells[0], static_cast<int>(rows_.size())).second)
      broken_.push_back(fmt::format("{}:{}: id \"{}\" twice", file_.string(), line, cells[0]));
    cells.resize(columns_.size() + 1);
    cells.back() = std::to_string(line);
    rows_.push_back(std::move(cells));
  }
}

int Table::Row(std::string_view id) const {
  const auto found = by_id_.find(std::string(id));
  return found == by_id_.end() ? -1 : found->second;
}

const std::string& Table::Cell(int row, std::string_view column) const {
  static const std::string none;
  const auto found = columns_.find(std::string(column));
  return row < 0 || found == columns_.end() ? none : rows_[row][found->second];
}

std::vector<std::string> Table::Columns() const {
  std::vector<std::string> names;
  for (const auto& [name, at] : columns_) names.push_back(name);
  return names;
}

std::string Table::Where(int row) const {
  return row < 0 ? file_.string() + ":1" : file_.string() + ":" + rows_[row].back();
}

const Table& Tables::operator[](std::string_view name) const {
  static const Table none;
  const auto found = all.find(std::string(name));
  return found == all.end() ? none : found->second;
}

Tables ReadTables(const std::filesystem::path& content) {
  Tables tables{.content = content};
  for (const auto& entry : std::filesystem::directory_iterator(content / "tables")) {
    if (entry.path().extension() != ".tsv") continue;
    Table& table = tables.all.emplace(entry.path().stem().string(), Table(entry.path())).first->second;
    table.Read(ReadFile(entry.path()));
  }
  return tables;
}

}  // namespace plan
