/*
 * Builds asset paths from a root, a folder for each kind and a name. The root follows
 * LoadAssetMode at each call, and so does the form of the path: case and extension are kept in
 * Editor mode, while the other modes get a lowercase name without an extension. The fixed
 * locations are strings made at their first read, several of them from one another.
 */
#include "frame/game_configs.h"

#include <algorithm>

#include "engine/engine.h"

namespace {

// Names the folder and also the manifest in it, so the local manifest ends in
// "/DownLoad/Android/Android".
const std::string kPlatform = "Android";

// What loose files of each kind end with.
constexpr const char* kTemplateFile = ".xml";
constexpr const char* kSceneFile = ".xml";
constexpr const char* kMaterialFile = ".xml.meta";
constexpr const char* kAtlasFile = ".atlas";
constexpr const char* kAnimationFile = ".xml";

// The root is joined on after the lowercasing and keeps its case. With MapId "1",
// GetScenePath("Main") ends in "/level1/Main.xml" in Editor mode and in "/level1/main" otherwise.
std::string Path(std::string relative, const char* extension) {
  if (GameConfigs::LoadAssetMode == AssetLoadMode::Editor) return GameConfigs::AssetRoot() + relative + extension;
  // Only A to Z change, so the bytes of other UTF-8 characters stay as they are.
  std::ranges::transform(relative, relative.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? c + ('a' - 'A') : c; });
  return GameConfigs::AssetRoot() + relative;
}

// MapId is read at each call, so a new map takes effect with the next path.
std::string LevelFolder() { return "/level" + GameConfigs::MapId + "/"; }

}  // namespace

// A function-local static reads the engine's folders at the first call, not while the program
// loads. A change of ResServerUrl after that no longer reaches OnlineABRootPath or the paths built
// on it.
#define STORED_PATH(Name, ...)                  \
  const std::string& GameConfigs::Name() {      \
    static const std::string path{__VA_ARGS__}; \
    return path;                                \
  }
STORED_PATH(StreamingAssetInfoPath, engine::Engine::Paths().streaming + "/Assets.txt")
STORED_PATH(StreamingAssetABRootPath, engine::Engine::Paths().streaming + "/" + kPlatform)
STORED_PATH(StreamingAssetManifestPath, StreamingAssetABRootPath() + "/" + kPlatform)
STORED_PATH(GameResPath, engine::Engine::Paths().data + "/GameRes")
STORED_PATH(GameResExportPath, engine::Engine::Paths().streaming + "/" + kPlatform)
STORED_PATH(GameResExportPathManifestPath, GameResExportPath() + "/" + kPlatform)
STORED_PATH(LocalABRootPath, engine::Engine::Paths().persistent + "/DownLoad/" + kPlatform)
STORED_PATH(LocalManifestPath, LocalABRootPath() + "/" + kPlatform)
STORED_PATH(OnlineABRootPath, ResServerUrl + "/" + kPlatform)
STORED_PATH(OnlineManifestPath, OnlineABRootPath() + "/" + kPlatform)
STORED_PATH(LocalAssetInfoPath, LocalABRootPath() + "/AssetInfo.txt")
STORED_PATH(ServerAssetInfoPath, OnlineABRootPath() + "/AssetInfo.txt")
STORED_PATH(ServerVersionUrl, OnlineABRootPath() + "/version.txt")
#undef STORED_PATH

const std::string& GameConfigs::AssetRoot() {
  switch (LoadAssetMode) {
    case AssetLoadMode::Editor:
      return GameResPath();
    case AssetLoadMode::LocalAssetBundler:
      return GameResExportPath();
    default:
      return LocalABRootPath();
  }
}

std::string GameConfigs::GetUIPath(const std::string& name) { return Path("/Prefabs/" + name, kTemplateFile); }
std::string GameConfigs::GetAudioPath(const std::string& name) { return Path("/Audios/" + name, ".mp3"); }
std::string GameConfigs::GetMaterialPath(const std::string& name) { return Path("/materials/" + name, kMaterialFile); }
std::string GameConfigs::GetExcelPath(const std::string& name) { return Path("/Excel/" + name, ".xlsx"); }
std::string GameConfigs::GetJsonPath(const std::string& name) { return Path("/Json/" + name, ".json"); }
std::string GameConfigs::GetSpriteAtlasPath(const std::string& name) { return Path("/Atlas/" + name, kAtlasFile); }
std::string GameConfigs::GetScenePath(const std::string& name) { return Path(LevelFolder() + name, kSceneFile); }
std::string GameConfigs::GetLevelPrefabPath(const std::string& name) {
  return Path(LevelFolder() + name, kTemplateFile);
}
std::string GameConfigs::GetAnimPath(const std::string& name) { return Path("/Animate/" + name, kAnimationFile); }
