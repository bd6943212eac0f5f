#pragma once

#include <string>

// The checkout that the program was built from, where the work of designers belongs; the working folder when that is
// gone. Ends with a slash.
std::string ProjectFolder();
