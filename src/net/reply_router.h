#pragma once

class Reply;

// What each reply of the server does: one table, by the reply's id.
struct ReplyRouter {
  static void Route(const Reply& reply);
};
