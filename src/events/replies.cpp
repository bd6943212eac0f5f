/*
 * Turns server replies about visitors, the horn, the wheel, promotions and the activity into
 * player data and messages for the pages. The table at the end ties each message id to its
 * handler. Handlers that both store data and fire a message store first, so that listeners find
 * the new state.
 */
#include "engine/log.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/tables/row.h"
#include "net/reply.h"
#include "net/reply_router.h"
#include "net/whole.h"
#include "player/activity_data.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "player/horn_data.h"
#include "rules/protocol.h"
#include "ui/platform/ad_manager.h"

namespace {

using Id = SocketMessage;

void ShowVipReward(const Reply& r) {
  engine::LogInfo("111111111111111111111:vip返回！次数：{}  美钞或钻石:{}  加成数值：{}", r.Int(2), r.Int(3), r.Int(4));
  // The amount moves to the front and the number of the visit comes second, as
  // PromptDialogBox::ShowAmount() reads them.
  Fire("Msg_sponsorIncomeSuccess", {r.Int(3), r.Int(2), r.Int(4)});
}

void PaidWithDiamonds(const Reply& r) {
  // Fired before the item is looked at, so the payment is confirmed even for an item that is not
  // tracked below.
  Fire("Msg_AdDoneCallback", {0, 1});
  static constexpr const char* kEvents[] = {"GemSponsorGet_Buy_Finish",
                                            "GemVIPGuestGet_Buy_Finish",
                                            "GemTouristBus_Buy_Finish",
                                            "GemDismissTourist_Buy_Finish",
                                            nullptr,
                                            "GemOfflineIncome3x_Buy_Finish"};
  // An index into kEvents: 2 tracks the bus, while 4, a null entry, and numbers outside 0 to 5
  // track nothing.
  const int item = r.Int(2);
  if (item >= 0 && item < static_cast<int>(std::size(kEvents)) && kEvents[item])
    AdManager::TrackGemBuy(kEvents[item], kEvents[item]);
}

// Units of the horn that are in use, or from 20 on the time when a boost began, which has filled it again.
void SoundHorn(const Reply& r) {
  const int value = r.Int(2);
  // A value of 19 sets the count to 19 and leaves HornADTime as it was; 20 or more goes into
  // HornADTime and sets the count to 0.
  if (value >= 20) Player().Horn->HornADTime = value;
  Player().Horn->HornClickCount = value < 20 ? value : 0;
  Fire("Msg_AddGuestsByClick", {r.Text(2)});
}

// The number beside each id is one more than the highest field its handler reads; a handler that
// reads further needs a larger one.
const ReplyTo kEvents = {
    {Id::Net_updateSponsorReward, 3, [](const Reply& r) { Fire("Msg_sponsorIncomeSuccess", {r.Int(2)}); }},
    {Id::Net_updateWunvReward, 5, ShowVipReward},
    {Id::Net__updateMakeUpDifference, 4,
     [](const Reply& r) {
       Fire("Msg_sponsorIncomeSuccess", {r.Int(3), r.Int(2)});
     }},
    {Id::Net_randomEventDone, 3, PaidWithDiamonds},
    {Id::Net_HornInfo, 3, SoundHorn},
    {Id::Net_S_RotaryTable, 3,
     [](const Reply& r) {
       engine::LogInfo("幸运轮盘奖励{}", r.Text(2));
       Fire("Msg_RotaryTable", {r.Text(2)});
     }},
    {Id::Net_S_SalesPromotion, 4,
     [](const Reply& r) {
       engine::LogInfo("促销活动{},,{}", r.Text(2), r.Text(3));
       Player().Today->PromotionTimes = r.Int(2);
       Player().Today->PromotionFinishTime = Plus(r.Int(3), Row("ActivityPromo", "1").Int("Duration"));
       Player().Today->CalPromotionTime();
     }},
    {Id::Net_activityGetReward, 3, [](const Reply& r) { Player().Activity->ResetActivityFinishedChests(r.Text(2)); }},
    {Id::Net_activityRspRankData, 4,
     [](const Reply& r) {
       // Both parts are stored before the message, so a listener sees the player's own rank and
       // the list from the same reply.
       Player().Activity->GetActivityMyRankData(r.Text(2));
       Player().Activity->GetActivityRankData(r.Text(3));
       Fire("Msg_ActivityRanks");
     }},
};

}  // namespace
