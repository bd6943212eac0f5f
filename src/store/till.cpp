#include <utility>

#include "ui/page.h"
#include "ui/platform/ad_manager.h"
#include "ui/platform/pack.h"

// Plays a payment: nothing here takes money, and this page says so before anything is bought. Given: the pack's id.
class Till final : public Page {
 public:
  void OnStart() override {
    const Pack pack(Given<int>(0));
    Picture("picture", pack.row().Text("picture"));
    Text("name", pack.Name() + (pack.row().Int("num") > 0 ? " ×" + pack.row().Text("num") : ""));
    Text("cost", pack.Price());
    Click("closeBtn", [this] { Close(); });
    Click("payButton", [this, pack] {
      if (std::exchange(paid_, true)) return;
      Close();
      AdManager::BuyButtonCallack(pack.row().Text("productId"));
    });
  }

 private:
  bool paid_ = false;
};
ENGINE_COMPONENT(Till);
