#pragma once

#include <functional>
#include <map>
#include <string>

#include "frame/buses/i_msg_receiver.h"

// A receiver made of one small function a message:
//   class UIMail : public Component, public MsgListener
//   void UIMail::OnStart() { On("Msg_UpdateMail", [this](const Values&) { Refresh(); }); }
class MsgListener : public IMsgReceiver {
 public:
  using Handler = std::function<void(const engine::Values& args)>;

  bool OnMsgHandler(const std::string& msgName, const engine::Values& args) override;

 protected:
  void On(const std::string& msg, Handler handler);  // subscribes; a second handler of a name replaces the first
  void StopListening(const std::string& msg);
  void StopListening();  // ends all subscriptions of this receiver

 private:
  std::map<std::string, Handler> handlers_;
};
