/*
 * Shows what one visitor offers and carries the player's answer to the server and to the rest of
 * the game. Opening fills in the texts and buttons and, for a sponsor or a VIP with diamonds, asks
 * the server for the amount. A yes comes through Earned() or, once diamonds are confirmed, through
 * Msg_AdDoneCallback; both lead to Accept(), which has a sponsor's or VIP's reward granted first.
 * Answer() and OnDestroy() both end in Settle(), which acts only once.
 */
#include <fmt/format.h>

#include "events/visitor.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/game_configs.h"
#include "frame/tables/cs_extensions.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "frame/tables/row.h"
#include "frame/tables/short_text.h"
#include "guests/director/guest_director.h"
#include "player/global_data_manater.h"
#include "player/kinds/car_type.h"
#include "player/requests.h"
#include "rules/cost.h"
#include "rules/manager_type.h"
#include "rules/protocol.h"
#include "ui/finger.h"
#include "ui/income_bar.h"
#include "ui/offers.h"
#include "ui/page.h"
#include "ui/ui_data_manager.h"
#include "world/camera_controller.h"
#include "world/parameters.h"
#include "world/points/point_manager.h"

namespace {

struct Offer {  // by Visitor
  AdEventId film;
  const char *for_film, *free;  // labels of the yes
  const char* picture;          // of what he brings
};
// Terms() uses the kind as the index, so the order here must follow the values of Visitor.
constexpr Offer kOffers[] = {
    {AdEventId::Reward_sponsor, "receive", "receive", "icon_ty_qb"},
    {AdEventId::Reward_vip, "videoText", "receive", "icon_ty_zs"},
    {AdEventId::Reward_bus, "receptionText", "receptionText", "icon_ty_jdkrsl"},
    {AdEventId::Reward_clear, "driveGuestTitleIco", "driveGuestTitleIco", "icon_ty_jdkrsl"},
};

}  // namespace

// What a visitor offers, and the player's answer: yes for a film or for diamonds, or the cross for no. The first yes to
// each kind is free. Given: the kind, and the guest or vehicle that waits.
class PromptDialogBox final : public Page {
 public:
  void OnStart() override {
    kind_ = static_cast<Visitor>(ToInt(Given<std::string>(0)));
    if (GivenCount() > 1) who_ = Given<Ref<Object>>(1);
    const std::string name = CSExtensions::EnumToString(kind_);
    Text("Title", UIText("Visitor" + name));
    Text("Why", UIText("VisitorWhy" + name));
    Picture("offerIco", Terms().picture);
    ShowVisitor(Named("role"), kind_, who_);
    ShowAnswers();
    // Comes after the general texts and picture, since a VIP who doubles the income replaces "Why"
    // and "offerIco".
    ShowOffer();
    if (kind_ == Visitor::Sponsor) Put("hiringManagersItem", Named("Manager"), {ManagerType::adType});
    PointOut();
  }
  // Does nothing after Answer(), which has settled already; a page closed in another way counts as
  // a no.
  void OnDestroy() override { Settle(false); }  // closed by a lesson, say

 private:
  static PlayerSaveData& Saved() { return UiDataManager::Instance().playerSaveData; }
  // A reference into the saved data, so that Settle() can clear the flag through it.
  bool& First() const { return Saved().eventFirstFree.at(static_cast<size_t>(kind_)); }
  const Offer& Terms() const { return kOffers[static_cast<int>(kind_)]; }
  // With ads a VIP brings diamonds, else he doubles the income for a while.
  bool BringsDiamonds() const { return kind_ == Visitor::Vip && GameConfigs::ADVersion; }
  // The same message goes out twice: with "0" to ask for the amount, with "1" to take it. Bus and
  // crowd get Net_getBuffer here too, but Accept() and ShowOffer() send nothing for them.
  const char* ClaimId() const {
    if (kind_ == Visitor::Sponsor) return SocketMessage::Net_sponsorReward;
    return BringsDiamonds() ? SocketMessage::Net_wuNvReward : SocketMessage::Net_getBuffer;
  }
  // Keeps all three buttons shut while a payment, an amount or a claim is under way, so that no
  // second answer crosses the first.
  bool Busy() const { return Awaiting(SocketMessage::Net_RandomEvent) || Awaiting(ClaimId()); }

  void ShowAnswers() {
    // Taken once at opening: the labels and buttons keep to it even when Settle() clears the saved
    // flag.
    const bool first = First();
    LiveText("rightButton",
             [this, first] { return UIText(first || !WatchesFilms() ? Terms().free : Terms().for_film); });
    FilmButton(
        *this, "rightButton", Terms().film, [this] { Earned(); }, first);
    // The prices stand in a row by kind: a kind of value 2 costs Cost(kEventForDiamonds + 2).
    const int price = Cost(cost::kEventForDiamonds + static_cast<int>(kind_));
    PriceButton(*this, "consumeButton", Money::Diamonds, price, [this] { Pay(); });
    ShowWhile("consumeButton", [this, first] { return !first && WatchesFilms() && !BringsDiamonds(); });
    EnableWhile("rightButton", [this] { return !Busy(); });
    EnableWhile("consumeButton", [this, price] { return !Busy() && Player().m_diamondNum >= price; });
    EnableWhile("closeBtn", [this] { return !Busy(); });
    Click("closeBtn", [this] { Answer(false); });
    // Pay() only sends the request. The yes counts when PaidWithDiamonds() in replies.cpp fires
    // this with 1 as its second value.
    On("Msg_AdDoneCallback", [this](const Values& args) {
      if (args.at(1).As<int>() == 1) Accept();  // the diamonds were taken
    });
  }

