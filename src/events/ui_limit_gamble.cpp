/*
 * Builds the activity's main page from two lists, milestones with rewards and packs for sale, and
 * a second page that explains a single milestone. A milestone cell is laid out once, then
 * conditions that are asked again keep it in step with progress and claims. A tap on a cell leads
 * to a claim request, a long press to the explaining page, which gets the milestone's id. The
 * packs are listed at once and again on each Msg_GetActivityShopData, as their bought state is
 * read only while a cell is built.
 */
#include <algorithm>

#include "engine/motion/tween.h"
#include "engine/ui.h"
#include "events/activity.h"
#include "events/ui_long_press_event.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "frame/tables/short_text.h"
#include "net/json_text.h"
#include "player/activity_data.h"
#include "player/card_collection.h"
#include "player/global_data_manater.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "ui/main_screen/money.h"
#include "ui/maps/update_map_manager.h"
#include "ui/page.h"
#include "ui/platform/pack.h"

namespace {

// The hours count as begun: an event never closes in no time at all.
std::string TimeLeft(int seconds) {
  // 90,000 seconds give 1 day and 1 hour; 1800 seconds give 0 days and 1 hour.
  return FillIn(UIText("ActivityTimeLeft"),
                {std::to_string(seconds / 86400), std::to_string(std::max(1, seconds / 3600 % 24))});
}

std::string OwnRank() {
  const std::string rank = JsonText::Text(Player().Activity->ActivityMyRankData->value("r", engine::Json("")));
  return FillIn(UIText("ActivityOwnRank"),
                {rank.empty() ? UIText("NoRankLabel") : FillIn(UIText("RankLabel"), {rank})});
}

// The activity's map names a shop group, and every row of that group names a pack by its buy_id.
std::vector<Pack> Products(const Activity& activity) {
  std::vector<Pack> packs;
  const std::string& group = Row("ActivityCasinoScene", activity.row.Text("open_scene")).Text("act_shop");
  for (const Row& product : Rows("ActivityCasinoShop", "group", group)) packs.emplace_back(product.Int("buy_id"));
  return packs;
}

}  // namespace

// What is played for on the map of the limited-time activity: rewards for the income there, packs, a place in the
// ranking. Leads back to the other maps, too.
class UILimitGamble final : public Page {
 public:
  void OnStart() override {
    const Activity activity = Activity::Now();
    // The answer isn't awaited here; rankTxt is live and shows the rank once the player's data
    // holds it.
    if (activity.number > 0) Send({SocketMessage::Net_activityReqRankData, std::to_string(activity.number)});
    Click("closeBtn", [this] { Close(); });
    Click("ReturnNormalSceneBtn", [] { UpdateMapManager::Instance().ChangeScene(Activity::WayBack()); });
    Click("LimitGambleRankBtn", [] { Open("UILimitGambleRank"); });
    Text("overtimeTxt", TimeLeft(activity.seconds));
    LiveText("earningTxt", Activity::Income);
    LiveText("rankTxt", OwnRank);
    List("topContent", "UILimitGambleTaskGrid", activity.Milestones(),
         [this, number = activity.number](const Widgets& cell, const Milestone& milestone) {
           ShowMilestone(cell, milestone, number);
         });
    // Position 1 is the right end, so the arrow shows as long as there is more to scroll to.
    ShowWhile("arrowImg",
              [list = Named("List")->Get<engine::ScrollView>()] { return list->NormalizedPosition().x < 1; });
    // The packs are copied into the handler, which outlives OnStart().
    const auto show_shop = [this, packs = Products(activity)](const Values&) {
      List("bottomContent", "UILimitGambleShopGrid", packs, ShowPack);
    };
    show_shop({});
    On("Msg_GetActivityShopData", show_shop);
  }

