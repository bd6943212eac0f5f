#pragma once

#include <string>

#include "engine/names.h"
#include "engine/ui.h"
#include "frame/buses/msg_listener.h"

// The window of the loading scene: login, download and loading panels, one bar and the tips.
class LoginWindow : public Component, public MsgListener {
 public:
  void OnCreate() override;
  void Fields(engine::Fields& f) override;

  static void ShowLogin();
  static void ConnectCallback(int result);
  void LoginCallback();
  void ShowLoading();
  void ShowUnpackTips();
  Task ShowGameTips();
  Task ShowLoadingDelay();
  void ShowDownloadTips(const std::string& text);
  void ShowUnpackProgress(const std::string& text);
  void ShowDownloadSize(float size);
  void UpdateDownloadProgress(const std::string& curSize, const std::string& totalSize, int speed);
  void UpdateLoadingProgress(int loaded, int total);

 private:
  Task OfferLogin();
  void OnDownloadProgress(const Values& args);
  void TrackLoading(float percent);

  Ref<engine::Button> m_guestBtn, m_menberBtn;
  Ref<Object> m_loginPanel, m_downloadPanel, m_loadingPanel;
  Ref<engine::Text> m_downloadTips, m_downloadProgress, m_loadingProgress;
  Ref<engine::Slider> m_downloadSlider, m_loadingSlider;
  bool loggedIn_ = false;
  bool loadingschedule1 = false, loadingschedule2 = false;  // the event of each half has been sent
};
