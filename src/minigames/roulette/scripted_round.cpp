/*
 * Plays one roulette round from fixed texts, calling the controller's own update methods. Begin
 * shows the table, the first three calls of Bet lay the stakes, and the third starts the countdown
 * after which End reports the results. Progress is kept in bets_ alone.
 */
#include "minigames/roulette/scripted_round.h"

#include <fmt/format.h>

#include "minigames/roulette/roulette_controller.h"
#include "player/global_data_manater.h"
#include "rules/roulette_table.h"

namespace {

// Indexed by bets_. Each text repeats the earlier stakes: the second holds keys 1 and 7.
constexpr const char* kStakes[] = {R"([{"i":1,"g":10}])", R"([{"i":1,"g":10},{"i":7,"g":10}])",
                                   R"([{"i":1,"g":10},{"i":7,"g":10},{"i":26,"g":10}])"};
constexpr int kSecondsToEnd = 4;

std::string Table(int seconds) { return fmt::format(R"({{"n":"12","c":1,"t":{},"N":[7,29,0,14,33,20,5]}})", seconds); }
constexpr const char* kResults =
    R"([{"i":1,"g":20},{"i":7,"g":20},{"i":3,"g":0},{"i":5,"g":0},{"i":12,"g":0},{"i":26,"g":240}])";

}  // namespace

void ScriptedRound::Begin(RouletteController& table) { table.SetRouletteInfo(Table(0)); }

void ScriptedRound::Bet(RouletteController& table) {
  if (bets_ < 3) table.RoulettePlayerBets(kStakes[bets_]);
  if (++bets_ < 3) return;
  table.SetRouletteInfo(Table(kSecondsToEnd));
  table.StopTask(end_);
  // The task captures only the table, since End is static and reads nothing from the round.
  end_ = table.Later(kSecondsToEnd, [&table] { End(table); });
}

void ScriptedRound::End(RouletteController& table) {
  const std::string row = fmt::format(R"([{{"r":1,"p":"{}","c":1,"g":{},"h":"{}"}}])", Player().m_playerId,
                                      roulette::kScriptedWin, Player().PlayrHeadId());
  table.RouletteFinish(kResults, row);
}
