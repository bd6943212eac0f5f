#pragma once

#include <string>

#include "frame/assets/asset_load_mode.h"

// The build's configuration: where assets lie and how the path of each kind is made. Folders are those of the engine,
// so nothing here is read before Engine::Start. Stored paths are fixed when first read.
//   AssetManager::Instance().LoadAsset<Template>(GameConfigs::GetUIPath("LoadingWindow"))
class GameConfigs {
 public:
  inline static AssetLoadMode LoadAssetMode = AssetLoadMode::AssetBundler;
  inline static bool ADVersion = true;  // the variant that is funded by ads; set by the program before the game starts
  inline static std::string MapId = "1";  // where the player is; digits only, as it becomes a part of file names
  inline static std::string ResServerUrl = "http://127.0.0.1:8080/Quenby_CN";  // set by the program at its start

  static constexpr const char* StreamingAssetInfoFile = "UnpackAssets";
  static const std::string& StreamingAssetInfoPath();
  static const std::string& StreamingAssetABRootPath();
  static const std::string& StreamingAssetManifestPath();
  static const std::string& GameResPath();
  static const std::string& GameResExportPath();
  static const std::string& GameResExportPathManifestPath();
  static const std::string& LocalABRootPath();
  static const std::string& LocalManifestPath();
  static const std::string& OnlineABRootPath();
  static const std::string& OnlineManifestPath();
  static const std::string& LocalAssetInfoPath();
  static const std::string& ServerAssetInfoPath();
  static const std::string& ServerVersionUrl();

  static const std::string& AssetRoot();  // of the current load mode

  // Full path of an asset by its kind and name, without folder or extension.
  static std::string GetUIPath(const std::string& name);
  static std::string GetAudioPath(const std::string& name);
  static std::string GetMaterialPath(const std::string& name);
  static std::string GetExcelPath(const std::string& name);
  static std::string GetJsonPath(const std::string& name);
  static std::string GetSpriteAtlasPath(const std::string& name);
  static std::string GetScenePath(const std::string& name);        // of the current map
  static std::string GetLevelPrefabPath(const std::string& name);  // of the current map
  static std::string GetAnimPath(const std::string& name);
};
