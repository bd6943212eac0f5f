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
  void ShowDownloadTips(const std::string& text);
  void ShowUnpackProgress(const std::string& text);
  void ShowDownloadSize(float size);
  void UpdateDownloadProgress(const std::string& curSize, const std::string& totalSize, int speed);
  void UpdateLoadingProgress(int loaded, int total);

 private:
  Task OfferLogin();
  void OnDownloadProgress(const Values& args);
  void TrackLoading(float percent);

  Ref<engine::Button> guest_button_, member_button_;
  Ref<Object> login_panel_, download_panel_, loading_panel_;
  Ref<engine::Text> download_tips_, download_progress_, loading_progress_;
  Ref<engine::Slider> download_slider_, loading_slider_;
  bool logged_in_ = false;
  bool schedule1_ = false, schedule2_ = false;  // the event of each half has been sent
};
