#pragma once

#include <string>
#include <vector>

// What the program can do for map designers and developers, for its options. The engine runs already.
namespace devtools {

void OpenEditor(const std::string& map);  // the layout editor in place of the game
void ShowConsole();                       // over every map that is entered from now on
// The tables of facilities as workbooks; answers their paths. Throws std::runtime_error with one clear line.
std::vector<std::string> ExportTables(const std::string& folder);

}  // namespace devtools
