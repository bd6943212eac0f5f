#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/names.h"
#include "frame/tables/row.h"
#include "player/save_point.h"

class Heard;

// Leads through the steps of table "Tutorial". Each points at something and waits until the player has done what it
// asks; what can't be done counts as done. While a step doesn't say otherwise, the whole screen is covered.
class Lesson final : public Component {
 public:
  // From this step on, until one says that it is the last. Ends, too, when a step fails.
  Task Teach(std::string id);

  // What lies before this point doesn't come again.
  static void ProgressTo(SavePoint point);

 private:
  // How far the player is: counted by what is hired and upgraded in the first lesson. The server keeps it.
  static void Progress();

  Task Do(Row step);

  // Steps by their kind, which stands in column "type".
  using Action = Task (Lesson::*)(Row step);
  struct Kind;
  static const Kind kKinds[];
  static const Kind& Of(Row step);

  Task Speak(Row step);
  Task BringGuest(Row step);
  Task FollowGuest(Row step);
  Task LookAt(Row step);
  Task OpenArea(Row step);
  Task Choose(Row step);
  Task Upgrade(Row step);
  Task Hire(Row step);
  Task Build(Row step);
  Task ClosePanel(Row step);
  Task Serve(Row step);
  Task WatchWheel(Row step);
  Task LeaveRoulette(Row step);
  Task Tap(Row step);

  using Names = std::vector<std::string>;  // of widgets, as for FindWidget()
  // Until the message comes, or nothing useful can be tapped any more.
  Task Lead(Names widgets, std::shared_ptr<Heard> done, float darkness = 0);
  Task Await(std::shared_ptr<Heard> news);
  Task LookAtArea(std::string area);

  Ref<Object> guest_;  // that the first lesson follows
};
