/*
 * Converts drawn areas to JSON and back, with the same keys in both directions. The JSON library
 * finds these functions by the argument types, so reading or writing "meshDataList" runs the
 * MeshData pair for each element.
 */
#include "devtools/regions/save_mesh_data.h"

#include "engine/json.h"

using engine::Json;

// What is missing or null keeps its default.
template <class T>
static void Read(const Json& json, const char* key, T& to) {
  const auto found = json.find(key);
  // A value of the wrong type still throws; only absent and null ones are passed over.
  if (found != json.end() && !found->is_null()) found->get_to(to);
}

void from_json(const Json& json, MeshData& area) {
  Read(json, "saveName", area.saveName);
  Read(json, "levelId", area.levelId);
  Read(json, "isRule", area.isRule);
  Read(json, "areaMeshData", area.areaMeshData);
}
void to_json(Json& json, const MeshData& area) {
  // The JSON type keeps this order of keys in the written text.
  json = {{"saveName", area.saveName},
          {"levelId", area.levelId},
          {"isRule", area.isRule},
          {"areaMeshData", area.areaMeshData}};
}
void from_json(const Json& json, SaveMeshData& drawn) {
  Read(json, "mapId", drawn.mapId);
  Read(json, "parentVec", drawn.parentVec);
  Read(json, "meshDataList", drawn.meshDataList);
}
void to_json(Json& json, const SaveMeshData& drawn) {
  json = {{"mapId", drawn.mapId}, {"parentVec", drawn.parentVec}, {"meshDataList", drawn.meshDataList}};
}