 private:
  void ShowMilestone(const Widgets& cell, const Milestone& milestone, int activity) {
    const Award reward = milestone.Reward();
    cell.Text("targetTxt", FormatNumber("#,0", static_cast<double>(milestone.target)));
    cell.Show("awardBgImg", reward.number > 0);
    cell.Picture("awardImg", reward.picture);
    cell.Picture("shakingImg", reward.picture);
    cell.ShowWhile("shakingImg", [milestone] { return milestone.RewardWaits(); });
    // Takes turns with shakingImg, so the two pictures never show together; without a reward this
    // one stays hidden.
    cell.ShowWhile("awardImg", [milestone, any = reward.number > 0] { return any && !milestone.RewardWaits(); });
    cell.Show("pointBgImg", milestone.target > 0);
    cell.ShowWhile("pointImg", [milestone] { return milestone.target > 0 && milestone.Reached(); });
    cell.ShowWhile("isGet", [milestone] { return milestone.Claimed(); });
    cell.Show("rightImg", milestone.next > 0);
    cell.LiveFill("rightImg", [milestone] { return milestone.TowardsNext(); });
    // The cell of the first milestone gets no callbacks, so it can be neither claimed nor
    // explained.
    if (milestone.number == 1) return;
    const Ref<UILongPressEvent> press = cell.Named("isClickBtn")->Get<UILongPressEvent>();
    press->ClickCallBack = [this, cell, milestone, activity] { Claim(cell, milestone, activity); };
    press->LongPressCallBack = [milestone] { Open("UILimitGambleTaskInfo", {milestone.row.Id()}); };
  }

  void Claim(const Widgets& cell, const Milestone& milestone, int activity) {
    constexpr const char* kClaim = SocketMessage::Net_activityGetTaskAward;
    // One claim at a time: while an answer is pending, taps on other milestones are dropped as
    // well.
    if (!milestone.Reached() || milestone.Claimed() || Awaiting(kClaim)) return;
    const bool box = milestone.row.Int("box") > 0;  // is opened before the player's eyes
    // Set before the request goes out, so the box is known by the time the answer arrives.
    if (box) Player().Cards->boxid = milestone.row.Text("box");
    Send({kClaim, std::to_string(activity), std::to_string(milestone.number)}, this,
         [cell, milestone, box](bool granted) {
           if (!granted || box) return;
           if (milestone.row.Int("zuan") > 0) FlyReward(Money::Diamonds, cell.Named("awardImg"));
           ShowAwards({milestone.Reward()});
         });
  }

  static void ShowPack(const Widgets& cell, const Pack& pack) {
    // A pack is either bought, needless because of the VIP pack, or for sale, and the cell shows
    // just one of these. The VIP pack itself counts as bought, not as needless.
    const bool bought = pack.Bought(), needless = !bought && Pack::Vip().Bought();
    cell.Picture("itemBg", pack.row().Text("picture"));
    cell.Text("Name", pack.Name());
    for (int line = 2; line <= 3; ++line) cell.Text("Introduce" + std::to_string(line), pack.Line(line));
    cell.Text("buyBtn", pack.Price());
    cell.Click("buyBtn", [pack] { pack.Buy(); });
    cell.Show("buyBtn", !bought && !needless);
    cell.Show("InVip", needless);
    cell.Show("IsBuyImg", bought);
    // Starts at one and a half times its size and shrinks to normal, each time the cell is built.
    cell.Named("IsBuyImg")->SetLocalScale(Vec3(1.5f));
    engine::Tween::Scale(cell.Named("IsBuyImg"), 1, 0.75f);
  }
};
ENGINE_COMPONENT(UILimitGamble);

// What a milestone brings. Given: its id.
class UILimitGambleTaskInfo final : public Page {
 public:
  void OnStart() override {
    // Only the row is set, so number, target and next keep their defaults; don't rely on them
    // here.
    const Milestone milestone{.row = Row("ActivityCasinoTask", Given<std::string>(0))};
    const std::string& language = LocalizationManager::Instance().LanguageName();
    const Award reward = milestone.Reward();
    Picture("itemImg", reward.picture);
    Text("itemNumTxt", "×" + std::to_string(reward.number));
    Text("itemNameTxt", milestone.row.Text("name_" + language));
    Text("itemInfoTxt", milestone.row.Text("des_" + language));
    Click("closeBtn", [this] { Close(); });
  }
};
ENGINE_COMPONENT(UILimitGambleTaskInfo);
