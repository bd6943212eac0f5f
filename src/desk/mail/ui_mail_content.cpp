/*
 * Shows one mail with its awards in a window fitted to the length of the text, and lets the gift
 * be taken. Handlers keep the mail's id and look it up again through MailWith, since the list may
 * change while the page is open. Taking runs from ChooseBoxOf through the request to FlyMoney,
 * which holds the money back until the card box window has closed. Closing the page reports a mail
 * that is still new as read.
 */
#include <algorithm>

#include "desk/mail/mail_awards.h"
#include "engine/ui.h"
#include "frame/tables/number_format.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "player/mail_box.h"
#include "player/mail_data.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "ui/main_screen/money.h"
#include "ui/page.h"
#include "ui/page_frame.h"

namespace {

// In units.
constexpr float kLongestLetter = 940, kShortestLetter = 440;
constexpr float kForAwards = 440;

// Null if the list has no such mail, so callers must check. The shared pointer also keeps the mail
// alive should it leave the list meanwhile.
std::shared_ptr<MailData> MailWith(const std::string& id) {
  const auto& mails = Player().Mail->MailList;
  const auto found = std::ranges::find(mails, id, &MailData::Id);
  return found == mails.end() ? nullptr : *found;
}

}  // namespace

// One mail with what it brings. Given: the mail's id.
class UIMailContent final : public Page {
 public:
  void OnStart() override {
    const std::shared_ptr<MailData> given = MailWith(Given<std::string>(0));
    if (!given) return Close();
    const MailData& mail = *given;
    Text("contentTxt", MailText(mail.Title) + "\n" + MailText(mail.Content));
    Show("Awards", mail.HasReward());
    ShortenTo(Named("contentTxt")->Get<engine::Rect>()->Size().y, mail.HasReward());
    List("Content", "UIMailContentAwardGrid", AwardsOf(mail), [](const Widgets& row, const Award& award) {
      row.Picture("ItemImg", award.picture);
      row.Text("ItemNum", "×" + Sum(award.number));
    });
    ShowReward(mail.HasReward(), mail.State == MailState::Accepted);
    // The gift's row is fetched now, so the money can still fly if the mail is gone from the list
    // when the answer comes.
    Click("comfirmBtn", [this, id = mail.Id, gift = Row("EmailReward", mail.RewardId)] {
      if (Awaiting(SocketMessage::Net_AcceptMail)) return;
      // Chosen before the request goes out, so that the look is set by the time the box opens.
      if (const std::shared_ptr<MailData> now = MailWith(id)) ChooseBoxOf(*now);
      Send({SocketMessage::Net_AcceptMail, id}, this, [this, id, gift](bool granted) {
        const std::shared_ptr<MailData> now = MailWith(id);
        // A mail that has left the list counts as taken. After a refusal the button stays, as long
        // as the mail isn't accepted.
        ShowReward(true, !now || now->State == MailState::Accepted);
        if (granted) StartTask(FlyMoney(gift));
      });
    });
    Click("closeBtn", [this, id = mail.Id] {
      const std::shared_ptr<MailData> now = MailWith(id);
      if (now && now->State == MailState::New) Send({SocketMessage::Net_ReadMail, id});
      Close();
    });
  }

 private:
  // After the card box that comes with it.
  Task FlyMoney(Row gift) {
    // The box may not be open yet when the grant arrives; without this first wait the second would
    // pass at once and the money would fly too early.
    if (gift.Int("box") > 0) co_await Until([] { return IsOpen("OpenBoxParent"); });
    co_await Until([] { return !IsOpen("OpenBoxParent"); });
    if (gift.Int("zuan") > 0) FlyReward(Money::Diamonds, Named("Content"));
    if (gift.Int("gold") > 0) FlyReward(Money::Gold, Named("Content"));
  }

  void ShortenTo(float letter, bool has_reward) {
    const float room = std::clamp(letter, kShortestLetter, kLongestLetter);
    Named("Letter")->Get<engine::Rect>()->SetHeight(room);
    // A letter of 600 without a reward takes off 340 + 440 = 780; one of 940 or more with a reward
    // leaves the window at full size.
    Get<PageFrame>()->Shorten(kLongestLetter - room + (has_reward ? 0 : kForAwards));
  }
  // Without a reward neither the button nor the mark for taken shows.
  void ShowReward(bool has_one, bool taken) {
    Show("comfirmBtn", has_one && !taken);
    Show("rewardedImage", has_one && taken);
  }
};
ENGINE_COMPONENT(UIMailContent);
