/*
 * Mirrors a running download in a small window and hands back to the dialog of UpdateMapManager.
 * It listens only while enabled; Hide deactivates it and calls ResumeUI, which lets the dialog, if
 * it still exists, listen again. If the download ends here, UpdateFinish clears IsDownloading but
 * sends no request to enter the map.
 */
#include "ui/maps/downloading_window.h"

#include "frame/updates/download_progress.h"
#include "ui/main_screen/service_up_manage.h"
#include "ui/maps/update_map_manager.h"

ENGINE_COMPONENT(DownloadingWindow);

void DownloadingWindow::OnCreate() {
  Get<engine::Button>()->OnClick([this] { Hide(); }, this);
}

void DownloadingWindow::OnEnable() {
  LogInfo("DownloadingWindow OnEnable");
  On("Msg_DownloadProgress", [this](const Values& args) {
    // Shorter messages are ignored, since indexes 1 to 3 are read.
    if (args.size() > 3) UpdateProgress(args[1].ToText(), args[2].ToText(), args[3].As<int>());
  });
  On("Msg_DownloadFinish", [this](const Values&) { UpdateFinish(); });
  SetOrder(ServiceUpManage::IsOpenMapPage() ? 1 : 0);
}

void DownloadingWindow::OnDisable() { StopListening(); }

void DownloadingWindow::Show() {
  // Set before SetActive, because activation runs OnEnable, whose SetOrder returns at once while
  // the flag is false.
  is_show_ = true;
  object()->SetActive(true);
}

void DownloadingWindow::Hide() {
  is_show_ = false;
  object()->SetActive(false);
  UpdateMapManager::Instance().ResumeUI();
}

void DownloadingWindow::UpdateFinish() {
  LogInfo("UpdateFinish updateMap");
  is_show_ = false;
  UpdateMapManager::Instance().IsDownloading = false;
  object()->SetActive(false);
}

void DownloadingWindow::SetOrder(int order) {
  if (!is_show_) return;
  if (!canvas_) canvas_ = Get<engine::Canvas>();
  LogInfo("order:{}", order);
  canvas_->SetOrder(order);
}

void DownloadingWindow::UpdateProgress(const std::string& curSize, const std::string& totalSize, int speed) {
  const DownloadProgress progress(curSize, totalSize, speed);
  Child("Text")->Get<engine::Text>()->SetText(progress.Text());
  Child("Slider")->Get<engine::Slider>()->SetValue(progress.Part());
}
