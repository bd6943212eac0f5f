#include "facilities/money.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "frame/tables/short_text.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "ui/offers.h"
#include "ui/page.h"

// Pays for a film what the player lacks for one more level of a facility. Given: how the server calls the case, the
// area and the facility.
class PriceSpreadPage final : public Page {
 public:
  void OnStart() override {
    Click("closeBtn", [this] { Close(); });
    FilmButton(*this, "adButton", AdEventId::Reward_makeUpDifference, [this] { Claim(); });
    EnableWhile("adButton", [this] { return missing_ > 0 && !Asking(); });
    On("Msg_sponsorIncomeSuccess", [this](const Values& args) {
      if (args.size() != 2) return;  // another offer
      missing_ = args.at(0).As<int>();
      if (missing_ <= 0) return Close();  // earned meanwhile
      Text("differenceSumText", FormatNumber("#,0", static_cast<double>(missing_)));
    });
    Text("differenceCountTex", FillIn(UIText("CashHelpLeft"), {std::to_string(Purse::CashHelp())}));
    Send(Request("0"), this);
  }

 private:
  static bool Asking() { return Awaiting(SocketMessage::Net_MakeUpDifference); }
  std::vector<std::string> Request(const char* step) const {
    std::vector<std::string> request = {SocketMessage::Net_MakeUpDifference, step};
    for (int i = 0; i < 3; ++i) request.push_back(std::to_string(Given<int>(i)));
    return request;
  }

  void Claim() {
    if (!Asking()) Send(Request("1"), this, [this](bool) { Close(); });
  }

  int missing_ = 0;  // cash; 0 until the server has told it
};
ENGINE_COMPONENT(PriceSpreadPage);
