/*
 * Runs the whole compilation, from a content folder to texts by path, facility rows, mistakes and
 * notes. CompileAll reads the tables once, makes the item templates, and then compiles the plans
 * in parallel against the same constant tables. Compile builds and checks a site and renders it,
 * unless a layout saved in the editor takes its place. Problems are collected as text, so one
 * broken plan does not keep the others from being checked.
 */
#include "tools/plan/plan.h"

#include <fmt/format.h>

#include <algorithm>
#include <future>

#include "tools/plan/edited.h"
#include "tools/plan/emit.h"
#include "tools/plan/machines.h"
#include "tools/plan/models.h"
#include "tools/plan/site.h"

namespace plan {
namespace {

void AddFacilities(const Site& site, const Tables& tables, Result& result) {
  const auto row = [&](const Item& item) { return tables["SceneAreaFacilityLevel"].Get(item.list * 100 + 1); };
  const auto rank = [&](const Item& item) { return row(item).Int("icon_sort"); };
  for (const Area& area : site.areas) {
    // Only items with a line above 0 are checked, each against the one before it. The rank must
    // truly fall: 30, 20, 20 reports the third item.
    for (size_t i = 1; i < area.items.size(); ++i)
      if (area.items[i].line > 0 && rank(area.items[i]) >= rank(area.items[i - 1]))
        result.mistakes.push_back(row(area.items[i]).Where() +
                                  ": icon_sort must fall from one facility of an area to the next");
    // Sorts a copy, so the site keeps its own order for the layout and scene.
    std::vector<Item> items = area.items;
    map_rules::SortFacilities(items, rank);
    for (size_t i = 0; i < items.size(); ++i) {
      const Item& item = items[i];
      const std::string& name = tables["Model"].Get(item.model).Text("name");
      // Columns follow the header in CompileAll. The third facility of area 12 gets id 1202, so
      // ids stay distinct only up to 100 facilities per area. isOpen is 0 for an item that already
      // has a level, and an item at level 0 refers to the row of level 1.
      result.facilities.push_back(fmt::format("{}\t{} : {}\t{}\t{}\t{}", area.id * 100 + i, area.name, name, area.id,
                                              item.level > 0 ? 0 : 1, item.list * 100 + std::max(item.level, 1)));
    }
  }
}

void Append(Result& to, Result&& from) {
  // A path that is already present keeps its first text, as merge does not overwrite.
  to.files.merge(from.files);
  std::ranges::move(from.facilities, std::back_inserter(to.facilities));
  std::ranges::move(from.mistakes, std::back_inserter(to.mistakes));
  std::ranges::move(from.notes, std::back_inserter(to.notes));
}

void Check(Site& site, const Tables& tables, Models& models) {
  CheckAreas(site, tables);
  CheckWays(site, tables, models);
}

// What the layout editor has saved hides the plan's own layout.
void TakeEdited(const std::filesystem::path& plan, const Tables& tables, Models& models, Site& site,
                std::string& layout, std::vector<std::string>& notes) {
  try {
    auto edited = Edited::Read(tables.content, site.map->id);
    // Nothing saved, or the same text as the plan gives, leaves the plan's layout and site in use.
    if (!edited || edited->Text() == layout) return;
    edited->CompareWith(site);
    // The site is built again with the saved layout, since the scene and scenery must fit what is
    // played.
    Site changed = Build(plan, tables, models, &*edited);
    Check(changed, tables, models);
    notes.push_back(fmt::format("{} is played; it hides the areas, items and waypoints of {}", edited->File(),
                                plan.filename().string()));
    // Mistakes of the edited site become notes, which do not stop the files from being written.
    notes.insert(notes.end(), changed.mistakes.begin(), changed.mistakes.end());
    // Replaced last, so that an exception while building or checking leaves both as the plan made
    // them.
    layout = edited->Text();
    site = std::move(changed);
  } catch (const std::exception& e) {
    notes.push_back(fmt::format("Assets/Resources/Stage/Map{}.json can't be read, so the plan is played: {}",
                                site.map->id, e.what()));
  }
}

}  // namespace

Result Compile(const std::filesystem::path& file, const Tables& tables) {
  Result result;
  // One per call, because calls run in parallel and its cache has no lock.
  Models models(tables.content / "models");
  try {
    Site site = Build(file, tables, models);
    // Checks run only on a site that was built without mistakes; what they find ends up in
    // site.mistakes, which is copied next.
    if (site.map && site.mistakes.empty()) Check(site, tables, models);
    result.mistakes = site.mistakes;
    // Without a map there is no id to name the files by.
    if (!site.map) return result;
    const std::string id(site.map->id);
    std::string layout = LayoutText(site, tables);
    if (result.mistakes.empty()) TakeEdited(file, tables, models, site, layout, result.notes);
    // Has to follow TakeEdited, like the scene and scenery below, because that may have exchanged
    // the site.
    AddFacilities(site, tables, result);
    result.files["maps/Map" + id + ".json"] = layout;
    result.files["scenes/Level" + id + ".xml"] = SceneText(site, tables);
    result.files["models/map" + id + ".xml"] = "<model>\n" + site.scenery + "</model>\n";
    if (!site.water.empty()) result.files["models/map" + id + "_water.xml"] = "<model>\n" + site.water + "</model>\n";
  } catch (const std::exception& e) {
    result.mistakes.push_back(PlanName(file) + ":1: " + e.what());
  }
  return result;
}

Result ItemTemplates(const Tables& tables) {
  Result result;
  result.files = MachineAnimations();
  std::string templates;
  for (const Row& row : tables["Model"].Rows()) {
    if (row.Text("model").empty()) continue;
    const std::string &colors = row.Text("colors"), &machine = row.Text("machine");
    // Caught row by row, so that one unknown machine does not hide mistakes in later rows.
    try {
      templates += fmt::format("  <model name=\"{}\" mesh=\"{}\" colors=\"{}\">{}</model>\n", row.Text("model"),
                               row.Text("mesh"), colors, machine.empty() ? "" : MachineParts(machine, colors));
    } catch (const std::exception& e) {
      result.mistakes.push_back(row.Where() + ": " + e.what());
    }
  }
  result.files["templates/itemperfabs0.xml"] = fmt::format("<node name=\"itemperfabs0\">\n{}</node>\n", templates);
  // Each scene also gets a template file without entries: id 3 gives
  // templates/level3/itemperfabs3.xml.
  for (const Row& map : tables["Scene"].Rows())
    result.files[fmt::format("templates/level{0}/itemperfabs{0}.xml", map.Id())] =
        fmt::format("<node name=\"itemperfabs{}\">\n</node>\n", map.Id());
  return result;
}

Result CompileAll(const std::filesystem::path& content) {
  const Tables tables = ReadTables(content);
  Result all = ItemTemplates(tables);
  std::ranges::move(CheckTables(tables), std::back_inserter(all.mistakes));
  std::vector<std::filesystem::path> plans;
  for (const auto& entry : std::filesystem::directory_iterator(content / "maps"))
    if (entry.path().extension() == ".plan") plans.push_back(entry.path());
  // A directory is listed in no fixed order; sorting makes the order of facility rows and messages
  // the same on each run.
  std::ranges::sort(plans);
  std::vector<std::future<Result>> maps;
  // The tables are passed by reference and must outlive the threads. They are declared before the
  // futures, whose destructors wait, so this holds even when an exception leaves the function.
  for (const auto& file : plans) maps.push_back(std::async(std::launch::async, Compile, file, std::cref(tables)));
  // Collected in the order of the plans, whichever finishes first.
  for (auto& map : maps) Append(all, map.get());
  // Written after the loop, since the table joins the rows of all maps.
  std::string& table = all.files["tables/SceneAreaFacility.tsv"];
  table = "id\tdes\tregionId\tisOpen\titemId\n";
  for (const std::string& row : all.facilities) table += row + "\n";
  return all;
}

}  // namespace plan
