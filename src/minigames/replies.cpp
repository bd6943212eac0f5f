#include "engine/assets/settings.h"
#include "engine/log.h"
#include "frame/buses/msg_dispatcher.h"
#include "minigames/roulette_controller.h"
#include "net/reply.h"
#include "net/reply_router.h"
#include "net/socket_message.h"
#include "player/global_data_manater.h"
#include "ui/page_calls.h"

namespace {

using Id = SocketMessage;

void SettleRoulette(const Reply& r) {
  Fire("Msg_incomeOrPaySuccess", {"-1", r.Real(2), r.Real(2) >= 0 ? 1 : 0});
  engine::Settings::SetInt("LeaveResult", 1);
  engine::Settings::SetText("myAllBets", "0");
}

void OfferSmallGame(const Reply& r) {
  engine::LogError("接水管游戏:随机小游戏ID{}小游戏关卡:{}小游戏奖励:{}", r.Int(2), r.Int(3), r.Int(4));
  Fire("Msg_SmallGame", {r.Int(2), r.Int(3), r.Int(4)});
  Player().IsOpenSmallGame = true;
}

void ShowHint(const Reply& r) {
  engine::LogError("接水管游戏:消息码{}次数或者奖励:{}", r.Int(1), r.Int(2));
  Fire("Msg_SmallGame_RepairPipesGame_Hint", {r.Int(1), r.Int(2)});
}

const ReplyTo kMiniGames = {
    {Id::Net_rouletteInfo, 3, [](const Reply& r) { RouletteController::Instance->SetRouletteInfo(r.Text(2)); }},
    {Id::Net_roulettePlayerBets, 3,
     [](const Reply& r) { RouletteController::Instance->RoulettePlayerBets(r.Text(2)); }},
    {Id::Net_rouletteAllBets, 4, [](const Reply& r) { RouletteController::Instance->FLyChip(r.Int(2), r.Long(3)); }},
    {Id::Net_rouletteFinish, 4,
     [](const Reply& r) { RouletteController::Instance->RouletteFinish(r.Text(2), r.Text(3)); }},
    {Id::Net_rouletteRankInfo, 3,
     [](const Reply& r) { RouletteController::Instance->RouletteRankInfo(r.Text(2), RankInfoType::Previous); }},
    {Id::Net_rouletteWorldRankInfo, 5,
     [](const Reply& r) { RouletteController::Instance->RouletteRankInfo(r.Text(4), RankInfoType::World); }},
    {Id::Net_rouletteDailyRankInfo, 5,
     [](const Reply& r) { RouletteController::Instance->RouletteRankInfo(r.Text(4), RankInfoType::Daily); }},
    {Id::Net_rouletteRecord, 4,
     [](const Reply& r) { RouletteController::Instance->RouletteRecord(r.Text(2), r.Text(3)); }},
    {Id::Net_rouletteLeaveResult, 3, SettleRoulette},
    {Id::Net_RepairPipesGameInfo, 5, OfferSmallGame},
    {Id::Net_RepairPipesHintInfo, 3, ShowHint},
};

const PageCall kOffer("Msg_SmallGame", "smallgamewindow");

}  // namespace
