#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <functional>
#include <regex>
#include <set>

#include "tools/plan/read_columns.h"
#include "tools/plan/tables.h"

namespace plan {
namespace {

// A column whose cells name rows of another table; `by` is the column they are found in, "" for the row id.
struct Reference {
  const char *table = "", *column = "", *to = "", *by = "";
  char separator = 0;     // for lists
  bool optional = false;  // an empty cell or "0" names nothing
};

constexpr Reference kReferences[] = {
    {"SceneArea", "scene_id", "Scene", ""},
    {"SceneArea", "area_id", "Launguage", "name"},
    {"SceneArea", "staff_id", "SceneAreaStaffSpecies", "", 0, true},
    {"SceneArea", "staff_type", "Launguage", "name", 0, true},
    {"SceneArea", "staff_name", "Launguage", "name", 0, true},
    {"SceneAreaFacilityLevel", "model_id", "Model", ""},
    {"Model", "name", "Launguage", "name"},
    {"Scene", "name", "Launguage", "name"},
    {"Scene", "star_id", "SceneStar", "star_id"},
    {"TaskData", "map_id", "Scene", ""},
    {"TaskData", "area_id", "SceneArea", "area_id"},
    {"AchievementGroup", "scene_id", "Scene", ""},
    {"AchievementGroup", "task_list", "Achievement", "", '#'},
    {"ActivityCasino", "open_scene", "Scene", ""},
    {"Tutorial", "regionId", "SceneArea", "area_id", 0, true},
};

std::string Lower(std::string name) {
  std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
  return name;
}

class Checker {
 public:
  explicit Checker(const Tables& tables) : tables_(tables) {}

  std::vector<std::string> Run() {
    for (const auto& [name, table] : tables_.all)
      mistakes_.insert(mistakes_.end(), table.Broken().begin(), table.Broken().end());
    for (const ReadColumns& read : kReadColumns) Check(read);
    for (const Reference& reference : kReferences) Check(reference);
    CheckAreas();
    CheckModels();
    CheckLevels();
    CheckTasks();
    CheckTimes();
    const std::set<std::string> sprites = Sprites();
    for (const auto& [name, table] : tables_.all) {
      if (table.Size() == 0) Mistake(table, -1, "no rows");
      for (const std::string& column : table.Columns()) {
        CheckAlike(table, column, IsNumber, "number", 10);
        CheckAlike(
            table, column, [&](const std::string& cell) { return sprites.contains(Lower(cell)); }, "sprite", 3);
      }
    }
    return std::move(mistakes_);
  }

 private:
  void Mistake(const Table& table, int row, const std::string& reason) {
    mistakes_.push_back(table.Where(row) + ": " + reason);
  }

  void Check(const ReadColumns& read) {
    const auto table = tables_.all.find(read.table);
    if (table == tables_.all.end())
      return mistakes_.push_back(fmt::format("no table {}, which the game reads", read.table));
    for (const std::string& column : Split(read.columns, ' ')) {
      const size_t language = column.find('*');
      for (const char* name : {"Chinese", "English"}) {
        const std::string one = language == column.npos ? column : std::string(column).replace(language, 1, name);
        if (!table->second.HasColumn(one))
          Mistake(table->second, -1, fmt::format("no column {}, which the game reads", one));
        if (language == column.npos) break;
      }
    }
  }

  void Each(const Table& table, const std::function<void(int)>& look) {
    for (int row = 0; row < static_cast<int>(table.Size()); ++row) look(row);
  }

  void Check(const Reference& r) {
    const Table &from = tables_[r.table], &to = tables_[r.to];
    std::set<std::string> known;
    Each(to, [&](int row) { known.insert(*r.by ? to.Cell(row, r.by) : to.Id(row)); });
    Each(from, [&](int row) {
      const std::string& cell = from.Cell(row, r.column);
      if (r.optional && (cell.empty() || cell == "0")) return;
      for (const std::string& name : r.separator ? Split(cell, r.separator) : std::vector{cell})
        if (!known.contains(name))
          Mistake(from, row, fmt::format("{} \"{}\" is not in table {}", r.column, name, r.to));
    });
  }

