#include "frame/reports.h"
#include "ui/page.h"

// Asks whether the player would like to rate the game.
class RateViewWindow final : public Page {
 public:
  void OnStart() override {
    Click("m_btnOK", [this] {
      AskForRating();
      Close();
    });
    for (const char* way_out : {"m_btnCancel", "closeBtn"}) Click(way_out, [this] { Close(); });
  }
};
ENGINE_COMPONENT(RateViewWindow);
