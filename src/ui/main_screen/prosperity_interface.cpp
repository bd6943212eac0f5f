/*
 * Lists the star rewards of the current map and takes them one at a time. Refill builds the rows
 * from the tables and the player's map; a tap on a reached reward goes through Take to the server,
 * whose answer starts the flight if granted and refills the list either way. The button registered
 * here leads to the page, and has a red dot while the stars outnumber the rewards taken.
 */
#include <algorithm>

#include "frame/tables/number_format.h"
#include "frame/tables/row.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "rules/stars.h"
#include "ui/main_screen/main_button.h"
#include "ui/main_screen/money.h"
#include "ui/page.h"

namespace {

std::shared_ptr<MapData> Map() { return Player().GetCurMapData(); }
Row MapRow() { return Row("Scene", Map()->MapId); }

// How many stars of this map open the next one, with those of the other maps; below 1 when these are enough.
int StarToGoOn() {
  const Row next = Row::With("Scene", {{"scene_order", std::to_string(MapRow().Int("scene_order") + 1)}});
  if (!next) return 0;
  int needed = StarsNeeded(next);
  // If the next map needs 8 stars and the other maps hold 5, the result is 3, and the row of star
  // 3 gets the unlock prompt.
  for (const auto& map : Player().m_mapDataDic)
    if (!map->IsActivityScene && map != Map()) needed -= map->StarNum;
  return needed;
}

struct StarReward {
  int level, amount, kind;
  bool Taken() const { return std::ranges::count(Map()->FinishedStarRewards, level) > 0; }
  bool Reached() const { return Map()->StarNum >= level; }
};

std::vector<StarReward> StarRewards() {
  std::vector<StarReward> rewards;
  for (const Row& row : Rows("SceneStar", "star_id", MapRow().Text("star_id")))
    rewards.push_back({row.Int("lv"), row.Int("reward_value"), row.Int("reward_type")});
  return rewards;
}

// Each star brings one reward.
bool RewardDue() { return Map()->StarNum > static_cast<int>(Map()->FinishedStarRewards.size()); }
const MainButton kButton("StarRewards", {.page = "prosperityInterface", .news = RewardDue, .shown = [] {
                                           return !Map()->IsActivityScene;  // no stars there
                                         }});

}  // namespace

// What each star of the map brings, and with which one the next map opens.
class ProsperityInterface final : public Page {
 public:
  void OnStart() override {
    Refill();
    Click("closeBtn", [this] { Close(); });
  }

 private:
  void Refill() {
    static constexpr const char* kPictures[] = {"icon_ty_qb", "icon_ty_zs", "icon_zjm_hjcb_2"};  // by Money
    const int opens = StarToGoOn();
    List("Rewards", "StarLevelItem", StarRewards(), [this, opens](const Widgets& row, const StarReward& reward) {
      for (int star = 1; star <= kStarsOfMap; ++star) row.Show("Star" + std::to_string(star), star <= reward.level);
      row.Picture("awardIco", kPictures[static_cast<int>(RewardMoney(reward.kind))]);
      // RewardMoney turns an unknown kind into cash, so without this a row of kind 0 would show
      // the cash picture.
      row.Show("awardIco", reward.kind > 0);
      row.Text("awardValText", Sum(reward.amount));
      row.Show("unlockPrompt", opens == reward.level);
      row.Show("getButton", !reward.Taken());
      row.Show("taken", reward.Taken());
      // A reward not yet reached keeps its button, but disabled; for a taken one the mark stands
      // in its place.
      row.Enable("getButton", reward.Reached());
      // Copies the reward, because the list it comes from is gone when the tap comes.
      row.Click("getButton", [this, reward, button = row.Named("getButton")] { Take(reward, button); });
    });
  }

  void Take(const StarReward& reward, Ref<Object> button) {
    // One request at a time, so repeated taps ask only once.
    if (Awaiting(SocketMessage::Net_StarAward)) return;
    Player().StarRewardMap = Map()->MapId;
    Send({SocketMessage::Net_StarAward, Map()->MapId, std::to_string(reward.level)}, this,
         [this, reward, button](bool granted) {
           // Goes before Refill, which renews the rows, since the flight starts from this button.
           if (granted) FlyReward(RewardMoney(reward.kind), button);
           Refill();
         });
  }
};
ENGINE_COMPONENT(ProsperityInterface);
