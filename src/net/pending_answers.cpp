/*
 * Pairs requests with the lines that answer them, so that each Expect told to engine::Outside is
 * matched by one Arrived. Sent adds an entry, Came removes it and only counts, and ReadEnded
 * reports the count; Forget and GiveUpLate settle what was never answered. One lock guards the
 * list and both states, as lines may come from another thread.
 */
#include "net/pending_answers.h"

#include <algorithm>

#include "engine/outside.h"
#include "frame/tables/extension_string.h"
#include "rules/protocol.h"

namespace {

constexpr std::chrono::seconds kPatience(2);
constexpr int kConnect = 0, kLogin = 0x7000, kHeart = 0x9998;

// The id is read as hexadecimal: "7022" becomes 28706, the number compared with the second field
// of a reply.
int RequestNumber(const std::string& id) {
  if (id == SocketMessage::Net_loginByToken) return kLogin;
  return static_cast<int>(std::strtol(id.c_str(), nullptr, 16));
}

int AnsweredNumber(std::string_view line) {
  const size_t end = line.find('\r');
  const std::string_view id = line.substr(0, end);
  if (id == SocketMessage::Net_connect) return kConnect;
  if (id == SocketMessage::Net_loginDone) return kLogin;
  if (id == SocketMessage::Net_heartDone) return kHeart;
  if (end == line.npos) return -1;
  line.remove_prefix(end + 1);
  return ToInt(line.substr(0, line.find('\r')));
}

}  // namespace

void PendingAnswers::Sent(const std::string& id) {
  std::lock_guard hold(lock_);
  if (silent_ || SocketMessage::Traits(id) & SocketMessage::Optional) return;
  due_.push_back({RequestNumber(id), std::chrono::steady_clock::now(), ""});
  engine::Outside::Expect();
}

void PendingAnswers::Came(std::string_view line) {
  std::lock_guard hold(lock_);
  silent_ = false;
  const int number = AnsweredNumber(line);
  const auto found = std::ranges::find(due_, number, &Due::number);
  if (found == due_.end()) return;
  const std::string reply(line.substr(0, line.find('\r')));
  const bool refused = reply == SocketMessage::Net_updateTempIncome;
  // With two "7022" open and the first settled by "a022", a following "a023" does not settle the
  // second, but another "a022" does.
  if (!refused && !found->after.empty() && found->after != reply) return;
  due_.erase(found);
  for (Due& due : due_)
    if (due.number == number && !refused) due.after = reply;
  ++came_;
}

void PendingAnswers::ReadEnded() {
  std::lock_guard hold(lock_);
  for (; came_ > 0; --came_) engine::Outside::Arrived();
}

void PendingAnswers::Forget() {
  std::lock_guard hold(lock_);
  // Answers counted by Came but not yet reported are settled together with the open requests.
  for (came_ += static_cast<int>(due_.size()); came_ > 0; --came_) engine::Outside::Arrived();
  due_.clear();
  silent_ = false;  // the next connection is given time again
}

void PendingAnswers::GiveUpLate() {
  std::lock_guard hold(lock_);
  const auto now = std::chrono::steady_clock::now();
  const auto late = std::erase_if(due_, [now](const Due& due) { return now - due.since > kPatience; });
  for (size_t i = 0; i < late; ++i) engine::Outside::Arrived();
  if (late > 0) silent_ = true;
}
