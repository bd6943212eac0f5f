/*
 * Hands connection, login and refusal replies to SocketManager or sends them on as messages.
 */
#include "frame/buses/msg_dispatcher.h"
#include "frame/tables/localization_manager.h"
#include "net/reply.h"
#include "net/reply_router.h"
#include "player/socket_manager.h"
#include "rules/protocol.h"

namespace {

using Id = SocketMessage;

// Why something was refused. The task pages deal with two reasons; of the others those that have a text are shown.
void ShowNotice(const Reply& r) {
  // Field 1 is the reason and at the same time the key of its text.
  const std::string& notice = r.Text(1);
  if (notice == "PLAYED_ELSEWHERE") return SocketManager::instance->PlayedElsewhere();
  if (notice == "TASK_NOT_FINISH" || notice == "TASK_HAVE_OVER") return Fire("Msg_TaskRewardError");
  // A reason whose text is empty is passed over without a message.
  if (const std::string text = UIText(notice); !text.empty()) Fire("Msg_Tips", {text});
}

// The handlers fetch SocketManager::instance when a reply arrives, so the table can be built
// before the manager exists.
const ReplyTo kConnection = {
    {Id::Net_connect, 2, [](const Reply& r) { SocketManager::instance->ConnectDone(r.Int(1) != 0); }},
    {Id::Net_error, 0, [](const Reply&) { SocketManager::instance->Disconnect(); }},
    {Id::Net_LoginSdkDone, 0, [](const Reply&) { SocketManager::instance->Connect(); }},
    {Id::Net_loginDone, 0, [](const Reply& r) { SocketManager::instance->LoginDone(r); }},
    {Id::Net_heartDone, 0, [](const Reply&) { SocketManager::instance->HeartDone(); }},
    {Id::Net_updateTempIncome, 0, [](const Reply& r) { Fire("Msg_Refused", {r.Text(1)}); }},
    {Id::Net_tips, 2, ShowNotice},
};

}  // namespace
