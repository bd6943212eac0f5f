/*
 * Shows the ranking of the activity, with the player's own place in a row apart. On opening, the
 * page fills itself from the records already stored and then requests fresh ones;
 * Msg_ActivityRanks fills it again. List rows and the own row go through the same function, which
 * reads a record's short keys: r for the place, h for the head, n for the name and v for the
 * amount earned. A second page holds the help and can only be closed.
 */
#include <algorithm>
#include <array>

#include "events/activity.h"
#include "frame/tables/localization_manager.h"
#include "frame/tables/number_format.h"
#include "net/json_text.h"
#include "player/activity_data.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "rules/table.h"
#include "ui/page.h"

namespace {

// A missing key is read as an empty text.
std::string Cell(const engine::Json& record, const char* key) {
  return JsonText::Text(record.value(key, engine::Json("")));
}

// On the activity's map it is that one, whatever the calendar says.
int ActivityShown() {
  const auto map = Player().GetCurMapData();
  return map->IsActivityScene ? map->ActivityID : Activity::Now().number;
}

}  // namespace

// Who has earned most on the map of the limited-time activity, and what each place will bring.
class UILimitGambleRank final : public Page {
 public:
  void OnStart() override {
    const int activity = ActivityShown();
    const std::string& map = Row("ActivityCasino", activity).Text("open_scene");
    // Has to come before the first Refill(), which looks up the prizes of the places.
    prizes_ = Rows("ActivityCasinoRank", "group", Row("ActivityCasinoScene", map).Text("act_rank"));
    Click("closeBtn", [this] { Close(); });
    Click("LimitGambleRankHelpBtn", [] { Open("UILimitGambleHelp"); });
    On("Msg_ActivityRanks", [this](const Values&) { Refill(); });
    Refill();
    if (activity > 0) Send({SocketMessage::Net_activityReqRankData, std::to_string(activity)});
  }

 private:
  void Refill() {
    Show("Nobody", Player().Activity->ActivityRankData.empty());
    List("rankContent", "UILimitGambleRankGrid", Player().Activity->ActivityRankData,
         [this](const Widgets& row, const engine::Json& record) {
           ShowPlace(row, record);
           // An absent place reads as 0; a negative one becomes a huge size_t. Neither gets a
           // crown.
           const size_t rank = JsonText::Int(record.value("r", engine::Json(0)));
           static constexpr std::array kCrowns = {"hddc_icon_01_huangguan01", "hddc_icon_01_huangguan02",
                                                  "hddc_icon_01_huangguan03"};
           const bool crowned = rank >= 1 && rank <= kCrowns.size();
           row.Show("CrownImg", crowned);
           if (crowned) row.Picture("CrownImg", kCrowns[rank - 1]);
           row.Picture("", crowned ? "hddc_frame_02_paihangbang01" : "hddc_frame_02_paiming02");
           row.Tint("RankTxt", crowned ? engine::Color(1) : engine::Color(0x5F / 255.0f, 0xE1 / 255.0f, 1, 1));
         });
    ShowOwn();
  }

  void ShowOwn() const {
    // A copy, so that the changes below don't reach the stored record.
    engine::Json own = *Player().Activity->ActivityMyRankData;
    const bool known = !own.empty();
    if (!known) own = {{"n", Player().m_userName}, {"v", "0"}};
    // The player's present head wins over the recorded one, unless it is "0".
    if (!known || Player().PlayrHeadId() != "0") own["h"] = Player().PlayrHeadId();
    const Widgets row(Named("Own"));
    ShowPlace(row, own);
    // Has to follow ShowPlace(), which would overwrite the label with the empty place.
    if (Cell(own, "r").empty()) row.Text("RankTxt", UIText("NoRankLabel"));
    row.Show("Prize", known);
  }

  void ShowPlace(const Widgets& row, const engine::Json& record) const {
    row.Text("RankTxt", Cell(record, "r"));
    row.Picture("PlayerHeadImg", Row("Head", Cell(record, "h")).Text("rank_icon"));
    row.Text("PlayerNameTxt", Cell(record, "n"));
    row.Text("CoinTxt", FormatNumber("#,0", rules::ToNumber<double>(Cell(record, "v"))));
    row.Text("DiamonTxt", Prize(JsonText::Int(record.value("r", engine::Json(0)))));
  }

  std::string Prize(int rank) const {
    // Both ends count: a row from 4 to 10 holds for places 4 and 10. The first match wins, and a
    // place outside all rows brings "0".
    const auto found = std::ranges::find_if(
        prizes_, [rank](const Row& row) { return row.Int("rank_start") <= rank && rank <= row.Int("rank_end"); });
    return found == prizes_.end() ? "0" : found->Text("show_zuan");
  }

  std::vector<Row> prizes_;
};
ENGINE_COMPONENT(UILimitGambleRank);

// How the ranking works.
class UILimitGambleHelp final : public Page {
 public:
  void OnStart() override {
    Click("closeBtn", [this] { Close(); });
  }
};
ENGINE_COMPONENT(UILimitGambleHelp);
