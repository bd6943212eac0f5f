#include "ui/page.h"
#include "ui/platform/ad_manager.h"
#include "ui/platform/pack.h"

// Offers the pack that ends all films in place of one of them. Whoever closes it sees the film; whoever buys has the
// film's reward at once.
class AdGiftBagWindow final : public Page {
 public:
  void OnStart() override {
    const Pack pack(kPack);
    for (int line = 1; line <= 3; ++line) Text("des" + std::to_string(line), pack.Line(line));
    Picture("picture", pack.row().Text("picture"));
    Text("Button_buy", pack.Price());
    Click("Button_buy", [pack] { pack.Buy(); });
    Click("closeBtn", [this] {
      Close();
      AdManager::ShowAd();
    });
    On("Msg_GetActivityShopData", [this](const Values&) {
      Close();
      AdManager::AdButtonCallBack("0");
    });
  }

 private:
  static constexpr int kPack = 7;
};
ENGINE_COMPONENT(AdGiftBagWindow);
