#include "player/mail_box.h"

#include <algorithm>

#include "engine/json.h"
#include "frame/buses/msg_dispatcher.h"
#include "player/mail_data.h"

void MailBox::InitMailData(const Json& list) {
  if (!list.is_array()) return;
  MailList.clear();
  for (const Json& data : list) MailList.push_back(std::make_shared<MailData>(data));
  SortMail();
}

void MailBox::UpdateMailData(const Json& data) {
  if (!data.is_object()) return;
  const MailData mail(data);
  const auto held = std::ranges::find(MailList, mail.Id, &MailData::Id);
  if (held == MailList.end())
    MailList.push_back(std::make_shared<MailData>(mail));
  else if (mail.State == MailState::New && **held == mail)
    return;  // each login tells of the unread ones
  else
    **held = mail;
  SortMail();
  Fire("Msg_UpdateMail");
}

// Rewards to take first, then new mail, each with the latest in front; then the rest as it was.
void MailBox::SortMail() {
  const auto reward = [](const auto& mail) { return mail->State != MailState::Accepted && mail->HasReward(); };
  const auto unread = [](const auto& mail) { return mail->State == MailState::New; };
  const auto fresh = std::stable_partition(MailList.begin(), MailList.end(), reward);
  const auto rest = std::stable_partition(fresh, MailList.end(), unread);
  std::reverse(MailList.begin(), fresh);
  std::reverse(fresh, rest);
}
