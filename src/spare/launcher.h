#pragma once

#include "engine/assets/bundle.h"
#include "engine/names.h"
#include "engine/ui.h"
#include "frame/assets/asset_load_mode.h"
#include "frame/buses/msg_listener.h"
#include "start/asset_preload.h"

// A simpler controller for the loading scene, with panels of its own: update by manifest, a login button, one preload.
class Launcher : public Component, public MsgListener {
 public:
  // Set by the scene.
  AssetLoadMode assetLoadMode = AssetLoadMode::LocalAssetBundler;
  bool NeedLoading = false;  // takes part in the login and what follows it
  bool LogEnable = true;
  bool ShowTutorial = false;
  bool BuildScene = false;
  float m_loadSceneDelay = 1;

  void OnCreate() override;
  void OnEnable() override;
  void OnStart() override;
  void OnDisable() override;
  void Fields(engine::Fields& f) override;

 private:
  void OnDownloadProgress(const Values& args);
  void OnDownloadFinish();
  void OnLogin(bool done);
  Task LoadAssets();
  void Add(int count) { total_load_num_ += count; }
  void LoadSceneAsset(bool open);
  Task LoadScene(Asset<engine::Bundle> bundle);
  void LoadCallback();
  void FinishWhenLoaded();

  Ref<Object> download_panel_;
  Ref<engine::Slider> download_slider_;
  Ref<engine::Text> download_progress_, download_text_;
  Ref<engine::Button> login_button_;
  Ref<engine::Slider> loading_slider_;
  Ref<engine::Text> progress_text_;
  int cur_load_num_ = 0, total_load_num_ = 0;
  bool issued_ = false;  // every load has been asked for: the total is whole
};
