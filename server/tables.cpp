#include "server/tables.h"

#include <fmt/ranges.h>
#include <spdlog/spdlog.h>

#include <fstream>
#include <iterator>

#include "server/default_tables.h"

namespace server {
namespace {

const std::string kNone;

std::string ReadFile(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

}  // namespace

const std::string& Row::Id() const { return table_ ? table_->rows_[index_][0] : kNone; }

const std::string& Row::Text(std::string_view column) const {
  if (!table_) return kNone;
  const auto found = table_->columns_.find(std::string(column));
  if (found == table_->columns_.end()) return kNone;
  const std::vector<std::string>& cells = table_->rows_[index_];
  return found->second < cells.size() ? cells[found->second] : kNone;
}

int Row::Int(std::string_view column) const { return ToInt(Text(column)); }
float Row::Float(std::string_view column) const { return ToFloat(Text(column)); }

Table::Table(std::string_view tsv) {
  if (tsv.starts_with("\xef\xbb\xbf")) tsv.remove_prefix(3);
  for (std::string_view line : Split(tsv, '\n')) {
    if (line.ends_with('\r')) line.remove_suffix(1);
    if (line.empty()) continue;
    std::vector<std::string> cells;
    for (std::string_view cell : Split(line, '\t')) cells.emplace_back(cell);
    if (columns_.empty()) {
      for (std::size_t i = 0; i < cells.size(); ++i) columns_.emplace(cells[i], i);
    } else {
      ids_.emplace(cells[0], rows_.size());
      rows_.push_back(std::move(cells));
    }
  }
}

Table::Table(const Json& packed_rows) {
  for (const Json& row : packed_rows) {
    std::vector<std::string> cells = {row.at("id")};
    for (const Json& value : row.at("values")) cells.push_back(value);
    if (columns_.empty()) {
      columns_.emplace("id", 0);
      const Json& keys = row.at("keys");
      for (std::size_t i = 0; i < keys.size(); ++i) columns_.emplace(keys[i], i + 1);
    }
    ids_.emplace(cells[0], rows_.size());
    rows_.push_back(std::move(cells));
  }
}

Row Table::Get(std::string_view id) const {
  const auto found = ids_.find(std::string(id));
  return found == ids_.end() ? Row() : Row(this, found->second);
}

Row Table::Find(std::initializer_list<std::pair<std::string_view, std::string_view>> cells) const {
  for (const Row& row : Rows()) {
    bool all = true;
    for (const auto& [column, value] : cells) all = all && row.Text(column) == value;
    if (all) return row;
  }
  return {};
}

std::vector<Row> Table::Rows() const {
  std::vector<Row> rows;
  for (std::size_t i = 0; i < rows_.size(); ++i) rows.emplace_back(this, i);
  return rows;
}

Tables::Tables(const std::vector<std::filesystem::path>& folders, std::string_view packed) {
  if (!packed.empty()) ReadPacked(packed);
  for (const std::filesystem::path& folder : folders) {
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(folder, error))
      if (entry.path().extension() == ".tsv")
        tables_.insert_or_assign(entry.path().stem(), Table(std::string_view(ReadFile(entry.path()))));
    if (error) spdlog::warn("server: can't read tables from '{}': {}", folder.string(), error.message());
  }

  std::vector<std::string_view> missing;
  for (const auto& [name, tsv] : kDefaultTables) {
    const auto found = tables_.find(name);
    if (found != tables_.end() && !found->second.Rows().empty()) continue;
    tables_.insert_or_assign(std::string(name), Table(tsv));
    missing.push_back(name);
  }
  if (!missing.empty()) spdlog::warn("server: tables missing, built-in ones used: {}", fmt::join(missing, ", "));
}

void Tables::ReadPacked(std::string_view text) try {
  for (const Json& table : Json::parse(text))
    tables_.insert_or_assign(table.at("filename").get<std::string>(), Table(table.at("rows")));
} catch (const Json::exception& error) {
  spdlog::error("server: packed tables unreadable: {}", error.what());
}

const Table& Tables::operator[](std::string_view name) const {
  static const Table kEmpty;
  const auto found = tables_.find(name);
  return found == tables_.end() ? kEmpty : found->second;
}

}  // namespace server
