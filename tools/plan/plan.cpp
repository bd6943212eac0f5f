#include "tools/plan/plan.h"

#include <fmt/format.h>

#include <algorithm>
#include <future>

#include "tools/plan/emit.h"
#include "tools/plan/machines.h"
#include "tools/plan/models.h"
#include "tools/plan/site.h"

namespace plan {
namespace {

void AddFacilities(const Site& site, const Tables& tables, Result& result) {
  const Table& levels = tables["SceneAreaFacilityLevel"];
  for (const Area& area : site.areas) {
    int last = 1 << 30;
    for (size_t i = 0; i < area.items.size(); ++i) {
      const Item& item = area.items[i];
      const std::string level = std::to_string(item.list * 100 + 1);
      const int row = levels.Row(level), sort = std::atoi(levels.Cell(row, "icon_sort").c_str());
      // The game numbers an area's facilities by falling "icon_sort".
      if (sort >= last)
        result.mistakes.push_back(levels.Where(row) + ": icon_sort must fall from one facility of an area to the next");
      last = sort;
      const std::string& name = tables["Model"].Cell(tables["Model"].Row(std::to_string(item.model)), "name");
      result.facilities.push_back(fmt::format("{}\t{} : {}\t{}\t{}\t{}", area.id * 100 + i, area.name, name, area.id,
                                              item.level > 0 ? 0 : 1, item.list * 100 + std::max(item.level, 1)));
    }
  }
}

void Append(Result& to, Result&& from) {
  to.files.merge(from.files);
  std::ranges::move(from.facilities, std::back_inserter(to.facilities));
  std::ranges::move(from.mistakes, std::back_inserter(to.mistakes));
}

}  // namespace

Result Compile(const std::filesystem::path& file, const Tables& tables) {
  Result result;
  Models models(tables.content / "models");
  try {
    Site site = Build(file, tables, models);
    if (site.map && site.mistakes.empty()) {
      CheckAreas(site, tables);
      CheckWays(site, tables, models);
    }
    result.mistakes = site.mistakes;
    if (!site.map) return result;
    const std::string id(site.map->id);
    AddFacilities(site, tables, result);
    result.files["maps/Map" + id + ".json"] = LayoutText(site, tables);
    result.files["scenes/Level" + id + ".xml"] = SceneText(site, tables);
    result.files["models/map" + id + ".xml"] = "<model>\n" + site.scenery + "</model>\n";
    if (!site.water.empty()) result.files["models/map" + id + "_water.xml"] = "<model>\n" + site.water + "</model>\n";
  } catch (const std::exception& e) {
    result.mistakes.push_back(file.string() + ":1: " + e.what());
  }
  return result;
}

Result ItemTemplates(const Tables& tables) {
  Result result;
  result.files = MachineAnimations();
  const Table& models = tables["Model"];
  std::map<std::string, std::string> containers;
  for (const char* map : {"0", "1", "2", "3", "4", "5", "101"}) containers[map];
  for (int row = 0; row < static_cast<int>(models.Size()); ++row) {
    if (models.Cell(row, "model").empty()) continue;
    const std::string& map = models.Cell(row, "map");
    const auto container = containers.find(map.empty() ? "0" : map);
    if (container == containers.end()) {
      result.mistakes.push_back(models.Where(row) + ": no map \"" + map + "\"");
      continue;
    }
    const std::string &colors = models.Cell(row, "colors"), &machine = models.Cell(row, "machine");
    try {
      container->second +=
          fmt::format("  <model name=\"{}\" mesh=\"{}\" colors=\"{}\">{}</model>\n", models.Cell(row, "model"),
                      models.Cell(row, "mesh"), colors, machine.empty() ? "" : MachineParts(machine, colors));
    } catch (const std::exception& e) {
      result.mistakes.push_back(models.Where(row) + ": " + e.what());
    }
  }
  for (const auto& [map, templates] : containers) {
    const std::string name = "itemperfabs" + map;
    const std::string folder = map == "0" ? "templates/" : "templates/level" + map + "/";
    result.files[folder + name + ".xml"] = fmt::format("<node name=\"{}\">\n{}</node>\n", name, templates);
  }
  return result;
}

Result CompileAll(const std::filesystem::path& content) {
  const Tables tables = ReadTables(content);
  Result all = ItemTemplates(tables);
  std::ranges::move(CheckTables(tables), std::back_inserter(all.mistakes));
  std::vector<std::filesystem::path> plans;
  for (const auto& entry : std::filesystem::directory_iterator(content / "maps"))
    if (entry.path().extension() == ".plan") plans.push_back(entry.path());
  std::ranges::sort(plans);
  std::vector<std::future<Result>> maps;
  for (const auto& file : plans) maps.push_back(std::async(std::launch::async, Compile, file, std::cref(tables)));
  for (auto& map : maps) Append(all, map.get());
  std::string& table = all.files["tables/SceneAreaFacility.tsv"];
  table = "id\tdes\tregionId\tisOpen\titemId\n";
  for (const std::string& row : all.facilities) table += row + "\n";
  return all;
}

}  // namespace plan
