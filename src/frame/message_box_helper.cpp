/*
 * Passes questions to a box that it copies under the canvas when it has none. Without a canvas or
 * a copy, Show drops the question and neither callback runs.
 */
#include "frame/message_box_helper.h"

#include "frame/copy.h"

void MessageBoxHelper::Init() {
  const Ref<Object> canvas = Find("Canvas");
  if (!canvas) return;
  const Ref<Object> panel = Copy("MessageBox", canvas);
  if (!panel) return;
  panel->SetActive(false);
  message_box_ = panel->Get<MessageBox>();
  message_box_->Init();
}

void MessageBoxHelper::Show(const std::string& msg, const std::string& title, MessageBox::Callback ok,
                            MessageBox::Callback cancel) {
  // The reference is empty again after a scene change, so this makes a new box.
  if (!message_box_) Init();
  if (message_box_) message_box_->Show(msg, title, std::move(ok), std::move(cancel));
}

void MessageBoxHelper::Hide() {
  if (message_box_) message_box_->Hide();
}

bool MessageBoxHelper::Shown() const { return message_box_ && message_box_->object()->Active(); }
