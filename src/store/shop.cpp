/*
 * Builds the shop as one scrolling list from table rows and card boxes, and registers the four
 * main-screen buttons that open it, three of them at a section. OnStart fills the sections, hides
 * those sold for money in the films build, and last arranges the jump to the given heading.
 * Afterwards a section is filled again when its state changes: gifts on a message, boxes when the
 * count of free ones differs from free_boxes_.
 */
#include <fmt/format.h>

#include <algorithm>

#include "engine/motion/tween.h"
#include "engine/ui.h"
#include "frame/game_configs.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/short_text.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "store/card_box.h"
#include "store/pack_tiles.h"
#include "ui/main_screen/main_button.h"
#include "ui/page.h"
#include "ui/platform/pack.h"

namespace {

constexpr float kJumpSeconds = 0.3f;

// Real money belongs to the build that isn't funded by films; the other's shop sells neither diamonds nor gifts.
bool SoldForMoney() { return !GameConfigs::ADVersion; }

bool FreeBoxWaits() { return CardBox(1).FreeToday() > 0; }

const MainButton kShop("StoreButton", {.page = "Shop", .news = FreeBoxWaits});
const MainButton kPlus("buyIcoButton", {.page = "Shop", .given = {"Diamonds"}, .shown = SoldForMoney});
const MainButton kGifts("AllGiftButton", {.page = "Shop", .given = {"Gifts"}, .shown = SoldForMoney});
// Hidden on activity maps; the current map's data must exist when this is asked.
const MainButton kExchange("RapidChangeButton", {.page = "Shop", .given = {"Gold"}, .shown = [] {
                                                   return !Player().GetCurMapData()->IsActivityScene;
                                                 }});

}  // namespace

// All that can be bought, in sections of one long list. Given, if anything: the section to begin with, "Gifts",
// "Diamonds", "Boxes" or "Gold".
class Shop final : public Page {
 public:
  void OnStart() override {
    Click("closeBtn", [this] { Close(); });
    for (const char* section : {"Gifts", "Diamonds", "Boxes", "Gold"})
      Click(std::string("To") + section, [this, section] { GoTo(section, kJumpSeconds); });
    ListGifts();
    ListDiamonds();
    ListBoxes();
    ListGold();
    // The headings go with their lists; GoTo then ignores these sections as inactive.
    for (const char* widget : {"Gifts", "GiftPacks", "Diamonds", "DiamondPacks", "Jumps"}) Show(widget, SoldForMoney());
    if (!SoldForMoney()) FillPage();
    // Whether a gift shows its buy button or the bought image is decided while its tile is filled,
    // so a purchase needs a new filling.
    On("Msg_GetActivityShopData", [this](const Values&) { ListGifts(); });
    // Put off until OnStart is over, as GoTo measures the list, whose size depends on the tiles
    // just added.
    if (GivenCount() > 0) Later(0, [this] { GoTo(Given<std::string>(0), 0); });
  }
  void OnFrame() override {
    // ListBoxes stores the new count, so a change fills the list once.
    if (free_boxes_ != CardBox(1).FreeToday()) ListBoxes();  // one was opened, or a new day began
  }

 private:
  // The list takes the room of the buttons that aren't there.
  void FillPage() {
    const Ref<engine::Rect> list = Named("List")->Get<engine::Rect>();
    list->SetAnchoredPosition(Vec2(0));
    list->SetSizeDelta(Vec2(0));
  }

  void ListGifts() {
    Text("Gifts", UIText("HudGifts"));
    List("GiftPacks", "Aditem", Rows("RechargeGoogle", "type", 2), [](const Widgets& tile, const Row& row) {
      const Pack pack(row);
      tile.Text("Name", pack.Name());
      tile.Picture("imag", row.Text("picture"));
      for (int line = 1; line <= 3; ++line) tile.Text("des" + std::to_string(line), pack.Line(line));
      tile.Show("SellImage", row.Text("icon").size() > 1);  // "0": none
      tile.Picture("badge", row.Text("icon"));
      tile.Text("buyButton", pack.Price());
      tile.Click("buyButton", [pack] { pack.Buy(); });
      tile.Show("buyButton", !pack.Bought());
      tile.Show("BuyedImage", pack.Bought());
    });
  }

  void ListDiamonds() {
    const auto packs = Rows("RechargeGoogle", "type", 0);
    // The heading borrows the first pack's name; without packs it stays as it was.
    if (!packs.empty()) Text("Diamonds", Pack(packs[0]).Name());
    ListDiamondPacks(*this, "DiamondPacks");
  }

  void ListBoxes() {
    free_boxes_ = CardBox(1).FreeToday();
    Text("Boxes", Row("CardBoxFront", 1).Text(InLanguage("title_")));
    List("CardBoxes", "BuyBoxItem", CardBox::All(), [](const Widgets& tile, const CardBox& box) {
      tile.Text("Name", box.Name());
      tile.Picture("Icon", box.Picture());
      tile.Text("GoldText", fmt::format("×{}-{}", box.Least(), box.Most()));
      const int free = box.FreeToday();
      tile.Text("isfree", free > 0 ? FillIn(UIText("FreeToday"), {std::to_string(free)}) : "");
      tile.Click("", [box] { Open("BoxParticulars", {box.Id()}); });
      box.Offer(tile, "buyButton");
    });
  }

  void ListGold() {
    const auto packs = Rows("Shop", "type", 2);
    if (!packs.empty()) Text("Gold", packs[0].Text(InLanguage("des_")));
    ListGoldPacks(*this, "GoldPacks");
  }

  // The list moves until that heading is on top, or its end in sight.
  void GoTo(const std::string& section, float seconds) {
    const Ref<engine::ScrollView> list = Named("List")->Get<engine::ScrollView>();
    const Ref<Object> heading = Named(section);
    // The height that doesn't fit in the view: with a content of 3000 and a view of 1000 it is
    // 2000.
    const float hidden = list->Content()->Size().y - Named("View")->Get<engine::Rect>()->Size().y;
    // Without hidden height there is nothing to scroll, and the division below would be by zero.
    if (!heading || !heading->ActiveInScene() || hidden <= 0) return;
    // Positions below the top are negative and refer to the heading's middle: at -540 with a
    // height of 80, the upper edge lies 500 below the top.
    const float above = -heading->LocalPosition().y - heading->Get<engine::Rect>()->Size().y / 2;
    // The scroll position runs from 1 at the top to 0 at the end: 500 of 2000 gives 0.75. The
    // clamp stops headings near the end at 0.
    const float to = 1 - std::clamp(above / hidden, 0.0f, 1.0f);
    if (seconds <= 0) return list->SetVerticalPosition(to);
    engine::Tween::Value(list, list->NormalizedPosition().y, to, seconds,
                         [list](double at) { list->SetVerticalPosition(static_cast<float>(at)); });
  }

  int free_boxes_ = 0;
};
ENGINE_COMPONENT(Shop);
