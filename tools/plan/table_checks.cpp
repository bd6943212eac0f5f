/*
 * Compares the loaded tables with one another and with the project's files: page templates,
 * sources, sprites, meshes and plans. CheckTables makes a Checker for one call, and its Run goes
 * through the checks in a fixed order, which is also the order of the result. Rules that are plain
 * data stand in kReferences and kMentions and are carried out by the Check overload for their
 * type; rules that need logic have a method of their own. A broken rule adds a line to one shared
 * list instead of stopping the run, so a single call tells everything found.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <functional>
#include <map>
#include <regex>
#include <set>
#include <span>

#include "guests/data_npc_manager.h"
#include "player/kinds/car_type.h"
#include "player/kinds/card_type.h"
#include "player/kinds/custom_type.h"
#include "player/kinds/employee_type.h"
#include "tools/plan/read_columns.h"
#include "tools/plan/tables.h"
#include "tutorial/step_type.h"

namespace plan {
namespace {

// A column whose cells name rows of another table; `by` is the column they are found in, "" for the row id.
struct Reference {
  const char *table = "", *column = "", *to = "", *by = "";
  // 0 takes the whole cell as one name; '#' turns "1#2#9" into three names that are looked up one
  // by one.
  char separator = 0;     // for lists
  bool optional = false;  // an empty cell, "0" or "-1" names nothing
};

// What an entry leaves out keeps its default: one name for each cell, and no cell may be empty.
// Card and CardFront stand here in both directions, so a row in either without its partner is
// reported.
constexpr Reference kReferences[] = {
    {"SceneArea", "scene_id", "Scene", ""},
    {"SceneArea", "area_id", "Launguage", "name"},
    {"SceneArea", "staff_id", "SceneAreaStaffSpecies", "", 0, true},
    {"SceneArea", "staff_type", "Launguage", "name", 0, true},
    {"SceneAreaFacilityLevel", "model_id", "Model", ""},
    {"Model", "name", "Launguage", "name"},
    {"Scene", "name", "Launguage", "name"},
    {"ParkingSpot", "id", "SceneAreaFacilityLevel", ""},
    {"Scene", "star_id", "SceneStar", "star_id"},
    {"TaskData", "map_id", "Scene", ""},
    {"TaskData", "area_id", "SceneArea", "area_id"},
    {"AchievementGroup", "scene_id", "Scene", ""},
    {"AchievementGroup", "task_list", "Achievement", "", '#'},
    {"ActivityCasino", "open_scene", "Scene", ""},
    {"Mail", "reward", "EmailReward", "", 0, true},
    {"EmailReward", "box", "CardBoxFront", "", 0, true},
    {"RechargeGoogle", "box", "CardBoxFront", "", 0, true},
    {"RechargeGoogle", "manager", "GeneralManager", "", 0, true},
    {"GeneralManager", "purchaseId", "RechargeGoogle", "productId"},
    {"CardBoxFront", "id", "CardBox", ""},
    {"CardFront", "card_id", "Card", ""},
    {"Card", "id", "CardFront", "card_id"},
    {"Tutorial", "regionId", "SceneArea", "area_id", 0, true},
    {"Tutorial", "nextId", "Tutorial", "", 0, true},
};

// What pages and code name in a table: a missing text would be empty, a missing price nothing.
struct Mention {
  const char *place, *pattern;  // a file or folder, seen from `content`; the first group is the name
  const char *table, *column;   // "": the row id
};

// The first two patterns contain a parenthesis followed by a quote, which would end a plain raw
// string; hence the slash as delimiter. In templates a value with "$" in it does not match, so
// text put together when the page is shown is not looked up.
constexpr Mention kMentions[] = {
    {"templates", R"/(\b(?:title|label|loadLanguageName)="([^"$]+)")/", "UILanguage", "name"},
    {"../src", R"/(\bUIText\("(\w+)"\))/", "UILanguage", "name"},
    {"../src/rules/cost.h", R"(\bint k\w+ = (\d+);)", "Cost", ""},
};

std::string Lower(std::string name) {
  // The parameter is unsigned because tolower is undefined for negative values, which a plain char
  // may have outside ASCII.
  std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
  return name;
}

// Itself, or all that a folder holds.
std::vector<std::filesystem::path> FilesOf(const std::filesystem::path& place) {
  // A single file gives a list of one. A place that does not exist gives an empty list, where the
  // directory iterator would throw.
  if (std::filesystem::is_regular_file(place)) return {place};
  std::vector<std::filesystem::path> files;
  if (std::filesystem::exists(place))
    for (const auto& entry : std::filesystem::recursive_directory_iterator(place))
      if (entry.is_regular_file()) files.push_back(entry.path());
  return files;
}

// Borrows the tables, which must outlive it, and is good for one Run, since that gives the
// collected list away.
class Checker {
 public:
  explicit Checker(const Tables& tables) : tables_(tables) {}

  std::vector<std::string> Run() {
    // What went wrong while the tables were read comes first, as it may be the cause of later
    // lines.
    for (const auto& [name, table] : tables_.all)
      mistakes_.insert(mistakes_.end(), table.Mistakes().begin(), table.Mistakes().end());
    for (const ReadColumns& read : kReadColumns) Check(read);
    std::ranges::move(UnlistedReads(project_), std::back_inserter(mistakes_));
    for (const Reference& reference : kReferences) Check(reference);
    for (const Mention& mention : kMentions) Check(mention);
    CheckAreas();
    CheckNames();
    CheckModels();
    CheckFigures();
    for (const Row& step : tables_["Tutorial"].Rows()) CheckName(step, "type", EnumNames<StepType>());
    // Ids of the steps at which lessons begin; CheckLesson follows each chain from there.
    for (const char* first : {"1", "100", "200", "300", "401", "403"}) CheckLesson(first);
    CheckLevels();
    CheckMaps();
    CheckTasks();
    CheckPipes();
    CheckTimes();
    CheckShop();
    // Gathered once before the loop, since it walks the folder on disk and the set is asked for
    // cells of each column.
    const std::set<std::string> sprites = Names("sprites");
    for (const auto& [name, table] : tables_.all) {
      if (table.Rows().empty()) mistakes_.push_back(table.File() + ":1: no rows");
      CheckLanguages(table);
      for (const std::string& column : table.Columns()) {
        // Numbers need ten fitting cells for each odd one, sprites only three.
        CheckAlike(table, column, IsNumber, "number", 10);
        CheckAlike(
            table, column, [&](const std::string& cell) { return sprites.contains(Lower(cell)); }, "sprite", 3);
      }
    }
    // A member is not moved by a plain return; without the move the whole list would be copied.
    return std::move(mistakes_);
  }

 private:
  void Mistake(const Row& row, const std::string& reason) { mistakes_.push_back(row.Where() + ": " + reason); }

  void Check(const ReadColumns& read) {
    if (read.table == std::string_view("SceneAreaFacility")) return;  // made from the plans
    const Table& table = tables_[read.table];
    // A table without columns counts as absent. Returning here gives one line for it instead of
    // one more for each column.
    if (table.Columns().empty())
      return mistakes_.push_back(fmt::format("no table {}, which the game reads", read.table));
    for (const std::string& column : ColumnsOf(read))
      if (std::ranges::count(table.Columns(), column) == 0)
        mistakes_.push_back(fmt::format("{}:1: no column {}, which the game reads", table.File(), column));
  }

  void Check(const Reference& r) {
    // The names that may be referred to are gathered first, so each cell costs one lookup rather
    // than a walk through the other table.
    std::set<std::string> known;
    for (const Row& row : tables_[r.to].Rows()) known.insert(*r.by ? row.Text(r.by) : row.Id());
    for (const Row& row : tables_[r.table].Rows()) {
      const std::string& cell = row.Text(r.column);
      // Only optional references may be blank; elsewhere "0" and "-1" are looked up like other
      // names.
      if (r.optional && (cell.empty() || cell == "0" || cell == "-1")) continue;
      for (const std::string& name : r.separator ? Split(cell, r.separator) : std::vector{cell})
        if (!known.contains(name)) Mistake(row, fmt::format("{} \"{}\" is not in table {}", r.column, name, r.to));
    }
  }

  void CheckAreas() {
    // Map and area together form the key, so two maps may each have an area of the same name.
    std::set<std::string> seen;
    for (const Row& area : tables_["SceneArea"].Rows())
      if (const std::string& name = area.Text("area_id"); !seen.insert(area.Text("scene_id") + " " + name).second)
        Mistake(area, "area \"" + name + "\" twice on a map");
  }

  // Rows that are found by a name: the second one of a name would never be.
  void CheckNames() {
    for (const auto& [table, column] :
         {std::pair{"Model", "model"}, {"NPCInfos", "name"}, {"Launguage", "name"}, {"UILanguage", "name"}}) {
      // A new set for each table: the same name may stand in both Launguage and UILanguage.
      std::set<std::string> names;
      for (const Row& row : tables_[table].Rows())
        if (const std::string& name = row.Text(column); !names.insert(name).second)
          Mistake(row, fmt::format("{} \"{}\" twice", column, name));
    }
  }

  void Check(const Mention& m) {
    const std::regex names(m.pattern);
    // Without normalizing, the path would keep "content/.." in it, and the mistake below would
    // show "content/../src/..." instead of "src/...".
    for (const auto& file : FilesOf((content_ / m.place).lexically_normal())) {
      int number = 0;
      for (const std::string& line : Split(ReadFile(file), '\n')) {
        ++number;
        for (std::sregex_iterator found(line.begin(), line.end(), names), end; found != end; ++found) {
          const std::string name = (*found)[1];
          // Looks in the named column, or by row id when the column is "".
          if (!(*m.column ? tables_[m.table].Find({{m.column, name}}) : tables_[m.table].Get(name)))
            mistakes_.push_back(fmt::format("{}:{}: \"{}\" is not in table {}",
                                            file.lexically_relative(project_).string(), number, name, m.table));
        }
      }
    }
  }

  // Item templates stand in slots 7 to 699 of one table; 1 to 6 are waypoint markers.
  void CheckModels() {
    std::set<std::string> slots;
    for (const Row& model : tables_["Model"].Rows()) {
      const std::string& slot = model.Text("index");
      const int number = model.Int("index");
      // The range is tested first, so an index outside it is reported for that alone and never
      // noted as taken.
      if (number < 1 || number > 699 || !slots.insert(slot).second)
        Mistake(model, "index \"" + slot + "\" is taken or not from 1 to 699");
      const std::string& mesh = model.Text("mesh");
      if (!std::filesystem::exists(tables_.content / "models" / (mesh + ".xml")))
        Mistake(model, "no mesh \"" + mesh + "\"");
    }
  }

  // The levels of a facility run from 1 without a gap, and a row is found by its item id too.
  void CheckLevels() {
    const std::vector<Row> levels = tables_["SceneAreaFacilityLevel"].Rows();
    // Filled before the rows are judged, because a level may stand in the table above the one
    // below it.
    std::set<std::pair<std::string, int>> known;
    for (const Row& row : levels) known.emplace(row.Text("list_id"), row.Int("lv"));
    for (const Row& row : levels) {
      const int level = row.Int("lv");
      if (row.Text("item_id") != row.Id()) Mistake(row, "item_id must equal the row's id");
      // With levels 1, 2 and 4, the row of level 4 is reported, as the pair with 3 is not known.
      if (level < 1 || (level > 1 && !known.contains({row.Text("list_id"), level - 1})))
        Mistake(row, fmt::format("level {} without the one below", level));
      const int last = row.Int("lv_max");
      // With levels 1 to 3 only lv_max 3 passes in each row: 2 fails because level 3 exists, 4
      // because there is no such level.
      if (!known.contains({row.Text("list_id"), last}) || known.contains({row.Text("list_id"), last + 1}))
        Mistake(row, fmt::format("lv_max {} is not the last level", last));
    }
  }

  void CheckMaps() {
    // List ids of the parking facilities of all maps, collected in the first loop and used once it
    // is done.
    std::set<int> parks;
    for (const Row& map : tables_["Scene"].Rows()) {
      if (const std::string plan = "maps/Map" + map.Id() + ".plan"; !std::filesystem::exists(tables_.content / plan))
        Mistake(map, "no content/" + plan);
      // Each kind of guest needs its own row for each map.
      for (const EnumName& guest : EnumNames<DataNPCManager::CustomId>())
        if (!tables_["NPCParameter"].Find({{"scene_id", map.Id()}, {"guest_type", guest.name}}))
          Mistake(map, fmt::format("no {} guests of this map in table NPCParameter", guest.name));
      const std::string& name = map.Text("parking");
      const Row park = tables_["SceneArea"].Find({{"scene_id", map.Id()}, {"area_id", name}});
      if (!park) Mistake(map, "parking \"" + name + "\" is no area of this map in table SceneArea");
      // A facility's list id is built from its area's row id: area 12 gives 12 * 100 + 1 = 1201.
      parks.insert(park.Int("id") * 100 + 1);
      // At least one area of the map must pass all of these conditions; "chip_room" does not count
      // even if it does.
      if (std::ranges::none_of(tables_["SceneArea"].Rows(), [&](const Row& area) {
            return area.Text("scene_id") == map.Id() && area.Text("open_type") != "1" && area.Int("showType") == 2 &&
                   area.Text("area_id") != "chip_room";
          }))
        Mistake(map, "no hall to play in comes with this map: each has open_type 1 in table SceneArea");
    }
    // Every level of a car park or landing beyond the first adds a place for a vehicle.
    for (const Row& level : tables_["SceneAreaFacilityLevel"].Rows())
      if (level.Int("lv") > 1 && parks.contains(level.Int("list_id")) && !tables_["ParkingSpot"].Get(level.Id()))
        Mistake(level, "this level has no place for its vehicle in table ParkingSpot");
  }

  // A task of type 1 names a facility level, one of type 2 an area.
  void CheckTasks() {
    for (const Row& task : tables_["TaskData"].Rows()) {
      // Any type other than 1 is looked up among the areas.
      const char* table = task.Int("type") == 1 ? "SceneAreaFacilityLevel" : "SceneArea";
      if (const std::string& id = task.Text("associat_id"); !tables_[table].Get(id))
        Mistake(task, fmt::format("associat_id \"{}\" is not in table {}", id, table));
      else if (task.Int("type") == 1 && task.Int("targetLevel") > tables_[table].Get(id).Int("lv_max"))
        Mistake(task, fmt::format("targetLevel {} is above the last level of \"{}\"", task.Int("targetLevel"), id));
    }
  }

  // Each level of this game has its grid.
  void CheckPipes() {
    for (const Row& level : tables_["GameLevel"].Rows())
      if (level.Text("group") == "pipes" && !tables_["PipeLevel"].Get(level.Text("level")))
        Mistake(level, fmt::format("level \"{}\" is not in table PipeLevel", level.Text("level")));
  }

  // Times of the day like "06_00|18_00". A wrong one would never come: no income, or staff for nothing.
  void CheckTimes() {
    // The whole cell must match: "6_00", "24_00" and "06_00|" are all refused. An empty cell or
    // "0" means no times and is skipped below.
    static const std::regex times("([01][0-9]|2[0-3])_[0-5][0-9](\\|([01][0-9]|2[0-3])_[0-5][0-9])*");
    for (const Row& area : tables_["SceneArea"].Rows())
      for (const char* column : {"earnTime", "payTime"})
        if (const std::string& cell = area.Text(column); !cell.empty() && cell != "0" && !std::regex_match(cell, times))
          Mistake(area, fmt::format("{} \"{}\" is not like 06_00|18_00", column, cell));
  }

  // Pages show the price in the player's language, the server takes one for all.
  void CheckShop() {
    for (const Row& pack : tables_["Shop"].Rows())
      if (pack.Text("price_English") != pack.Text("price_Chinese")) Mistake(pack, "costs more in one language");
  }

  // The first lesson is over once it has hired and upgraded four times.
  void CheckLesson(const std::string& first) {
    const Table& steps = tables_["Tutorial"];
    std::set<std::string> seen;
    int progress = 0;
    // Follows nextId until it names no step. A nextId that is set but unknown also ends the walk
    // here, and is reported through kReferences.
    for (Row step = steps.Get(first); step; step = steps.Get(step.Text("nextId"))) {
      // A step met twice would keep this loop going forever; the return also skips the count,
      // which would mean nothing for a circle.
      if (!seen.insert(step.Id()).second) return Mistake(step, "the lesson comes back to this step");
      progress += step.Text("type") == "hire" || step.Text("type") == "upgrade" ? 1 : 0;
    }
    if (first == "1" && progress != 4)
      Mistake(steps.Get(first), fmt::format("the first lesson hires and upgrades {} times instead of 4", progress));
  }

  // Where one language has no text, its players would see an empty box.
  void CheckLanguages(const Table& table) {
    for (const std::string& column : table.Columns()) {
      const size_t at = column.find("Chinese");
      if (at == column.npos) continue;
      // 7 is the length of "Chinese": "price_Chinese" becomes "price_English". A row passes when
      // both texts are there or both are empty.
      const std::string other = std::string(column).replace(at, 7, "English");
      for (const Row& row : table.Rows())
        if (row.Text(column).empty() != row.Text(other).empty())
          Mistake(row, fmt::format("{} or {} has no text", column, other));
    }
  }

  void CheckFigures() {
    // Names are file stems in lower case, and the figure's name is lowered too, so capitals make
    // no difference.
    const std::set<std::string> templates = Names("templates");
    for (const Row& figure : tables_["NPCInfos"].Rows())
      if (const std::string& name = figure.Text("name"); !templates.contains(Lower(name)))
        Mistake(figure, "no template \"" + name + "\"");
    // Built on the first call and kept. The spans own nothing, so the name lists behind them must
    // last as long as the program.
    static const std::map<std::string_view, std::span<const EnumName>> kinds{{"custom", EnumNames<CustomType>()},
                                                                             {"employee", EnumNames<EmployeeType>()},
                                                                             {"car", EnumNames<CarType>()},
                                                                             {"card", EnumNames<CardType>()}};
    for (const Row& figure : tables_["NPCInfos"].Rows()) {
      const std::string& type = figure.Text("type");
      if (const auto names = kinds.find(type); names != kinds.end())
        CheckName(figure, "kind", names->second);
      else if (type != "effect")
        Mistake(figure, "type \"" + type + "\" is none of custom, employee, car, card, effect");
    }
  }

  void CheckName(const Row& row, const char* column, std::span<const EnumName> names) {
    const std::string& cell = row.Text(column);
    // Compares exactly, capitals included, unlike the lookups of sprites and templates.
    if (std::ranges::count(names, cell, &EnumName::name) > 0) return;
    std::string known;
    for (const EnumName& name : names) known += (known.empty() ? "" : ", ") + std::string(name.name);
    Mistake(row, fmt::format("{} \"{}\" is none of {}", column, cell, known));
  }

  std::set<std::string> Names(const char* folder) const {
    std::set<std::string> names;
    // The extension is dropped and subfolders are included without their path, so a cell names a
    // file by its stem alone.
    for (const auto& file : FilesOf(tables_.content / folder)) names.insert(Lower(file.stem().string()));
    return names;
  }

  // Where so many times more cells of a column are numbers, or name sprites, the others are slips of the finger.
  void CheckAlike(const Table& table, const std::string& column, const std::function<bool(const std::string&)>& fits,
                  const char* kind, int times) {
    // Cells that are empty or "0" and do not fit count for neither side, so a sparsely filled
    // column is judged by what it holds.
    std::vector<Row> others;
    int fitting = 0;
    for (const Row& row : table.Rows()) {
      const std::string& cell = row.Text(column);
      if (fits(cell))
        ++fitting;
      else if (!cell.empty() && cell != "0")
        others.push_back(row);
    }
    // With times 10, two odd cells among 20 numbers are reported, but among 19 the column is taken
    // for mixed and left alone.
    if (fitting < times * static_cast<int>(others.size())) return;
    for (const Row& row : others) Mistake(row, fmt::format("{} \"{}\" is no {}", column, row.Text(column), kind));
  }

  const Tables& tables_;
  // The members are initialized in the order they are declared, each from the one before, so they
  // must not be rearranged. Appending "" ends the path with a slash, which parent_path then
  // removes: "content" and "content/" both give the folder itself, and project_ the one above it.
  const std::filesystem::path content_ = std::filesystem::absolute(tables_.content / "").parent_path();
  const std::filesystem::path project_ = content_.parent_path();
  std::vector<std::string> mistakes_;
};

}  // namespace

std::vector<std::string> CheckTables(const Tables& tables) { return Checker(tables).Run(); }

}  // namespace plan
