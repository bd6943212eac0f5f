#include "ui/page.h"

class WithdrawalRulesHint final : public Page {
 public:
  void OnStart() override {
    for (const char* way : {"closeBtn", "Button"}) Click(way, [this] { Close(); });
  }
};
ENGINE_COMPONENT(WithdrawalRulesHint);
