/*
 * Finds the row registered for a reply's id and calls its handler if the line has enough fields.
 * The id is put in lower case and a twin id is replaced first, but only for the lookup: the
 * handler gets the reply unchanged.
 */
#include "net/reply_router.h"

#include <algorithm>
#include <cctype>
#include <vector>

#include "engine/log.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/log_util_zelb.h"
#include "net/reply.h"
#include "rules/protocol.h"

namespace {

// Built at first use, so that static ReplyTo objects in other source files can register before
// main.
std::vector<ReplyTo::Row>& Rows() {
  static std::vector<ReplyTo::Row> rows;
  return rows;
}

void PassOn(const Reply& r) {
  engine::Values fields;
  for (int i = 0; i < r.Count(); ++i) fields.emplace_back(r.Text(i));
  Fire("Msg_ServerData", fields);
}

}  // namespace

ReplyTo::ReplyTo(std::initializer_list<Row> rows) { Rows().insert(Rows().end(), rows); }

void ReplyRouter::Route(const Reply& reply) {
  std::string id = reply.Text(0);
  std::ranges::transform(id, id.begin(), [](unsigned char c) { return std::tolower(c); });
  const auto twin = std::ranges::find(SocketMessage::kAnswerTwins, id, &AnswerTwin::twin);
  if (twin != std::end(SocketMessage::kAnswerTwins)) id = twin->id;
  // The first row registered for an id wins.
  const auto row = std::ranges::find(Rows(), id, &ReplyTo::Row::id);
  if (row == Rows().end()) return PassOn(reply);
  if (reply.Count() >= row->fields) return row->handle(reply);
  if (row->complaint) return LogUtil_zelb::LogSocket(row->complaint);
  engine::LogWarning("reply {} has {} fields and needs {}", id, reply.Count(), row->fields);
}
