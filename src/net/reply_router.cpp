#include "net/reply_router.h"

#include <algorithm>
#include <cctype>
#include <vector>

#include "frame/buses/msg_dispatcher.h"
#include "frame/log_util_zelb.h"
#include "frame/tables/localization_manager.h"
#include "net/reply.h"
#include "net/socket_manager.h"
#include "net/socket_message.h"

namespace {

using Id = SocketMessage;

std::vector<ReplyTo::Row>& Rows() {
  static std::vector<ReplyTo::Row> rows;
  return rows;
}

// Why something was refused. The task pages deal with two reasons; of the others those that have a text are shown.
void ShowNotice(const Reply& r) {
  const std::string& notice = r.Text(1);
  if (notice == "PLAYED_ELSEWHERE") return SocketManager::instance->PlayedElsewhere();
  if (notice == "TASK_NOT_FINISH" || notice == "TASK_HAVE_OVER") return Fire("Msg_TaskRewardError");
  if (const std::string text = UIText(notice); !text.empty()) Fire("Msg_Tips", {text});
}

void PassOn(const Reply& r) {
  engine::Values fields;
  for (int i = 0; i < r.Count(); ++i) fields.emplace_back(r.Text(i));
  Fire("Msg_ServerData", fields);
}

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

ReplyTo::ReplyTo(std::initializer_list<Row> rows) { Rows().insert(Rows().end(), rows); }

void ReplyRouter::Route(const Reply& reply) {
  std::string id = reply.Text(0);
  std::ranges::transform(id, id.begin(), [](unsigned char c) { return std::tolower(c); });
  const auto row = std::ranges::find_if(
      Rows(), [&](const ReplyTo::Row& row) { return row.id == id || (!row.twin.empty() && row.twin == id); });
  if (row == Rows().end()) return PassOn(reply);
  if (reply.Count() >= row->fields) return row->handle(reply);
  if (row->complaint) LogUtil_zelb::LogSocket(row->complaint);
}
