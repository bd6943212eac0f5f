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
  void Add(int count) { m_totalLoadNum += count; }
  void LoadSceneAsset(bool open);
  Task LoadScene(Asset<engine::Bundle> bundle);
  void LoadCallback();
  void FinishWhenLoaded();

  Ref<Object> m_downloadPanel;
  Ref<engine::Slider> m_downloadSlider;
  Ref<engine::Text> m_downloadProgress, m_downloadText;
  Ref<engine::Button> m_loginBtn;
  Ref<engine::Slider> m_loadingSlider;
  Ref<engine::Text> m_progressText;
  int m_curLoadNum = 0, m_totalLoadNum = 0;
  bool issued_ = false;  // every load has been asked for: the total is whole
};
