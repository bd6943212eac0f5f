/*
 * Keeps a list of entries under each message name and walks it synchronously in Fire. An entry
 * runs its handler or, when that is empty, the receiver's OnMsgHandler. Nothing is locked, so
 * calls from several threads must not overlap.
 */
#include "frame/buses/msg_dispatcher.h"

#include <algorithm>

#include "engine/class_info.h"
#include "engine/log.h"
#include "engine/ref.h"

MsgDispatcher& MsgDispatcher::GetInstance() {
  static auto* const m_Ins = new MsgDispatcher;  // receivers may end after everything else
  return *m_Ins;
}

void MsgDispatcher::Subscribe(const std::string& msg, IMsgReceiver* recevier) {
  if (!recevier) return engine::LogError("SubscribeMsg : recevier == null");
  // Check also counts entries with a handler, so a receiver that has one for this message isn't
  // added a second time by this overload.
  if (Check(msg, recevier))
    return engine::LogInfo("SubscribeMsg: recevier has been subscribed ,msg={},recevier={}", msg,
                           engine::ClassNameOf(typeid(*recevier)));
  Subscribe(msg, recevier, nullptr);
}

void MsgDispatcher::Subscribe(const std::string& msg, IMsgReceiver* owner, Handler handler) {
  // The cast yields null for a receiver that isn't Tracked; Fire then relies on the receiver's
  // destructor alone to end the subscription.
  msgs_[msg].push_back({owner, dynamic_cast<engine::Tracked*>(owner), std::move(handler)});
}

void MsgDispatcher::UnSubscribe(const std::string& msg, IMsgReceiver* recevier) {
  if (!recevier) return engine::LogError("UnSubscribeMsg: recevier == null");
  if (const auto list = msgs_.find(msg); list != msgs_.end())
    std::erase_if(list->second, [recevier](const Entry& entry) { return entry.receiver == recevier; });
}

void MsgDispatcher::UnSubscribe(IMsgReceiver* recevier) {
  if (!recevier) return engine::LogError("UnSubscribeMsg: recevier == null");
  Forget(recevier);
}

void MsgDispatcher::Forget(const IMsgReceiver* receiver) {
  // Only entries go. The name stays, perhaps with an empty list, and a later Fire of it ends
  // silently instead of logging that there is no receiver.
  for (auto& [msg, list] : msgs_)
    std::erase_if(list, [receiver](const Entry& entry) { return entry.receiver == receiver; });
}

bool MsgDispatcher::Check(const std::string& msg, const IMsgReceiver* recevier) const {
  const auto list = msgs_.find(msg);
  return list != msgs_.end() && std::ranges::count(list->second, recevier, &Entry::receiver) > 0;
}

void MsgDispatcher::Fire(const std::string& msg, const engine::Values& args) {
  if (!msgs_.contains(msg)) return engine::LogInfo("Fire msg: msg has no receiver!{}", msg);
  // The try encloses the whole loop: if the second of three receivers throws, the third doesn't
  // hear the message, and the sender sees only a normal return.
  try {
    // Looked up anew for each step: receivers, and names, come and go meanwhile.
    for (size_t i = 0;; ++i) {
      const auto found = msgs_.find(msg);
      if (found == msgs_.end() || i >= found->second.size()) return;
      // A copy, because the callback may change the list and so move or destroy the element it is
      // running from.
      const Entry entry = found->second[i];
      if (entry.component && entry.component->Gone()) continue;
      // A handler returns nothing and so can't stop the message; only an OnMsgHandler that returns
      // true does.
      if (entry.handler)
        entry.handler(args);
      else if (entry.receiver->OnMsgHandler(msg, args))
        return engine::LogWarning("Fire msg: msg[{}] has been stop fire!", msg);
    }
  } catch (const std::exception& error) {
    engine::LogWarning("fire error:{} ({})", error.what(), msg);
  }
}
