/*
 * Subscribes the object once for each message and keeps its functions in handlers_, where
 * OnMsgHandler finds them by name.
 */
#include "frame/buses/msg_listener.h"

#include "frame/buses/msg_dispatcher.h"

void MsgListener::On(const std::string& msg, Handler handler) {
  if (!handlers_.contains(msg)) MsgDispatcher::GetInstance().Subscribe(msg, this);
  // A second On for the same message replaces the function but keeps the object's place in the
  // dispatcher's order.
  handlers_[msg] = std::move(handler);
}

void MsgListener::StopListening(const std::string& msg) {
  MsgDispatcher::GetInstance().UnSubscribe(msg, this);
  handlers_.erase(msg);
}

void MsgListener::StopListening() {
  MsgDispatcher::GetInstance().UnSubscribe(this);
  handlers_.clear();
}

bool MsgListener::OnMsgHandler(const std::string& msgName, const engine::Values& args) {
  if (const auto found = handlers_.find(msgName); found != handlers_.end()) {
    const Handler handler = found->second;  // it may stop listening
    handler(args);
  }
  // Later receivers always get the message too.
  return false;
}
