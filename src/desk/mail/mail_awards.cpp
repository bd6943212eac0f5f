/*
 * Turns the rewards of mails into pictures with numbers, and the server's mail text into readable
 * lines. The version of AwardsOf for one mail passes a list of one to the other, so both follow
 * the same rules. ChooseBoxOf is separate, because it changes the player's cards while the rest
 * only reads.
 */
#include "desk/mail/mail_awards.h"

#include <algorithm>

#include "frame/tables/extension_string.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/row.h"
#include "player/card_collection.h"
#include "player/global_data_manater.h"
#include "player/mail_data.h"

namespace {

std::string BoxPicture(int kind) {
  static constexpr const char* kBoxes[] = {"kp_icon_04_putongbaoxiang", "kp_icon_04_xiyoubaoxiang",
                                           "kp_icon_04_chuanqibaoxiang"};
  // Kinds count from 1, so 2 picks the middle entry. Other numbers give an empty name, by which
  // AwardsOf leaves the box out.
  return kind >= 1 && kind <= 3 ? kBoxes[kind - 1] : "";
}

}  // namespace

std::vector<Award> AwardsOf(const std::vector<const MailData*>& mails) {
  Award diamonds{"exchangemall_store_icon_diamond_01"}, gold{"exchangemall_store_icon_gold_01"};
  std::vector<std::pair<std::string, int>> cards;
  std::vector<Award> boxes;
  for (const MailData* mail : mails) {
    if (!mail->HasReward()) continue;
    const Row row("EmailReward", mail->RewardId);
    diamonds.number += row.Int("zuan");
    gold.number += row.Int("gold");
    const std::vector<std::string> pairs = ToStrArray2(row.Text("card"), '#');
    // Ids and numbers take turns: "7#2#9#1" means two of card 7 and one of card 9. The bound i + 1
    // skips a last id that has no number.
    for (size_t i = 0; i + 1 < pairs.size(); i += 2) {
      auto known = std::ranges::find(cards, pairs[i], &std::pair<std::string, int>::first);
      // The iterator is taken anew from insert, since growth of the vector may invalidate the old
      // one.
      if (known == cards.end()) known = cards.insert(cards.end(), {pairs[i], 0});
      known->second += ToInt(pairs[i + 1]);
    }
    const std::string box = BoxPicture(row.Int("box"));
    if (!box.empty()) boxes.push_back({box, 1});
  }

  std::vector<Award> awards;
  for (const Award& money : {diamonds, gold})
    if (money.number > 0) awards.push_back(money);
  for (const auto& [card, number] : cards)
    awards.push_back({Row("CardFront", card).Text("package_small_card_picture"), number});
  std::ranges::copy(boxes, std::back_inserter(awards));
  return awards;
}

std::vector<Award> AwardsOf(const MailData& mail) { return AwardsOf(std::vector{&mail}); }

void ChooseBoxOf(const MailData& mail) {
  const std::string box = Row("EmailReward", mail.RewardId).Text("box");
  // A mail without a box leaves the earlier choice as it was.
  if (ToInt(box) > 0) Player().Cards->boxid = box;
}

std::string MailText(const std::string& text) {
  constexpr std::string_view kNextLanguage = "@~@";
  const bool chinese = LocalizationManager::Instance().LanguageName() == LocalizationManager::LANGUAGE_CHINESE;
  // The mark has to be found before the replacements below, as it contains "@" itself. "A@~@B"
  // gives A in Chinese and B in any other language; text without the mark is used whole.
  const size_t next = text.find(kNextLanguage);
  std::string readable = next == text.npos ? text
                         : chinese         ? text.substr(0, next)
                                           : text.substr(next + kNextLanguage.size());
  std::ranges::replace(readable, '#', ' ');
  std::ranges::replace(readable, '@', '\n');
  return readable;
}
