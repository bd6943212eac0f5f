/*
 * Init sets the labels and connects the buttons; Show then replaces the texts and both callbacks,
 * so the buttons act for the latest question.
 */
#include "frame/message_box.h"

#include "engine/ui.h"
#include "frame/tables/localization_manager.h"

ENGINE_COMPONENT(MessageBox);

void MessageBox::Init() {
  Child("Button_ok/Text")->Get<engine::Text>()->SetText(UIText("ConfirgText"));
  Child("Button_cancle/Text")->Get<engine::Text>()->SetText(UIText("cancelText"));
  Child("Button_ok")->Get<engine::Button>()->OnClick([this] { OkCallback(); });
  Child("Button_cancle")->Get<engine::Button>()->OnClick([this] { CancleCallback(); });
}

void MessageBox::Show(const std::string& msg, const std::string& title, Callback okCallback, Callback cancleCallback) {
  object()->SetActive(true);
  Child("Text_msg")->Get<engine::Text>()->SetText(msg);
  Child("Text_title")->Get<engine::Text>()->SetText(title);
  on_ok_ = std::move(okCallback);
  on_cancel_ = std::move(cancleCallback);
}

void MessageBox::Hide() {
  object()->SetActive(false);
  // on_cancel_ stays, because CancleCallback hides the box before it reads it.
  on_ok_ = nullptr;
}

void MessageBox::OkCallback() {
  // Runs a copy, as the action may call Hide, which clears on_ok_ during the call.
  if (const Callback call = on_ok_) call();
}

void MessageBox::CancleCallback() {
  Hide();
  if (const Callback call = on_cancel_) call();
}
