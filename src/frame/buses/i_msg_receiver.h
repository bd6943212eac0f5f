#pragma once

#include <string>

#include "engine/value.h"

// Hears named messages once MsgDispatcher::Subscribe has listed it. Its subscriptions end with it.
class IMsgReceiver {
 public:
  IMsgReceiver() = default;
  IMsgReceiver(const IMsgReceiver&) = delete;
  IMsgReceiver& operator=(const IMsgReceiver&) = delete;
  virtual ~IMsgReceiver();

  // True keeps the message from the receivers after this one.
  virtual bool OnMsgHandler(const std::string& msgName, const engine::Values& args) = 0;
};
