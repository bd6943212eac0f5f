/*
 * Lets the player leaf through past rounds, each with its winning fields lit, the player's bets
 * and the balance. OnStart asks the server; the reply holds rounds and bets as two lists, which
 * ReadRecords joins by period and Take stores. Take and the two buttons all end in ShowRound,
 * which draws the round at page_.
 */
#include <fmt/format.h>

#include <algorithm>

#include "frame/tables/extension_string.h"
#include "frame/tables/formula_helper.h"
#include "frame/tables/localization_manager.h"
#include "minigames/roulette/roulette_board.h"
#include "minigames/roulette/roulette_controller.h"
#include "minigames/roulette/table_gold.h"
#include "minigames/roulette/table_sound.h"
#include "net/json_text.h"
#include "net/reply.h"
#include "net/reply_router.h"
#include "player/requests.h"
#include "rules/protocol.h"
#include "ui/page.h"

using Id = SocketMessage;
using JsonText::Json;

namespace {

struct RecordInfo {
  int Period = 0;
  int WinNum = 0;
  BetsByKey Own{};
};

bool Has(const Json& json, const char* one, const char* other) {
  return json.is_object() && json.contains(one) && json.contains(other);
}

// The newest first. Nothing when the rounds make no sense.
std::vector<RecordInfo> ReadRecords(const Json& rounds, const Json& bets) {
  std::vector<RecordInfo> records;
  if (!rounds.is_array()) return {};
  for (const Json& round : rounds)
    if (Has(round, "p", "n")) records.push_back({JsonText::Int(round["p"]), JsonText::Int(round["n"])});
  if (bets.is_array())
    for (const Json& bet : bets) {
      if (!Has(bet, "p", "A") || !bet["A"].is_object()) continue;
      const auto round = std::ranges::find(records, JsonText::Int(bet["p"]), &RecordInfo::Period);
      // Bets of a period that is not among the rounds have no winning number to be shown with, so
      // they are left out.
      if (round == records.end()) continue;
      // The name of each item is the key of the field, and its "g" the gold on it. An item must
      // also have "i", though that value is not read.
      for (const auto& [key, gold] : bet["A"].items())
        if (Has(gold, "i", "g")) round->Own[ToInt(key)] = ToLong(JsonText::Text(gold["g"]));
    }
  // Take and page_ rely on this order, in which index 0 is the newest round.
  std::ranges::sort(records, std::greater(), &RecordInfo::Period);
  return records;
}

}  // namespace

// The last rounds, one at a time.
class RouletteRecord final : public Page {
 public:
  void OnStart() override {
    board_ = Named("BetsFrame")->Get<RouletteBoard>();
    // Older rounds have higher indices, so going back adds 1.
    Turn("LastButton", 1);
    Turn("NextButton", -1);
    Click("closeBtn", [this] {
      PlayTableSound("ui_button_click");
      Close();
    });
    Send({Id::Net_rouletteGetRecord, ""});
  }

  void Take(std::vector<RecordInfo> records) {
    records_ = std::move(records);
    const auto table = RouletteController::Instance;
    // The newest round would give its number away while the wheel may still turn for somebody. A
    // single record is kept all the same, and without an open table nothing is held back.
    if (table && !table->NumberIsOut() && records_.size() > 1) records_.erase(records_.begin());
    page_ = 0;
    ShowRound();
  }

 private:
  void Turn(const char* button, int by) {
    Click(button, [this, by] {
      PlayTableSound("ui_button_click");
      // Has no limits of its own: ShowRound shows a button only where there is a page in its
      // direction, which keeps page_ within the list.
      page_ += by;
      ShowRound();
    });
  }

  void ShowRound() const {
    const int last = static_cast<int>(records_.size()) - 1;
    Show("NextButton", page_ > 0);
    Show("LastButton", page_ < last);
    // With no records both buttons are hidden by now, and there is no round to read.
    if (last < 0) return;
    const RecordInfo& round = records_[page_];
    Picture("WinNum", NumberPlate(round.WinNum));
    Text("Number", roulette::NumberText(round.WinNum));
    Text("PageNum", fmt::format("{}/{}", page_ + 1, last + 1));
    std::string heading = UIText("rouletteHistory");
    // A bar in the translated text marks the place of the period; a text without one is shown as
    // it is.
    if (const size_t bar = heading.find('|'); bar != std::string::npos)
      heading.replace(bar, 1, std::to_string(round.Period));
    Text("Period", heading);
    ShowBoard(round);
  }

  void ShowBoard(const RecordInfo& round) const {
    board_->Clean();
    int64_t won = 0;
    for (const int key : roulette::WinningKeys(round.WinNum)) {
      board_->Light(key);
      won += GoldOn(round.Own, key) * roulette::PayoutOf(key);
    }
    for (const auto& [key, gold] : round.Own) board_->ShowMine(key, gold);
    const int64_t staked = SumOf(round.Own);
    Text("AccountCount", FormulaHelper::ToUnitString(staked));
    // A loss brings its own minus sign. With 30 staked, 50 won shows +20, 20 won shows -10, and 30
    // won shows a plain 0.
    Text("ProfitCount", (won > staked ? "+" : "") + std::to_string(won - staked));
  }

  Ref<RouletteBoard> board_;
  std::vector<RecordInfo> records_;
  int page_ = 0;  // 0 is the newest round
};
ENGINE_COMPONENT(RouletteRecord);

namespace {

const ReplyTo kRecord = {{Id::Net_rouletteRecord, 4, [](const Reply& r) {
                            if (const auto page = engine::FindFirst<RouletteRecord>())
                              page->Take(ReadRecords(JsonText::Parse(r.Text(2)), JsonText::Parse(r.Text(3))));
                          }}};

}  // namespace
