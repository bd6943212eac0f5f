#pragma once

#include <initializer_list>
#include <memory>
#include <string>

#include "frame/buses/msg_listener.h"

// The first of some messages, heard from Hear() on, so that none is missed; to wait for in a task:
//   const auto hired = Hear({"Msg_employSuccess"});
//   Send({SocketMessage::Net_upgrade, region, "1"});
//   co_await hired;  // then: hired->name, hired->args
class Heard final : private MsgListener {
 public:
  explicit Heard(std::initializer_list<const char*> messages) {
    for (const char* message : messages)
      On(message, [this, message](const engine::Values& values) {
        if (!name.empty()) return;
        name = message;
        args = values;
      });
  }
  bool Done() const { return !name.empty(); }

  std::string name;  // empty until then
  engine::Values args;
};

inline std::shared_ptr<Heard> Hear(std::initializer_list<const char*> messages) {
  return std::make_shared<Heard>(messages);
}
