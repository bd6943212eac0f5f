#include "player/mail_box.h"

#include <algorithm>

#include "frame/buses/msg_dispatcher.h"
#include "net/json_text.h"
#include "player/mail_data.h"

void MailBox::InitMailData(const Json& list) {
  if (!list.is_array()) return;
  MailList.clear();
  for (const Json& data : list) MailList.push_back(std::make_shared<MailData>(data));
  SortMail();
}

void MailBox::UpdateMailData(const Json& data) {
  if (!data.is_object()) return;
  const auto held = std::ranges::find(MailList, JsonText::Text(data.at("i")), &MailData::Id);
  if (held == MailList.end())
    MailList.push_back(std::make_shared<MailData>(data));
  else
    (*held)->SetData(data);
  SortMail();
  Fire("Msg_UpdateMail");
}

// Rewards to take first, then new mail, each with the latest in front; then the rest as it was.
void MailBox::SortMail() {
  std::vector<std::shared_ptr<MailData>> sorted;
  int rewards = 0;
  for (const std::shared_ptr<MailData>& mail : MailList) {
    if (mail->State != MailState::Accepted && mail->HasReward()) {
      sorted.insert(sorted.begin(), mail);
      ++rewards;
    } else if (mail->State == MailState::New) {
      sorted.insert(sorted.begin() + rewards, mail);
    } else {
      sorted.push_back(mail);
    }
  }
  MailList = std::move(sorted);
}
