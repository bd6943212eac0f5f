#pragma once

#include <deque>
#include <string>

#include "app/options.h"

namespace app {

class Session;

// What --look, --open and --tap ask for, one after the other, each as soon as it can be done in the map.
class Tour {
 public:
  Tour(Session& session, const Options& options);
  void Go();                                                 // once a frame
  const std::string& Obstacle() const { return obstacle_; }  // why it did not get to its end; empty when it did

 private:
  Session& session_;
  std::string look_;
  std::deque<Options::Step> steps_;
  double next_ = 0;  // real time of the game
  std::string obstacle_;
};

}  // namespace app
