#include "player/mail_box.h"

#include <algorithm>

#include "engine/json.h"
#include "frame/buses/msg_dispatcher.h"
#include "player/mail_data.h"

namespace {

bool RewardWaits(const std::shared_ptr<MailData>& mail) {
  return mail->State != MailState::Accepted && mail->HasReward();
}
bool Unread(const std::shared_ptr<MailData>& mail) { return mail->State == MailState::New; }

}  // namespace

void MailBox::InitMailData(const Json& list) {
  if (!list.is_array()) return;
  MailList.clear();
  for (const Json& data : list) Add(MailData(data));
  SortMail();
}

void MailBox::UpdateMailData(const Json& data) {
  if (!data.is_object()) return;
  const MailData mail(data);
  const auto held = std::ranges::find(MailList, mail.Id, &MailData::Id);
  if (held == MailList.end())
    Add(mail);
  else if (mail.State == MailState::New && **held == mail)
    return;  // each login tells of the unread ones
  else
    **held = mail;
  SortMail();
  Fire("Msg_UpdateMail");
}

// What is still to be looked at lies in front of what came before.
void MailBox::Add(const MailData& data) {
  const auto mail = std::make_shared<MailData>(data);
  MailList.insert(RewardWaits(mail) || Unread(mail) ? MailList.begin() : MailList.end(), mail);
}

// Rewards to take first, then new mail, then the rest, each as it was.
void MailBox::SortMail() {
  const auto fresh = std::stable_partition(MailList.begin(), MailList.end(), RewardWaits);
  std::stable_partition(fresh, MailList.end(), Unread);
}
