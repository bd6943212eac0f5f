#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/ref.h"

namespace engine {
class Component;
}

// What pages and characters ask of the server.
//   Send({SocketMessage::Net_upgrade, region, item});
//   Send({SocketMessage::Net_AcceptMail, mail}, this, [this](bool granted) { Refill(); });
// On a map of the limited-time activity the request goes out under its twin's id, with the activity's id first.
// What changes something (SocketMessage::Again) is asked again when the connection is lost before its answer, and done
// once; anything else is lost with its connection.
// `then` follows when all of the server's answer has come and what it changes is in place. It is dropped when its owner
// is gone. Why something was refused the server's notice has told the player.
using Then = std::function<void(bool granted)>;
void Send(std::vector<std::string> request, engine::Ref<engine::Component> owner = {}, Then then = {});
// Lines that answer nothing carry the id of a command (Net_command) as well. Who has sent such a request knows its
// answer by what it brings, and tells so here; a refusal is known by itself.
void AnswerCame(const std::string& id);
// True while an answer to such a request is on its way; after 20 s it is no longer waited for. Name the ordinary id.
bool Awaiting(const std::string& id);

// For the line to the server.
void AskAgain();   // right after the login that follows a loss
void AskNoMore();  // or after one that finds another state than this game has left
// Of an answer; false: the same came before the connection was lost, and was dealt with then.
bool CountLine(const std::string& id, const std::string& line);
void HeartbeatCame(int number);  // the answer to this one: what was asked before it has been answered
void FinishAnswered();           // when all lines that have come are dealt with
