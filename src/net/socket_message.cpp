/*
 * Looks an id up in a table expanded from SOCKET_MESSAGES, inside a member function so that the
 * trait names resolve.
 */
#include "net/socket_message.h"

int SocketMessage::Traits(std::string_view id) {
  struct Row {
    std::string_view id;
    int traits;
  };
#define SOCKET_MESSAGE_ROW(name, id, traits) {id, traits},
  static constexpr Row kRows[] = {SOCKET_MESSAGES(SOCKET_MESSAGE_ROW)};
#undef SOCKET_MESSAGE_ROW
  for (const Row& row : kRows)
    if (row.id == id) return row.traits;
  return 0;
}
