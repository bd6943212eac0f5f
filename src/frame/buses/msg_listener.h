#pragma once

#include <string>

#include "frame/buses/msg_dispatcher.h"

// A receiver made of small functions, any number a message, called in the order in which they subscribed:
//   class UIMail : public Component, public MsgListener
//   void UIMail::OnStart() { On("Msg_UpdateMail", [this](const Values&) { Refresh(); }); }
class MsgListener : public IMsgReceiver {
 public:
  using Handler = MsgDispatcher::Handler;

  bool OnMsgHandler(const std::string&, const engine::Values&) override { return false; }

 protected:
  void On(const std::string& msg, Handler handler) {
    MsgDispatcher::GetInstance().Subscribe(msg, this, std::move(handler));
  }
  void StopListening(const std::string& msg) { MsgDispatcher::GetInstance().UnSubscribe(msg, this); }
  void StopListening() { MsgDispatcher::GetInstance().UnSubscribe(this); }  // to all messages
};
