/*
 * Builds the folder strings once from the engine's paths and hands out references to them.
 */
#include "spare/resources_path.h"

#include "engine/engine.h"

namespace {

// Members are initialised in the order written: `folders` must come first, and `local` before
// `local_data`.
struct Paths {
  const engine::Folders& folders = engine::Engine::Paths();
  std::string data = folders.data;
  std::string streaming = folders.streaming + "/";
  std::string local = folders.persistent + "/";
  std::string local_data = local + "Data/";
  std::string temporary = folders.temporary + "/";
};

// Filled on the first call, so the engine's paths must be set by then; later changes are not
// picked up.
const Paths& All() {
  static const Paths paths;
  return paths;
}

}  // namespace

const std::string& ResourcesPath::dataPath() { return All().data; }
const std::string& ResourcesPath::streamingAssetsPath() { return All().streaming; }
const std::string& ResourcesPath::LocalBasePath() { return All().local; }
const std::string& ResourcesPath::LocalDataPath() { return All().local_data; }
const std::string& ResourcesPath::LocalTempPath() { return All().temporary; }
const std::string& ResourcesPath::WritePath() { return All().local; }
