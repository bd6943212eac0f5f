#include "tools/pack/table_asset.h"

#include <map>

#include "engine/assets/files.h"
#include "engine/json.h"
#include "tools/pack/content.h"

namespace pack {

namespace {

using engine::Json;

std::vector<std::string> Split(const std::string& text, char at) {
  std::vector<std::string> parts;
  size_t from = 0;
  for (size_t end; (end = text.find(at, from)) != std::string::npos; from = end + 1)
    parts.push_back(text.substr(from, end - from));
  parts.push_back(text.substr(from));
  return parts;
}

Json Rows(const engine::ContentFile& table, engine::Mistakes& mistakes) {
  Json rows = Json::array();
  std::vector<std::string> keys;
  int number = 0;
  for (std::string line : Split(table.text, '\n')) {
    ++number;
    if (line.ends_with('\r')) line.pop_back();
    if (line.empty()) continue;
    std::vector<std::string> cells = Split(line, '\t');
    if (keys.empty()) {
      keys = std::move(cells);
    } else if (cells.size() > keys.size()) {
      mistakes.Add(table.name, number,
                   std::to_string(cells.size()) + " cells for " + std::to_string(keys.size()) + " columns");
    } else {
      cells.resize(keys.size());
      rows.push_back({{"id", cells[0]}, {"keys", keys}, {"values", cells}});
    }
  }
  if (keys.empty()) mistakes.Add(table.name, 1, "the first line must name the columns");
  return rows;
}

}  // namespace

std::string TableAsset(const std::vector<engine::ContentFile>& tables, engine::Mistakes& mistakes) {
  // A table may come in two parts, written by hand and by the map planner.
  std::map<std::string, Json> all;
  for (const engine::ContentFile& table : tables) {
    Json& rows = all.try_emplace(engine::Stem(table.name), Json::array()).first->second;
    for (Json& row : Rows(table, mistakes)) rows.push_back(std::move(row));
  }
  Json list = Json::array();
  for (auto& [name, rows] : all) list.push_back({{"filename", name}, {"rows", std::move(rows)}});
  try {
    return list.dump();
  } catch (const Json::exception&) {  // says not which table
    for (const engine::ContentFile& table : tables) {
      try {
        Json(table.text).dump();
      } catch (const Json::exception&) {
        mistakes.Add(table.name, 1, "is no UTF-8 text");
      }
    }
    return "";
  }
}

}  // namespace pack
