#pragma once

#include <functional>
#include <optional>
#include <string>

#include "frame/pace.h"

// All that the player notices of the server link: the busy overlay while an answer is due and, after a loss, one
// attempt to come back without a sound, then the question whether to try again, over a game that stands still. The
// question ends with its scene, the next one begins with the silent attempt; nothing covers it.
class LinkNotice {
 public:
  LinkNotice(std::function<void()> again, std::function<void()> give_up)
      : again_(std::move(again)), give_up_(std::move(give_up)) {}

  void Busy(const std::string& request = "");  // until it is answered, or until anything ends the wait
  void Answered(const std::string& request);
  void EndWait();

  void Lost(bool in_game);  // the connection; in_game: a login had succeeded
  void Displaced();         // by another game with this account: whoever comes back without a question, displaces it
  bool IsDisplaced() const { return displaced_; }
  void AttemptFailed();
  void Back();  // logged in again, or for the first time
  bool UnderWay() const { return lost_; }
  void GiveUp();

  void Keep();  // once a frame

 private:
  enum class Attempt { None, Silent, Failed };

  void Ask();

  std::function<void()> again_, give_up_;
  std::string request_;  // the last that showed the overlay
  Attempt attempt_ = Attempt::None;
  bool lost_ = false, in_game_ = false, asked_ = false, displaced_ = false;
  std::optional<Standstill> still_;  // behind the question
};
