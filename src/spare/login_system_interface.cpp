#include "spare/login_system_interface.h"

ENGINE_COMPONENT(LoginSystemInterface);

void LoginSystemInterface::Fields(engine::Fields& f) {
  f("loginItem", loginItem);
  f("logBackInItem", logBackInItem);
  f("itemPage", itemPage);
  f("noButton", noButton);
  f("yesButton", yesButton);
  f("logBackInButton", logBackInButton);
}

void LoginSystemInterface::OnStart() {
  loginType = Login_Type::LoginGooglePlay;
  itemPage.at(1)->SetActive(true);
  LogInfo("这里是安卓设备^_^");
  noButton->OnClick([this] { NoOrYesOnClick(false); }, this);
  yesButton->OnClick([this] { NoOrYesOnClick(true); }, this);
  object()->SetActive(false);
}

void LoginSystemInterface::NoOrYesOnClick(bool isYes) {
  object()->SetActive(false);
  if (selectOnClick) selectOnClick(isYes);
  for (Ref<Object> page : itemPage) page->SetActive(false);
}

void LoginSystemInterface::SetItemInterfaceOpen(bool isLogin) {
  if (isLogin) {
    object()->SetActive(true);
    itemPage.at(loginType == Login_Type::LoginGooglePlay ? 1 : 0)->SetActive(true);
  } else if (loginType == Login_Type::LoginGameCenter) {
    itemPage.at(0)->SetActive(false);
  } else {
    object()->SetActive(true);
    itemPage.at(1)->SetActive(false);
    itemPage.at(2)->SetActive(true);
  }
}

void LoginSystemInterface::OnDestroy() { selectOnClick = nullptr; }
