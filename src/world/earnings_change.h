#pragma once

#include "engine/component.h"

namespace engine {
class Text;
}

// The pop-up that counts the earnings a day up to their new value. The creator sets both numbers right after the copy.
class EarningsChange : public engine::Component {
 public:
  float NowEarnings = 0;  // before the rise
  float AddEarnings = 0;

  void OnStart() override;
  void Fields(engine::Fields& f) override;

 private:
  engine::Task Show();
  engine::Task CountUp();
  void Write(float now, float add);

  engine::Ref<engine::Text> now_text_, added_text_;
  engine::Ref<engine::Object> rect_tf_;
};