  void CheckAreas() {
    const Table& areas = tables_["SceneArea"];
    std::set<std::string> seen;
    Each(areas, [&](int row) {
      const std::string& name = areas.Cell(row, "area_id");
      if (!seen.insert(areas.Cell(row, "scene_id") + " " + name).second)
        Mistake(areas, row, "area \"" + name + "\" twice on a map");
    });
  }

  // Item templates stand in slots 7 to 699 of one table; 1 to 6 are waypoint markers.
  void CheckModels() {
    const Table& models = tables_["Model"];
    std::set<std::string> slots, names;
    Each(models, [&](int row) {
      const std::string& slot = models.Cell(row, "index");
      const int number = std::atoi(slot.c_str());
      if (number < 1 || number > 699 || !slots.insert(slot).second)
        Mistake(models, row, "index \"" + slot + "\" is taken or not from 1 to 699");
      const std::string& name = models.Cell(row, "model");
      if (!names.insert(name).second) Mistake(models, row, "template \"" + name + "\" twice");
      const std::string& mesh = models.Cell(row, "mesh");
      if (!std::filesystem::exists(tables_.content / "models" / (mesh + ".xml")))
        Mistake(models, row, "no mesh \"" + mesh + "\"");
    });
  }

  // The levels of a facility run from 1 without a gap, and a row is found by its item id too.
  void CheckLevels() {
    const Table& levels = tables_["SceneAreaFacilityLevel"];
    std::set<std::pair<std::string, int>> known;
    Each(levels,
         [&](int row) { known.emplace(levels.Cell(row, "list_id"), std::atoi(levels.Cell(row, "lv").c_str())); });
    Each(levels, [&](int row) {
      const int level = std::atoi(levels.Cell(row, "lv").c_str());
      if (levels.Cell(row, "item_id") != levels.Id(row)) Mistake(levels, row, "item_id must equal the row's id");
      if (level < 1 || (level > 1 && !known.contains({levels.Cell(row, "list_id"), level - 1})))
        Mistake(levels, row, fmt::format("level {} without the one below", level));
    });
  }

  // A task of type 1 names a facility level, one of type 2 an area.
  void CheckTasks() {
    const Table& tasks = tables_["TaskData"];
    Each(tasks, [&](int row) {
      const bool upgrade = tasks.Cell(row, "type") == "1";
      const char* table = upgrade ? "SceneAreaFacilityLevel" : "SceneArea";
      if (const std::string& id = tasks.Cell(row, "associat_id"); tables_[table].Row(id) < 0)
        Mistake(tasks, row, fmt::format("associat_id \"{}\" is not in table {}", id, table));
    });
  }

  // Times of the day like "06_00|18_00". A wrong one would never come: no income, or staff for nothing.
  void CheckTimes() {
    static const std::regex times("([01][0-9]|2[0-3])_[0-5][0-9](\\|([01][0-9]|2[0-3])_[0-5][0-9])*");
    const Table& areas = tables_["SceneArea"];
    for (const char* column : {"earnTime", "payTime"})
      Each(areas, [&](int row) {
        const std::string& cell = areas.Cell(row, column);
        if (!cell.empty() && cell != "0" && !std::regex_match(cell, times))
          Mistake(areas, row, fmt::format("{} \"{}\" is not like 06_00|18_00", column, cell));
      });
  }

  std::set<std::string> Sprites() const {
    std::set<std::string> names;
    const auto folder = tables_.content / "sprites";
    if (std::filesystem::exists(folder))
      for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        names.insert(Lower(entry.path().stem().string()));
    return names;
  }

  // Where so many times more cells of a column are numbers, or name sprites, the others are slips of the finger.
  void CheckAlike(const Table& table, const std::string& column, const std::function<bool(const std::string&)>& fits,
                  const char* kind, int times) {
    std::vector<int> others;
    int fitting = 0;
    Each(table, [&](int row) {
      const std::string& cell = table.Cell(row, column);
      if (fits(cell))
        ++fitting;
      else if (!cell.empty() && cell != "0")
        others.push_back(row);
    });
    if (fitting < times * static_cast<int>(others.size())) return;
    for (int row : others)
      Mistake(table, row, fmt::format("{} \"{}\" is no {}", column, table.Cell(row, column), kind));
  }

  const Tables& tables_;
  std::vector<std::string> mistakes_;
};

}  // namespace

std::vector<std::string> CheckTables(const Tables& tables) { return Checker(tables).Run(); }

}  // namespace plan
