#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "engine/assets/bundle.h"

namespace pack {

// One asset to be packed.
struct Item {
  std::string kind;    // as bundles name it
  std::string name;    // as the author wrote it
  std::string bundle;  // "prefabs/login"; empty: comes with the program
  std::vector<engine::ContentFile> files;
};

// The texts of a content folder by their path in it, "templates/Login.xml".
using Texts = std::map<std::string, engine::ContentFile>;
Texts ReadFolder(const std::filesystem::path& folder);

// What these texts become. Unknown files and names used twice are mistakes.
std::vector<Item> SortOut(const Texts& texts, engine::Mistakes& mistakes);

bool IsPart(const std::string& text);  // a template with holes, only used by others

}  // namespace pack
