/*
 * Chooses the folder compiled in as PROJECT_FOLDER while its "content" exists, else an empty
 * prefix, which leaves paths relative.
 */
#include "devtools/project_folder.h"

#include <filesystem>

std::string ProjectFolder() { return std::filesystem::exists(PROJECT_FOLDER "/content") ? PROJECT_FOLDER "/" : ""; }
