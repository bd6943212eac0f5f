/*
 * Turns losses, failed attempts and returns of the server link into what is on screen. The first
 * loss outside the loading scenes calls again_ without a question; a further one, or one after
 * Displaced, goes to Ask. The events set flags, and Keep brings message box, overlay and
 * standstill in line with them, until Back or GiveUp ends the question.
 */
#include "player/link_notice.h"

#include "engine/scenes.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/loading_hub_window.h"
#include "frame/message_box_helper.h"
#include "frame/tables/localization_manager.h"

namespace {

bool InLoadingScene() {
  const std::string& scene = engine::Scenes::Active();
  return scene == "Loading" || scene == "ChangeScene";
}

}  // namespace

void LinkNotice::Busy(const std::string& request) {
  if (!request.empty()) request_ = request;
  if (!asked_) LoadingHubWindow::Instance().Show();
}

void LinkNotice::Answered(const std::string& request) {
  if (!request.empty() && request == request_) EndWait();
}

void LinkNotice::EndWait() {
  request_.clear();
  LoadingHubWindow::Instance().Hide();
}

void LinkNotice::Lost(bool in_game) {
  lost_ = true;
  in_game_ = in_game;
  if (InLoadingScene()) {
    if (!in_game) Ask();  // else the next map finds the connection closed
  } else if (attempt_ == Attempt::None && !displaced_) {
    // Set before again_ runs, so a loss reported from inside it leads to the question and not to
    // another silent attempt.
    attempt_ = Attempt::Silent;
    again_();
  } else {
    Ask();
  }
}

void LinkNotice::Displaced() { displaced_ = true; }

void LinkNotice::AttemptFailed() {
  if (attempt_ == Attempt::Silent)
    attempt_ = Attempt::Failed;
  else
    Fire("Msg_Tips", {UIText("ConnectFail")});
}

void LinkNotice::Back() {
  attempt_ = Attempt::None;
  lost_ = asked_ = displaced_ = false;
  MessageBoxHelper::Instance().Hide();
  Keep();
}

void LinkNotice::GiveUp() {
  asked_ = false;
  Keep();
  give_up_();
}

void LinkNotice::Ask() {
  asked_ = true;
  Keep();
}

void LinkNotice::Keep() {
  // Entering a loading scene drops an in-game question and clears attempt_, so the next loss may
  // be silent again.
  if (asked_ && in_game_ && InLoadingScene()) {
    asked_ = false;
    attempt_ = Attempt::None;
  }
  if (asked_) {
    LoadingHubWindow::Instance().Hide();
    if (!MessageBoxHelper::Instance().Shown())
      MessageBoxHelper::Instance().Show(UIText(displaced_ ? "PLAYED_ELSEWHERE" : "loginErrorText"),
                                        UIText(displaced_ ? "ElsewhereTitle" : "ConnectFail"), again_,
                                        [this] { GiveUp(); });
  }
  if (!asked_ || !in_game_)
    still_.reset();
  else if (!still_)
    still_.emplace("the connection");
}
