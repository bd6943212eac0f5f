#include "ui/page.h"

// How payouts for gold work.
class WithdrawalRulesHint final : public Page {
 public:
  void OnStart() override {
    for (const char* way : {"closeBtn", "Button"}) Click(way, [this] { Close(); });
  }
};
ENGINE_COMPONENT(WithdrawalRulesHint);
