#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/ref.h"

namespace engine {
class Component;
}

// What pages and characters ask of the server.
//   Send({"7022", region, item});
//   Send({"7081", mail}, this, [this](bool granted) { Refill(); });
// On a map of the limited-time activity the request goes out under its twin's id, with the activity's id first.
void Send(std::vector<std::string> request);
// Follows when the server has answered and all that its answer changes is in place. It is dropped when its owner is
// gone or the connection is lost before. Why something was refused the server's notice has told the player.
using Then = std::function<void(bool granted)>;
void Send(std::vector<std::string> request, engine::Ref<engine::Component> owner, Then then);
// A request that pays something out, or is paid for: sent again, exactly as it was, when the connection is lost before
// its answer.
void SendForReward(std::vector<std::string> request, engine::Ref<engine::Component> owner = {}, Then then = {});
// Lines that answer nothing carry the id "0000" as well. Who has sent such a request knows its answer by what it
// brings, and tells so here; a refusal is known by itself.
void AnswerCame(const std::string& id);
// True while an answer to such a request is on its way; after 20 s it is no longer waited for. Name the ordinary id.
bool Awaiting(const std::string& id);