  void ShowOffer() {
    Show("left", BringsDiamonds());
    if (kind_ == Visitor::Crowd) LiveText("offer", [] { return std::to_string(Parameters::CURRENT_LINGER_NUM); });
    if (kind_ == Visitor::Bus) {
      // At least one guest, even if the table gives 0; Settle() sends the same number on with the
      // bus, so it matches what was shown.
      guests_ = std::max(1, GuestDirector::GroupSize(Row("Scene", Player().m_mapId).Text("bus_num")));
      Text("offer", fmt::format("+{}", guests_));
    }
    if (kind_ == Visitor::Vip && !BringsDiamonds()) {
      Text("Why", UIText("VisitorVipBuff"));
      Picture("offerIco", "icon_ty_sjjm_xhqb");
      Text("offer", "x2");
    }
    if (kind_ != Visitor::Sponsor && !BringsDiamonds()) return;
    // Listens before it asks, so that the answer cannot come unheard.
    On("Msg_sponsorIncomeSuccess", [this](const Values& args) { ShowAmount(args); });
    Send({ClaimId(), "0"}, this);
  }

  // What the server offers; of a VIP also his number today.
  void ShowAmount(const Values& args) {
    amount_ = args.at(0).As<int>();
    Text("offer", "+" + FormatNumber("#,0", static_cast<double>(amount_)));
    if (args.size() > 1) {
      // The present visit counts as left: with 5 visits a day, the second shows 5 - 2 + 1 = 4.
      // Beyond the limit it stays at 0.
      const int left = Cost(cost::kVipVisits) - args.at(1).As<int>() + 1;
      Text("left", FillIn(UIText("VisitorVipLeft"), {std::to_string(std::max(left, 0))}));
    }
    // Nothing to give: the page closes as a no, and the free first time is kept.
    if (amount_ > 0) return;
    Fire("Msg_Tips", {UIText("VisitorNone")});
    Answer(false);
  }

  void PointOut() {
    // The sponsor's flag goes with any answer, the bus's only with a yes, so the finger returns
    // for a bus that was refused.
    const bool first = kind_ == Visitor::Sponsor ? Saved().isEventFirstAppearance : kind_ == Visitor::Bus && First();
    if (first && !Pointing::IsShowingFinger()) Pointing::ShowFinger(Named("rightButton"));
  }

  // Goes on at once without waiting for a reply, unlike Pay().
  void Earned() {
    Send({SocketMessage::Net_RandomEvent, "0", Number()});
    Accept();
  }
  void Pay() { Send({SocketMessage::Net_RandomEvent, "1", Number()}, this); }
  std::string Number() const { return std::to_string(static_cast<int>(kind_)); }

  void Accept() {
    // Bus and crowd have no reward to claim. For the others a claim that is not granted ends as a
    // no.
    if (kind_ == Visitor::Bus || kind_ == Visitor::Crowd) return Answer(true);
    Send({ClaimId(), "1"}, this, [this](bool granted) {
      if (granted) ShowReward();
      Answer(granted);
    });
  }

  void ShowReward() {
    if (kind_ == Visitor::Sponsor && who_) ShowIncome(who_, static_cast<float>(amount_));
    if (kind_ == Visitor::Sponsor) FlyReward(Money::Cash, Named("offerIco"));
    if (BringsDiamonds()) FlyReward(Money::Diamonds, Named("offerIco"));
  }

  static void LookAtStop() {
    const std::string region = Row("Scene", Player().m_mapId).Text("bus_area_id");
    if (const Ref<Object> stop = PointManager::GetMovePointTran(region, NPCPointType::GetOffPoint, false))
      CameraController::Instance->SetTargetPos(stop->Position(), 0, {}, true);
  }

  void Answer(bool accepted) {
    // Must come before Close(): if OnDestroy() settled first, a yes would be recorded as a no.
    Settle(accepted);
    Close();
  }

  void Settle(bool accepted) {
    if (std::exchange(answered_, true)) return;
    // Only a yes uses up the free first time; after a no the next visit of this kind is free
    // again.
    if (accepted) First() = false;
    if (kind_ == Visitor::Sponsor) Saved().isEventFirstAppearance = false;
    UiDataManager::Instance().SaveDataToSettings();
    // A sponsor leaves on either answer and a VIP is told which it was; a refused bus or crowd
    // gets no message of its own.
    switch (kind_) {
      case Visitor::Sponsor:
        Fire("Msg_BusinessmanLeave");
        break;
      case Visitor::Vip:
        Fire("Msg_GameRandomEvent", {CarType::vip_car, accepted ? 1 : 0});
        break;
      case Visitor::Bus:
        if (!accepted) break;
        LookAtStop();
        Fire("Msg_GameRandomEvent", {CarType::bus_car, guests_});
        break;
      case Visitor::Crowd:
        if (accepted) Fire("Msg_LingerGuestLeave");
        break;
    }
    // Goes out for each kind and either answer; EventManager restarts the bus timer and puts off
    // the next crowd by it.
    Fire("Msg_OfferAnswered", {kind_, accepted});
  }

  Visitor kind_{};
  Ref<Object> who_;
  int guests_ = 0;  // of the bus
  int amount_ = 0;
  bool answered_ = false;
};
ENGINE_COMPONENT(PromptDialogBox);
