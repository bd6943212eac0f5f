/*
 * Turns the names of layouts and drawn areas into JSON files and back, and keeps unsaved changes
 * of a map apart from them in the persistent folder. Layout takes the saved file if there is one,
 * by way of Read and its name check, and otherwise the map data of FileSystemManager. Nothing is
 * cached between calls, so each one sees the files as they are then.
 */
#include "devtools/editor/stage_files.h"

#include <algorithm>
#include <filesystem>

#include "engine/assets/files.h"
#include "engine/engine.h"
#include "frame/tables/localization_manager.h"
#include "world/layout/file_system_manager.h"

namespace fs = std::filesystem;

namespace stage_files {

namespace {

std::string PathOf(const std::string& name) {
  return FileSystemManager::GetPath(FileSystemManager::FileType::FILE_JSON, name);
}

// A typed name must not lead out of the folder.
void CheckName(const std::string& name) {
  // The leading dot rules out ".." as well as hidden files, the separators any subfolder:
  // "../Map2" and "old/Map2" both fail, "Map2" passes.
  if (name.empty() || name.starts_with('.') || name.find_first_of("/\\") != name.npos)
    throw std::runtime_error(UIText("EditorBadName"));
}

std::string UnsavedPath(const std::string& map) {
  return engine::Engine::Paths().persistent + "/unsaved/Map" + map + ".json";
}

}  // namespace

std::string Shown(const std::string& name) { return PathOf(name); }

std::vector<std::string> All() {
  std::vector<std::string> names;
  std::error_code none;
  for (const auto& entry : fs::directory_iterator(fs::path(PathOf("x")).parent_path(), none))
    if (entry.path().extension() == ".json") names.push_back(entry.path().stem());
  std::ranges::sort(names);
  return names;
}

bool Has(const std::string& name) { return fs::exists(PathOf(name)); }

engine::Json Read(const std::string& name) {
  CheckName(name);
  return FileSystemManager::GetInstance().DecodeStreamToObject<engine::Json>(PathOf(name));
}

void Save(const std::string& name, const engine::Json& record) {
  CheckName(name);
  FileSystemManager::GetInstance().SerializeObjectToJson(record, name);
}

void SetAside(const std::string& name) { fs::rename(PathOf(name), PathOf(name) + ".damaged"); }

MapInfo Layout(const std::string& map) {
  const std::string name = "Map" + map;
  return Has(name) ? Read(name).get<MapInfo>() : FileSystemManager::GetInstance().GetMapData(name).value();
}

std::optional<MapInfo> Unsaved(const std::string& map) try {
  const auto text = engine::ReadFile(UnsavedPath(map));
  if (!text) return std::nullopt;
  return engine::Json::parse(*text).get<MapInfo>();
} catch (const std::exception&) {
  // Renamed, so that the next call doesn't stumble over the same text again; the caller still gets
  // the error of this one.
  fs::rename(UnsavedPath(map), UnsavedPath(map) + ".damaged");
  throw;
}

void KeepUnsaved(const std::string& map, const MapInfo* layout) {
  if (layout) return engine::ReplaceFile(UnsavedPath(map), engine::Json(*layout).dump());
  // Removing what isn't there is no error here.
  std::error_code none;
  fs::remove(UnsavedPath(map), none);
}

}  // namespace stage_files
