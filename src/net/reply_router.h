#pragma once

#include <initializer_list>
#include <string_view>

class Reply;

// What the replies of the server do, said by the feature that understands them:
//   const ReplyTo kWheel = {{SocketMessage::Net_S_RotaryTable, 3, [](const Reply& r) { … }}};
// What comes from a map of the limited-time activity under an id of its own goes to the row of the ordinary one.
struct ReplyTo {
  struct Row {
    std::string_view id;
    int fields;  // a shorter line is dropped
    void (*handle)(const Reply&);
    const char* complaint = nullptr;  // logged about a shorter line
  };
  ReplyTo(std::initializer_list<Row> rows);
};

// Hands each reply to whoever said that he understands it; others go out as "Msg_ServerData".
struct ReplyRouter {
  static void Route(const Reply& reply);
};
