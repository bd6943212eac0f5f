/*
 * Reads a mail from the server's JSON.
 */
#include "player/mail_data.h"

#include "frame/tables/extension_string.h"
#include "net/json_text.h"

void MailData::SetData(const engine::Json& data) {
  using namespace JsonText;
  // Filled apart and moved over last, so a throw on the way leaves the old mail intact.
  MailData mail;
  mail.Id = Text(data.at("i"));
  mail.RewardId = Text(data.at("r"));
  mail.Title = Text(data.at("title"));
  mail.Content = Text(data.at("content"));
  mail.State = static_cast<MailState>(Int(data.at("s")));
  mail.SendTime = Int(data.at("t"));
  *this = std::move(mail);
}

bool MailData::HasReward() const { return ToInt(RewardId) > 0; }
