#pragma once

// A page that nobody taps for: a message opens it and gives it what it carries.
//   const PageCall kOffer("Msg_SmallGame", "smallgamewindow");
struct PageCall {
  PageCall(const char* message, const char* page);

  const char* message;
  const char* page;
};
