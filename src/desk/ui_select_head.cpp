/*
 * Lets the player pick a picture from the Head table and sends the confirmed one to the server. A
 * tap merely moves chosen_ and redraws the list; the page closes on Msg_UpdatePlayerHead, not on
 * sending.
 */
#include "frame/tables/extension_string.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "ui/page.h"

// The choice of the player's picture.
class UISelectHead final : public Page {
 public:
  void OnStart() override {
    chosen_ = ToInt(Player().PlayrHeadId());
    Click("closeBtn", [this] { Close(); });
    Click("confirmBtn", [this] {
      const std::string id = std::to_string(chosen_);
      // Confirming the picture already in use needs no request, so there is no message to wait for
      // and the page closes here.
      if (Player().PlayrHeadId() == id) return Close();
      Send({SocketMessage::Net_changePlayerHead, id});
    });
    On("Msg_UpdatePlayerHead", [this](const Values&) { Close(); });
    Refill();
  }

 private:
  void Refill() {
    List("Heads", "UISelectHeadGrid", Rows("Head"), [this](const Widgets& row, const Row& head) {
      const int id = ToInt(head.Id());
      row.Picture("headImg", head.Text("icon"));
      row.Show("isSelectImg", id == chosen_);
      row.Click("", [this, id] {
        chosen_ = id;
        Refill();
      });
    });
  }

  int chosen_ = 0;
};
ENGINE_COMPONENT(UISelectHead);
