/*
 * Reads each table, collects its mistakes and writes the rows of the tables as one JSON text.
 */
#include "tools/pack/table_asset.h"

#include "engine/assets/files.h"
#include "engine/json.h"
#include "rules/table.h"

namespace pack {

namespace {

using engine::Json;

Json Rows(const engine::ContentFile& file, engine::Mistakes& mistakes) {
  const rules::Table table(file.text, file.name);
  // Mistakes are compared by their text, so one that is already listed is not added again.
  for (const std::string& mistake : table.Mistakes())
    if (mistakes.Lines().find(mistake) == std::string::npos) mistakes.Add(mistake);  // the planner reads some, too
  if (table.Columns().empty()) mistakes.Add(file.name, 1, "the first line must name the columns");
  Json rows = Json::array();
  for (const rules::Row& row : table.Rows())
    rows.push_back({{"id", row.Id()}, {"keys", table.Columns()}, {"values", row.Cells()}});
  return rows;
}

}  // namespace

std::string TableAsset(const std::vector<engine::ContentFile>& tables, engine::Mistakes& mistakes) {
  Json list = Json::array();
  for (const engine::ContentFile& table : tables)
    list.push_back({{"filename", engine::Stem(table.name)}, {"rows", Rows(table, mistakes)}});
  // dump throws on text that is not UTF-8, when the tables are already joined. Each table's text
  // is therefore dumped alone afterwards, to name the ones at fault.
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
