#pragma once

#include <optional>

#include "frame/buses/msg_listener.h"
#include "ui/income_bar.h"

// One bar over a character, from the pool "eventProgressBar", to which it goes back at its end.
class EventProgressBar final : public Component, public MsgListener {
 public:
  static Ref<EventProgressBar> FromPool();  // on the main screen; empty while there is none
  void Start(const IncomeBar& bar);
  void ShowAmount(Ref<Object> over, float amount);

  void OnFrame() override;

 private:
  void Begin(const IncomeBar& bar);
  void Follow();
  Task Run();
  void Ask();
  Task Earn(float amount, bool comes_in);
  void ShowBalloon(const char* picture);
  void Recycle();

  IncomeBar bar_;
  std::optional<Vec3> seen_;  // where it was last put, on the screen
  std::optional<float> answer_;
  Ref<Object> money_;  // the effect on the character
};
