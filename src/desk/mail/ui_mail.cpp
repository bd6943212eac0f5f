/*
 * Lists the player's mails and lets them all be taken or cleared at one stroke. TakeAll and
 * DeleteAll send their request and change the local list at once, without waiting for an answer,
 * then call Refill; Msg_UpdateMail refills too. RewardWaits is the common rule for what is taken,
 * what survives deletion and which rows look open.
 */
#include <fmt/format.h>

#include <algorithm>

#include "desk/mail/mail_awards.h"
#include "engine/utf8.h"
#include "net/whole.h"
#include "player/global_data_manater.h"
#include "player/mail_box.h"
#include "player/mail_data.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "ui/page.h"
#include "ui/page_frame.h"

namespace {

using Mails = std::vector<std::shared_ptr<MailData>>;

constexpr size_t kPreview = 17;  // characters
constexpr int kDay = 86400;
constexpr size_t kFewest = 3, kMost = 6;  // letters for which the window has room
constexpr float kLetterHeight = 186;

Mails& All() { return Player().Mail->MailList; }

bool RewardWaits(const MailData& mail) { return mail.HasReward() && mail.State != MailState::Accepted; }

std::string Preview(const MailData& mail) {
  const std::string text = MailText(mail.Content);
  // Counted in characters, not bytes, so a Chinese sign isn't cut in two. A text of 16 stays
  // whole; from 17 on, the first 17 are followed by dots.
  if (engine::CountCharacters(text) < kPreview) return text;
  return std::string(engine::FirstCharacters(text, kPreview)) + "...";
}

std::string Age(const MailData& mail) {
  const int seconds = Minus(Player().GetCurServerTimeStamp(), mail.SendTime);
  // A day that has begun counts in full: 1 second gives 1, and 86400 seconds give 2. A send time
  // level with or ahead of the server's clock gives 0.
  return fmt::format("{}days", seconds <= 0 ? 0 : seconds / kDay + 1);
}

void FillRow(const Widgets& row, const std::shared_ptr<MailData>& mail) {
  // A new mail is open even without a reward; later it is open only while its reward waits.
  const bool fresh = mail->State == MailState::New, open = fresh || RewardWaits(*mail);
  row.Text("titleText", MailText(mail->Title));
  row.Text("contentTxt", Preview(*mail));
  row.Text("CountDownTxt", Age(*mail));
  row.Show("readImage", fresh);
  row.Show("readedImage", !fresh);
  row.Show("redPoint", open);
  row.Show("CountDownTxt", open);
  row.Show("rewardedImage", !open);
  row.Click("", [id = mail->Id] { Page::Open("UIMailContent", {id}); });
}

}  // namespace

// The player's mailbox.
class UIMail final : public Page {
 public:
  void OnStart() override {
    Click("MailGetBtn", [this] { TakeAll(); });
    Click("MailDeleteBtn", [this] { DeleteAll(); });
    Click("closeBtn", [this] { Close(); });
    On("Msg_UpdateMail", [this](const Values&) { Refill(); });
    Refill();
  }

 private:
  void Refill() {
    // The clamp keeps the unsigned difference between 0 and 3: two mails shorten the window by 3 ×
    // 186 = 558, five by 186, six or more not at all.
    Get<PageFrame>()->Shorten(kLetterHeight * static_cast<float>(kMost - std::clamp(All().size(), kFewest, kMost)));
    Show("noMailTips", All().empty());
    List("Content", "UIMailGrid", All(), FillRow);
  }

  void TakeAll() {
    Send({SocketMessage::Net_AcceptAllMail, " "});
    std::vector<const MailData*> taken;
    for (const auto& mail : All()) {
      if (!RewardWaits(*mail)) continue;
      taken.push_back(mail.get());
      // Each call overwrites the last choice, so with several boxes the last mail that has one
      // decides.
      ChooseBoxOf(*mail);
      // Marked here so that Refill shows the mail as taken and a second tap finds nothing waiting.
      mail->State = MailState::Accepted;
    }
    ShowAwards(AwardsOf(taken));
    Refill();
  }

  void DeleteAll() {
    Send({SocketMessage::Net_DeleteAllMail, " "});
    // Unread mail goes as well if it brings no reward.
    std::erase_if(All(), [](const auto& mail) { return !RewardWaits(*mail); });
    Refill();
  }
};
ENGINE_COMPONENT(UIMail);
