/*
 * Shows who won most at roulette, with the player's own place. A list comes either from the opener
 * as text, which is drawn without asking the server, or as the reply to a request that choosing a
 * tab sends. The replies look for the open page, and both ways meet in its Draw, which lays the
 * first three rows on fixed places and the rest in a list.
 */
#include <array>
#include <optional>
#include <span>

#include "frame/tables/extension_string.h"
#include "frame/tables/number_format.h"
#include "frame/tables/row.h"
#include "minigames/roulette/table_sound.h"
#include "net/json_text.h"
#include "net/reply.h"
#include "net/reply_router.h"
#include "player/global_data_manater.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "ui/page.h"

using Id = SocketMessage;
using JsonText::Json;

namespace {

struct RankInfo {
  std::string Rank, PlayerID, Head;
  int64_t Amount = 0;

  bool IsPlayer() const { return PlayerID == Player().m_playerId; }
};

// The gold stands under "g" for a round, and under "v" where it is a sum. Nothing when it is no such list.
std::optional<std::vector<RankInfo>> ReadRanks(const Json& list, const char* gold) {
  if (!list.is_array()) return std::nullopt;
  std::vector<RankInfo> ranks;
  for (const Json& row : list) {
    // One row without rank, player or gold makes the whole list unreadable, since Draw takes the
    // top three from the order of the rows. A missing "h" is allowed and reads as head 0.
    if (!row.is_object() || !row.contains("r") || !row.contains("p") || !row.contains(gold)) return std::nullopt;
    ranks.push_back({JsonText::Text(row["r"]), JsonText::Text(row["p"]), JsonText::Text(row.value("h", Json("0"))),
                     ToLong(JsonText::Text(row[gold]))});
  }
  return ranks;
}

void ShowRank(const Widgets& row, const RankInfo& rank) {
  row.Text("ID", rank.PlayerID);
  row.Text("Gold/Count", FormatNumber("0,0", static_cast<double>(rank.Amount)));
  row.Picture("HeadIcon", Row("Head", rank.Head).Text("rank_icon"));
}

}  // namespace

// Who won most: ever, today, or in the last round. Given: the ranking of a round just played, as the server sends it;
// without it the page begins with today's.
class RouletteRank final : public Page {
 public:
  void OnStart() override {
    Click("closeBtn", [this] {
      PlayTableSound("ui_button_click");
      Close();
    });
    given_ = GivenCount() > 0;
    Tabs({"World", "Daily", "Previous"}, {}, given_ ? 2 : 1, [this](int tab) {
      // The given list serves a single call. After that each choice of a tab, "Previous" included,
      // asks the server for tab 0, 1 or 2.
      if (std::exchange(given_, false)) return Draw(JsonText::Parse(Given<std::string>(0)), "g");
      PlayTableSound("ui_button_click");
      Send({Id::Net_rouletteGetRankInfo, std::to_string(tab)});
    });
  }

  void Draw(const Json& list, const char* gold) const {
    const auto ranks = ReadRanks(list, gold);
    // Returns before anything is touched, so the rows already on show stay.
    if (!ranks) return LogWarning("no ranking of the roulette: {}", list.dump());
    constexpr std::array kTop = {"First", "Second", "Third"};
    for (size_t place = 0; place < kTop.size(); ++place) {
      // With two ranks the third place is hidden, and its row is not filled.
      Show(kTop[place], place < ranks->size());
      if (place < ranks->size()) ShowRank(Widgets(Named(kTop[place])), (*ranks)[place]);
    }
    // The offset must not pass the end of the list: two ranks give offset 2 and an empty rest, ten
    // give the fourth to the tenth.
    const auto others = std::span(*ranks).subspan(std::min(kTop.size(), ranks->size()));
    List("Content", "rouletteRankRow", others, [](const Widgets& row, const RankInfo& rank) {
      ShowRank(row, rank);
      row.Text("Rank", rank.Rank);
      row.Show("MyBG", rank.IsPlayer());
    });
    Show("Nobody", ranks->empty());
    ShowOwn(*ranks);
  }

 private:
  void ShowOwn(const std::vector<RankInfo>& ranks) const {
    const auto own = std::ranges::find_if(ranks, &RankInfo::IsPlayer);
    const bool ranked = own != ranks.end();
    const Widgets row(Named("MyRank"));
    row.Show("Rank", ranked);
    row.Show("NoRank", !ranked);
    // A player who is not in the list still gets a row, made from their own id and head.
    ShowRank(row, ranked ? *own : RankInfo{"", Player().m_playerId, Player().PlayrHeadId()});
    if (ranked) return row.Text("Rank", own->Rank);
    row.Text("Gold/Count", "0");
  }

  bool given_ = false;  // and not yet shown
};
ENGINE_COMPONENT(RouletteRank);

namespace {

void Draw(const Json& list, const char* gold) {
  // The page may have been closed before the reply came; then the list is dropped.
  if (const auto page = engine::FindFirst<RouletteRank>()) page->Draw(list, gold);
}
// The sums lie under "data" of an object. Without it the null value is no list, and Draw only logs
// it.
void DrawSums(const Reply& r) { Draw(JsonText::Object(r.Text(4)).value("data", Json()), "v"); }

const ReplyTo kRanks = {
    {Id::Net_rouletteRankInfo, 3, [](const Reply& r) { Draw(JsonText::Parse(r.Text(2)), "g"); }},
    {Id::Net_rouletteWorldRankInfo, 5, DrawSums},
    {Id::Net_rouletteDailyRankInfo, 5, DrawSums},
};

}  // namespace
