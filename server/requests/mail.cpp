/*
 * Keeps a player's mails as JSON objects in player.mails and hands out the gifts in them. A mail's
 * state "s" goes from new to read to taken, and "r" names the row of its reward. Taking one mail
 * or all of them runs through TakeGift, which marks, pays and reports each mail, while cards drawn
 * from boxes are gathered and shown once at the end.
 */
#include <algorithm>

#include "server/requests/card_boxes.h"
#include "server/requests/requests.h"

namespace server {
namespace {

enum State { kNew = 1, kRead = 2, kTaken = 3 };

// The reference points into player.mails, so changes made through it are stored at once.
Json& MailWith(Call& call, const std::string& id) {
  for (Json& mail : call.player.mails)
    if (mail.at("i") == id) return mail;
  throw Refusal("no such mail");
}

bool HasGift(const Json& mail) { return ToInt(mail.at("r").get<std::string>()) > 0 && mail.at("s") != kTaken; }

void Read(Call& call) {
  Json& mail = MailWith(call, call.request.Text(1));
  // Only a new mail becomes read. Setting a taken one back to read would make its gift available
  // again.
  if (mail.at("s") == kNew) mail["s"] = kRead;
  call.Send(Id::Net_UpdateMail, mail);
}

// The client turns them over one by one.
void ShowCards(Call& call, const CardPieces& unpacked) {
  if (!unpacked.empty()) call.Send(Id::Net_updateOpenData, Json(unpacked));
}

// Adds what was in a card box to `unpacked`.
void TakeGift(Call& call, Json& mail, CardPieces& unpacked) {
  const Row gift = call.world.tables["EmailReward"].Get(mail.at("r").get<std::string>());
  if (!gift) return;  // it waits for tables that know it
  // Marked before anything is given, so that a repeated request finds nothing left.
  mail["s"] = kTaken;
  if (gift.Int("zuan") > 0) call.Reward(Money::kDiamonds, gift.Int("zuan"));
  if (gift.Int("gold") > 0) call.Reward(Money::kGold, gift.Int("gold"));
  CardPieces pieces;
  const std::vector<std::string_view> cards = Split(gift.Text("card"), '#');
  // Card ids and numbers alternate: "12#3#15#1" is three pieces for card 12 and one for card 15.
  // An id without a number at the end is skipped, and the same item listed twice adds up.
  for (std::size_t i = 0; i + 1 < cards.size(); i += 2)
    pieces[call.world.tables["Card"].Get(cards[i]).Text("itemid")] += ToInt(cards[i + 1]);
  for (const auto& [item, number] : DrawBox(call.world, gift.Int("box"))) {
    pieces[item] += number;
    unpacked[item] += number;
  }
  AddPieces(call, pieces);
  call.Send(Id::Net_UpdateMail, mail);
}

void TakeOne(Call& call) {
  Json& mail = MailWith(call, call.request.Text(1));
  if (!HasGift(mail)) {
    call.Send(Id::Net_UpdateMail, mail);  // the client doesn't know
    throw Refusal("nothing to take");
  }
  CardPieces unpacked;
  TakeGift(call, mail, unpacked);
  // TakeGift leaves the state alone when the tables have no such reward, and this is how it shows.
  if (mail.at("s") != kTaken) throw Refusal("nothing to take");
  ShowCards(call, unpacked);
}

void TakeAll(Call& call) {
  CardPieces unpacked;
  for (Json& mail : call.player.mails)
    if (HasGift(mail)) TakeGift(call, mail, unpacked);
  ShowCards(call, unpacked);
}

// All but those with a gift still inside.
void DeleteAll(Call& call) {
  Json kept = Json::array();
  for (const Json& mail : call.player.mails)
    if (HasGift(mail)) kept.push_back(mail);
  call.player.mails = std::move(kept);
}

constexpr Answer kAnswers[] = {{Id::Net_ReadMail, Read},
                               {Id::Net_AcceptMail, TakeOne},
                               {Id::Net_AcceptAllMail, TakeAll},
                               {Id::Net_DeleteAllMail, DeleteAll}};

}  // namespace

const Feature kMail{.answers = kAnswers};

void SendUnreadMails(Call& call) {
  for (const Json& mail : call.player.mails)
    if (mail.at("s") == kNew) call.SendPlain(Id::Net_NewMail, {Field(mail)});
}

Json& SendMail(Player& player, Seconds now, const Row& mail) {
  // One above the highest id, not the count: if only mail 2 is left after a deletion, the next is
  // 3, while counting would give 2 again. Without mails the first is 1.
  int last = 0;
  for (const Json& known : player.mails) last = std::max(last, ToInt(known.at("i").get<std::string>()));
  player.mails.push_back({{"i", std::to_string(last + 1)},
                          {"r", mail.Text("reward")},
                          {"title", mail.Text("title")},
                          {"content", mail.Text("content")},
                          {"s", static_cast<int>(kNew)},
                          {"t", now}});
  // Valid only until the list changes, as another push_back may move the mails.
  return player.mails.back();
}

}  // namespace server
