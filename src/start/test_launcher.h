#pragma once

#include <memory>
#include <string>

#include "engine/assets/bundle.h"
#include "engine/names.h"
#include "engine/scenes.h"
#include "frame/assets/asset_load_mode.h"
#include "frame/buses/msg_listener.h"
#include "start/asset_preload.h"

// Carries the game from its first frame to the scene of the player's map: version check, login, update of the assets,
// preload, scene. LoginWindow shows how far it is; the two talk through messages.
class TestLauncher : public Component, public MsgListener {
 public:
  // Set by the scene.
  AssetLoadMode assetLoadMode = AssetLoadMode::LocalAssetBundler;
  bool ShowTutorial = false;
  bool BuildScene = false;  // the map's scene comes from a bundle that is loaded first

  // Holds for every launcher of the run instead of what its scene sets.
  static void UseLoadMode(AssetLoadMode mode);
  static AssetLoadMode ModeFor(AssetLoadMode of_scene);
  static void LeaveOutLessons();

  void OnCreate() override;
  void OnStart() override;
  void OnFrame() override;
  void Fields(engine::Fields& f) override;

  void UpdateAssets();
  void UpdateFinish(bool isUpdateExcel);
  void Init();
  void LoadAsset();
  int LoadEffectAsset();
  int LoadUIAsset();
  int LoadModelAsset();
  int LoadRoleAsset();
  void LoadSceneAsset(const std::string& sceneName, bool open);
  void LoadScene(const Asset<engine::Bundle>& bundle);
  void LoadCallback();
  static void ConnectCallback(int result);
  void LoginCallback();

 private:
  void CheckVersion();
  void FinishWhenLoaded();
  int ShownTotal() const;  // the bar's end: the preloads are nine tenths of it
  AssetPreload Preload();

  int cur_load_num_ = 0, total_load_num_ = 0;
  bool issued_ = false;  // every load has been asked for: the total is whole
  std::shared_ptr<engine::SceneLoad> async_operation_;
  float virtual_num_ = 0;  // simulated progress
};
