#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/names.h"
#include "frame/tables/row.h"

class Heard;

// Leads through the steps of table "Tutorial". Each points at something and waits until the player has done what it
// asks; what can't be done counts as done. While a step doesn't say otherwise, the whole screen is covered.
class Lesson final : public Component {
 public:
  // From this step on, until one says that it is the last. Ends, too, when a step fails.
  Task Teach(std::string id);

  // How far the player is: counted by what is hired and upgraded in the first lesson. The server keeps it.
  static void Progress();

 private:
  using Action = Task (Lesson::*)(Row step);
  static Action ActionFor(const Row& step);
  Task Follow(std::string id);

  // By column "type".
  Task Speak(Row step);
  Task SendGuest(Row step);
  Task FollowGuest(Row step);
  Task OpenArea(Row step);
  Task Build(Row step);
  Task Upgrade(Row step);
  Task LookAt(Row step);
  Task Hire(Row step);
  Task Serve(Row step);
  Task ChooseChip(Row step);
  Task Bet(Row step);
  Task LeaveRoulette(Row step);
  Task PointAtCards(Row step);
  Task PointAtPieces(Row step);
  Task PointAtBox(Row step);

  using Widgets = std::vector<std::string>;
  // Until one of the messages comes, or nothing useful can be tapped any more.
  Task Lead(Widgets widgets, std::shared_ptr<Heard> done, float darkness = 0);
  Task Await(std::shared_ptr<Heard> news);
  Task PointOnce(std::string widget);
  Task CloseArea();
  Task Arrival(std::shared_ptr<bool> there);  // of the camera

  Ref<Object> guest_;  // that the first lesson follows
  int upgrades_ = 0;   // still to be done in the open area
  bool hired_ = false;
  int bets_ = 0;
};
