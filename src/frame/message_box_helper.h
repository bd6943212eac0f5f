#pragma once

#include <string>

#include "frame/message_box.h"
#include "frame/singleton.h"

// The one message box of the game.
class MessageBoxHelper : public Singleton<MessageBoxHelper> {
 public:
  void Show(const std::string& msg, const std::string& title, MessageBox::Callback ok, MessageBox::Callback cancel);
  void Hide();
  bool Shown() const;

 private:
  void Init();

  Ref<MessageBox> message_box_;  // ends with its scene
};
