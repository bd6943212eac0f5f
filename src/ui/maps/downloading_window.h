#pragma once

#include <string>

#include "engine/names.h"
#include "engine/ui.h"
#include "frame/buses/msg_listener.h"

// The small window on the main screen that follows a map's download while its dialog is closed. A tap brings that back.
class DownloadingWindow : public Component, public MsgListener {
 public:
  void Show();
  void Hide();
  void UpdateFinish();
  void SetOrder(int order);  // only while it is shown
  void UpdateProgress(const std::string& curSize, const std::string& totalSize, int speed);

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  Ref<engine::Canvas> canvas_;
  bool is_show_ = false;
};
