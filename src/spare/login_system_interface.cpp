/*
 * Runs a yes-or-no prompt that hides itself when it starts and is opened by SetItemInterfaceOpen,
 * which picks the page from `loginType`. Both buttons lead to NoOrYesOnClick, which hides the
 * prompt and hands the answer to `selectOnClick`.
 */
#include "spare/login_system_interface.h"

ENGINE_COMPONENT(LoginSystemInterface);

void LoginSystemInterface::Fields(engine::Fields& f) {
  f("loginItem", login_item_);
  f("logBackInItem", log_back_in_item_);
  f("itemPage", item_page_);
  f("noButton", no_button_);
  f("yesButton", yes_button_);
  f("logBackInButton", log_back_in_button_);
}

void LoginSystemInterface::OnStart() {
  loginType = Login_Type::LoginGooglePlay;
  item_page_.at(1)->SetActive(true);
  LogInfo("这里是安卓设备^_^");
  no_button_->OnClick([this] { NoOrYesOnClick(false); }, this);
  yes_button_->OnClick([this] { NoOrYesOnClick(true); }, this);
  object()->SetActive(false);
}

void LoginSystemInterface::NoOrYesOnClick(bool isYes) {
  object()->SetActive(false);
  if (selectOnClick) selectOnClick(isYes);
  // The pages go off after the callback, so a page that the callback switches on does not stay on.
  for (Ref<Object> page : item_page_) page->SetActive(false);
}

void LoginSystemInterface::SetItemInterfaceOpen(bool isLogin) {
  if (isLogin) {
    object()->SetActive(true);
    item_page_.at(loginType == Login_Type::LoginGooglePlay ? 1 : 0)->SetActive(true);
  } else if (loginType == Login_Type::LoginGameCenter) {
    item_page_.at(0)->SetActive(false);
  } else {
    object()->SetActive(true);
    item_page_.at(1)->SetActive(false);
    item_page_.at(2)->SetActive(true);
  }
}

// Lets go of whatever the callback captured.
void LoginSystemInterface::OnDestroy() { selectOnClick = nullptr; }
