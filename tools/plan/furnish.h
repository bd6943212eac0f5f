#pragma once

#include "tools/plan/models.h"
#include "tools/plan/site.h"

namespace plan {

// Panels, pictures and lights on the inside of a high wall that faces `inwards`.
void FurnishWall(Site& site, Models& models, const Area& area, Vec from, Vec to, Vec inwards);

// What lies below tables, a rug in the middle of every room, and plants, lamps and seats along its walls where nobody
// walks or works.
void FurnishRooms(Site& site, Models& models);

// Leaves out ways, areas, paving and buildings.
void PlantGroves(Site& site, Models& models);

}  // namespace plan
