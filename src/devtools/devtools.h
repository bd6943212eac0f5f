#pragma once

#include <string>

// What the program can do for map designers and developers, for its options. The engine runs already.
namespace devtools {

void OpenEditor(const std::string& map);  // the layout editor in place of the game

}  // namespace devtools
