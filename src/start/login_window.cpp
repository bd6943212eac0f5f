/*
 * The start screen, driven mainly by messages, which switch between its download, login and
 * loading panels. When unpacking ends, it tries to log in at once and offers buttons only if no
 * login has come after a short wait; logged_in_ links the login message with that waiting
 * coroutine. When the download ends, the loading panel takes over, and counts of loaded items move
 * its bar.
 */
#include "start/login_window.h"

#include "engine/random.h"
#include "frame/reports.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/row.h"
#include "frame/updates/download_progress.h"
#include "frame/updates/update_manager.h"
#include "player/socket_manager.h"
#include "start/test_launcher.h"
#include "ui/platform/ad_manager.h"

ENGINE_COMPONENT(LoginWindow);

namespace {

bool NeedsPlatform() { return SocketManager::instance->CurServerType == SocketManager::ServerType::Google; }

}  // namespace

void LoginWindow::Fields(engine::Fields& f) {
  f("m_guestBtn", guest_button_);
  f("m_menberBtn", member_button_);
  f("m_loginPanel", login_panel_);
  f("m_downloadPanel", download_panel_);
  f("m_loadingPanel", loading_panel_);
  f("m_downloadTips", download_tips_);
  f("m_downloadSlider", download_slider_);
  f("m_downloadProgress", download_progress_);
  f("m_loadingSlider", loading_slider_);
  f("m_loadingProgress", loading_progress_);
}

void LoginWindow::OnCreate() {
  guest_button_->OnClick([] { ShowLogin(); }, this);
  member_button_->OnClick([] { AdManager::Login(0); }, this);
  On("msg_UnpackFinish", [this](const Values&) {
    Child("Text_unPackTips")->SetActive(false);
    ShowLogin();
    StartTask(OfferLogin());
  });
  On("Msg_ShowLoadingContent", [this](const Values& args) { ShowDownloadTips(args.at(0).As<std::string>()); });
  On("Msg_DownloadProgress", [this](const Values& args) { OnDownloadProgress(args); });
  On("Msg_DownloadFinish", [this](const Values&) {
    // Both handlers switch the download panel on, so a late message would bring it back during
    // loading.
    StopListening("Msg_ShowLoadingContent");
    StopListening("Msg_DownloadProgress");
    ShowLoading();
  });
  On("Msg_Login", [this](const Values&) { LoginCallback(); });
  On("Msg_LoadingProgress",
     [this](const Values& args) { UpdateLoadingProgress(args.at(0).As<int>(), args.at(1).As<int>()); });
  On("Msg_CheckUpdateFinish", [this](const Values&) { StartTask(ShowGameTips()); });
  On("Msg_ShowUnpackTips", [this](const Values&) { ShowUnpackTips(); });
  On("Msg_ShowDownloadSize", [this](const Values& args) { ShowDownloadSize(args.at(0).As<float>()); });
}

// The game logs in by itself; the buttons are for when that takes long.
Task LoginWindow::OfferLogin() {
  co_await RealSeconds(1.5f);
  // Msg_Login may have come during the wait; without this check the buttons would appear for
  // somebody already logged in.
  if (logged_in_) co_return;
  download_panel_->SetActive(false);  // stands in the same place
  member_button_->object()->SetActive(NeedsPlatform());
  login_panel_->SetActive(true);
}

void LoginWindow::ShowLogin() {
  if (NeedsPlatform()) {
    AdManager::Login(1);
  } else {
    SocketManager::instance->Connect();
  }
}

void LoginWindow::ConnectCallback(int result) { TestLauncher::ConnectCallback(result); }

void LoginWindow::LoginCallback() {
  logged_in_ = true;
  login_panel_->SetActive(false);
}

void LoginWindow::ShowLoading() {
  loading_panel_->SetActive(true);
  download_panel_->SetActive(false);
  ShowUnpackTips();
}

void LoginWindow::ShowUnpackTips() {
  Ref<Object> tips = Child("Text_unPackTips");
  tips->SetActive(true);
  tips->Get<engine::Text>()->SetText(UIText("UnPackTips"));
}

Task LoginWindow::ShowGameTips() {
  for (;;) {
    // Table and language are read anew each round, so a change of language shows with the next
    // tip. An empty table ends the coroutine.
    const std::vector<Row> tips = Rows("GameTips");
    if (tips.empty()) co_return;
    const Row tip = tips[engine::Random::Int(0, static_cast<int>(tips.size()))];
    Ref<Object> text = Child("Text_tips");
    text->SetActive(true);
    text->Get<engine::Text>()->SetText(tip.Text(LocalizationManager::Instance().LanguageName()));
    co_await Seconds(4);
  }
}

void LoginWindow::ShowDownloadTips(const std::string& text) {
  download_panel_->SetActive(true);
  download_tips_->object()->SetActive(true);
  download_tips_->SetText(text);
}

void LoginWindow::ShowUnpackProgress(const std::string& text) {
  download_panel_->SetActive(true);
  // ShowDownloadTips switches this label on; here the progress text stands alone.
  download_tips_->object()->SetActive(false);
  download_progress_->object()->SetActive(true);
  download_progress_->SetText(text);
}

// Shows nothing: the size is ignored and the download starts without asking.
void LoginWindow::ShowDownloadSize(float) { UpdateManager::Instance().StartDownload(); }

void LoginWindow::OnDownloadProgress(const Values& args) {
  // Four values are the tip, the current size, the total size and the speed. With any other
  // number, the first value is the whole text and is shown as unpacking progress.
  if (args.size() != 4) {
    ShowUnpackProgress(args.at(0).As<std::string>());
    return;
  }
  ShowDownloadTips(args[0].As<std::string>());
  UpdateDownloadProgress(args[1].ToText(), args[2].ToText(), ToInt(args[3].ToText()));
}

void LoginWindow::UpdateDownloadProgress(const std::string& curSize, const std::string& totalSize, int speed) {
  const DownloadProgress progress(curSize, totalSize, speed);
  download_slider_->object()->SetActive(true);
  download_progress_->object()->SetActive(true);
  download_progress_->SetText(progress.Text());
  download_slider_->SetValue(progress.Part());
}

void LoginWindow::UpdateLoadingProgress(int loaded, int total) {
  // Loaded 3 of 8 gives 0.375 for the bar, 37.5 for tracking and "37%" as text, since the cast
  // cuts off the fraction.
  const float part = static_cast<float>(loaded) / static_cast<float>(total);
  const float percent = part * 100;
  loading_slider_->SetValue(part);
  loading_progress_->SetText(fmt::format("{}%", static_cast<int>(percent)));
  TrackLoading(percent);
}

void LoginWindow::TrackLoading(float percent) {
  const auto track = [](bool& sent, const char* half) {
    // The exchange sets the flag and returns its old value, so each half is reported at most once
    // per window.
    if (!std::exchange(sent, true)) TrackEvent("use_loading", {{"loadingschedule", half}});
  };
  // The bounds themselves belong to neither half: 37.5 sends "1-50", exactly 50 sends nothing. A
  // jump from 40 to 99 leaves the second event out.
  if (percent > 1 && percent < 50) track(schedule1_, "1-50");
  if (percent > 50 && percent < 99) track(schedule2_, "51-99");
}
