#pragma once

#include <functional>
#include <vector>

#include "engine/names.h"
#include "engine/ui.h"
#include "frame/tables/enum_names.h"

// A small prompt on the settings pages that asks to log in with a platform's account. Hidden until it is opened.
class LoginSystemInterface : public Component {
 public:
  GAME_ENUM_IN_CLASS(Login_Type, LoginGameCenter, LoginGooglePlay)

  std::function<void(bool)> selectOnClick;  // told the player's choice
  Login_Type loginType = Login_Type::LoginGooglePlay;

  void SetItemInterfaceOpen(bool isLogin);
  void IsLoginSystemInterfaceActive(bool active) { object()->SetActive(active); }
  void NoOrYesOnClick(bool isYes);

  void OnStart() override;
  void OnDestroy() override;
  void Fields(engine::Fields& f) override;

 private:
  Ref<Object> login_item_, log_back_in_item_;
  std::vector<Ref<Object>> item_page_;  // game centre, login, log in again
  Ref<engine::Button> no_button_, yes_button_, log_back_in_button_;
};
