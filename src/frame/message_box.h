#pragma once

#include <functional>
#include <string>

#include "engine/names.h"

// A modal question with an OK and a Cancel button.
class MessageBox : public Component {
 public:
  using Callback = std::function<void()>;

  void Init();
  void Show(const std::string& msg, const std::string& title, Callback okCallback, Callback cancleCallback);
  void Hide();
  void OkCallback();      // leaves the box open: whoever asked hides it when the action has succeeded
  void CancleCallback();  // hides the box first

 private:
  Callback on_ok_, on_cancel_;
};
