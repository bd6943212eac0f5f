#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "tools/plan/tables.h"

namespace plan {

struct Result {
  std::map<std::string, std::string> files;  // path in the content folder -> text
  std::vector<std::string> facilities;       // rows of table SceneAreaFacility
  std::vector<std::string> mistakes;         // "file:line: reason"
  std::vector<std::string> notes;            // what a designer should know; stops nothing
};

// One map: its layout text, its scene, its scenery and its rows of table SceneAreaFacility.
Result Compile(const std::filesystem::path& plan, const Tables& tables);

// The container of the item templates that table Model describes, and the empty one that the game opens for each map.
Result ItemTemplates(const Tables& tables);

// Everything that a content folder's maps and world tables yield, the checks of the tables included.
Result CompileAll(const std::filesystem::path& content);

}  // namespace plan
