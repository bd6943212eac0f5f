/*
 * Runs through a fixed list of gestures, with a plain stance after each, for as long as the
 * announcer is at work. One pass lasts 8.8 seconds.
 */
#include <utility>

#include "frame/define.h"
#include "staff/employee_base.h"

namespace AnimatKey = Define::AnimatKey;

// Comments on the games.
class EAnnouncerAction final : public EmployeeBase {
 protected:
  Task Work() override {
    static constexpr std::pair<int, float> kTalk[] = {// motions and seconds
                                                      {AnimatKey::stand_hand, 3.5f},
                                                      {AnimatKey::toStation, 1},
                                                      {AnimatKey::stand_cheer, 3},
                                                      {AnimatKey::toStation, 1.3f}};
    co_await Seconds(0.3f);
    // Has no end of its own: the index goes from 3 back to 0 until the task is cut off.
    for (size_t i = 0;; i = (i + 1) % std::size(kTalk)) {
      Animate(kTalk[i].first);
      co_await Seconds(kTalk[i].second);
    }
  }
};
ENGINE_COMPONENT(EAnnouncerAction);
