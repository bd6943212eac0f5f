#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "world/layout/region_save_info.h"

// One drawn area.
struct MeshData {
  std::string saveName{};     // column "area_id" of table "SceneArea"
  std::string levelId = "0";  // its priority
  bool isRule = true;         // a plain rectangle
  std::vector<::AreaMeshData> areaMeshData{};
};

// The drawn areas of a map, in a file of their own: they can be carried from one layout to another.
struct SaveMeshData {
  std::string mapId = "0";            // and the file's name
  std::string parentVec = "(0,0,0)";  // where the grid begins
  std::vector<MeshData> meshDataList{};
};

void from_json(const nlohmann::ordered_json& json, MeshData& area);
void to_json(nlohmann::ordered_json& json, const MeshData& area);
void from_json(const nlohmann::ordered_json& json, SaveMeshData& drawn);
void to_json(nlohmann::ordered_json& json, const SaveMeshData& drawn);
