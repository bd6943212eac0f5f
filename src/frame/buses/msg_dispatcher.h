#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "frame/buses/i_msg_receiver.h"

namespace engine {
class Tracked;
}

// The bus of named messages: Fire calls the receivers of the name at once, in the order in which they subscribed.
//   Fire("Msg_employSuccess", {region, day, night});
class MsgDispatcher {
 public:
  using Handler = std::function<void(const engine::Values& args)>;

  static MsgDispatcher& GetInstance();

  void Subscribe(const std::string& msg, IMsgReceiver* recevier);
  void Subscribe(const std::string& msg, IMsgReceiver* owner, Handler handler);  // as many as the owner likes
  void UnSubscribe(const std::string& msg, IMsgReceiver* recevier);
  void UnSubscribe(IMsgReceiver* recevier);  // from all names
  bool Check(const std::string& msg, const IMsgReceiver* recevier) const;
  void Fire(const std::string& msg, const engine::Values& args = {});

 private:
  friend class IMsgReceiver;
  struct Entry {
    IMsgReceiver* receiver;
    const engine::Tracked* component;  // the same object when it is one: a destroyed one hears nothing more
    Handler handler;                   // in place of the receiver's own; may be empty
  };
  void Forget(const IMsgReceiver* receiver);

  std::map<std::string, std::vector<Entry>> msgs_;
};

inline void Fire(const std::string& msg, const engine::Values& args = {}) {
  MsgDispatcher::GetInstance().Fire(msg, args);
}
