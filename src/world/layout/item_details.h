#pragma once

#include <string>
#include <vector>

#include "engine/math.h"

// One item or waypoint of a map's layout.
struct ItemDetails {
  int ModelType = 0;   // item: row of table "Model"; waypoint: its kind
  int ItemID = 0;      // row of table "SceneAreaFacilityLevel"
  int ModelKeyID = 0;  // the facility's family there ("list_id")
  int ModelLevel = 0;  // 0: not built yet
  int FullCount = 0;   // who is at a waypoint
  std::vector<engine::Vec3> StartPosition;
  engine::Quat StartRotation = engine::kNoTurn;
  engine::Vec3 StartScale{1};
  std::string RegionName;
  int FunctionType = 0;    // column "type" of table "Model"
  std::string RelationID;  // key of the table that the waypoint belongs to
};
