/*
 * Turns two server replies into local messages for the rest of the game. One announces an offered
 * small game by the message that kOffer ties to its window, and marks the small game as open; the
 * other passes on the answer about a hint.
 */
#include "engine/log.h"
#include "frame/buses/msg_dispatcher.h"
#include "net/reply.h"
#include "net/reply_router.h"
#include "player/global_data_manater.h"
#include "rules/protocol.h"
#include "ui/page_calls.h"

namespace {

using Id = SocketMessage;

void OfferSmallGame(const Reply& r) {
  engine::LogInfo("接水管游戏:随机小游戏ID{}小游戏关卡:{}小游戏奖励:{}", r.Int(2), r.Int(3), r.Int(4));
  Fire("Msg_SmallGame", {r.Int(2), r.Int(3), r.Int(4)});
  Player().IsOpenSmallGame = true;
}

void ShowHint(const Reply& r) {
  engine::LogInfo("接水管游戏:消息码{}次数或者奖励:{}", r.Int(1), r.Int(2));
  Fire("Msg_SmallGame_RepairPipesGame_Hint", {r.Int(1), r.Int(2)});
}

const ReplyTo kMiniGames = {
    {Id::Net_RepairPipesGameInfo, 5, OfferSmallGame},
    {Id::Net_RepairPipesHintInfo, 3, ShowHint},
};

const PageCall kOffer("Msg_SmallGame", "smallgamewindow");

}  // namespace
