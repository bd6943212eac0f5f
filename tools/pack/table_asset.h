#pragma once

#include <string>
#include <vector>

#include "engine/assets/content_text.h"

namespace pack {

// All tables as one JSON text: [{"filename": table, "rows": [{"id", "keys": [...], "values": [...]}]}]. The first line
// of a table names its columns, the first column is the row's id.
std::string TableAsset(const std::vector<engine::ContentFile>& tables, engine::Mistakes& mistakes);

}  // namespace pack
