#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/json.h"
#include "world/layout/map_info.h"

// What designers have saved: layouts ("Map2") and drawn areas ("2"), below "Assets/Resources/Stage" of the project. The
// build plays the layouts of that folder. Errors are std::runtime_error, or of the file system, with one clear line.
namespace stage_files {

std::vector<std::string> All();  // names without folder and extension
bool Has(const std::string& name);
engine::Json Read(const std::string& name);
void Save(const std::string& name, const engine::Json& record);
void SetAside(const std::string& name);      // as "Map2.damaged"
std::string Shown(const std::string& name);  // "Assets/Resources/Stage/Map2.json"

// The saved layout of a map; the one that the game plays when there is none.
MapInfo Layout(const std::string& map);

// Changes to a map that nobody has saved yet; they outlive the program.
std::optional<MapInfo> Unsaved(const std::string& map);
void KeepUnsaved(const std::string& map, const MapInfo* layout);  // null: there are none

}  // namespace stage_files
