#pragma once

#include <string>

#include "engine/names.h"
#include "frame/buses/msg_listener.h"

// Shows the text of every "Msg_Tips" for a moment: it rises, stays for a second and fades. For the whole run.
class TextTips : public Component, public MsgListener {
 public:
  void OnStart() override;

 private:
  void Show(const std::string& text);
  void FadeOut();

  Ref<Object> plate_;  // ends with its scene
};
