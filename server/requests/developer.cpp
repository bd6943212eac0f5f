/*
 * Runs commands typed as text, which add money, hours or oxygen or grant a pack of the store. The
 * text is split into a name and an amount, and the name is looked up in a table of functions that
 * all take that one number. Except for Recharge they need the world's cheats switched on.
 */
#include <algorithm>

#include "server/requests/purchases.h"
#include "server/requests/requests.h"

namespace server {
namespace {

// A pack of the store: this is how a game without a platform's till tells that it was paid.
void Recharge(Call& call, int id) { GrantPack(call, call.world.tables["RechargeGoogle"].Get(id)); }

struct Command {
  std::string_view name;
  void (*function)(Call& call, int amount);
};
constexpr Command kCommands[] = {
    {"Recharge", Recharge},
    {"AddCash", [](Call& call, int amount) { call.Reward(Money::kCash, amount); }},
    {"AddGold", [](Call& call, int amount) { call.Reward(Money::kGold, amount); }},
    {"AddDiamond", [](Call& call, int amount) { call.Reward(Money::kDiamonds, amount); }},
    {"AddHours",
     [](Call& call, int hours) {
       // One command moves the clock by at most 8784 hours, a leap year.
       call.world.clock.Advance(Seconds{std::min(hours, 24 * 366)} * 3600);
       // Asks the clock again, because the call's own time was fixed before the move.
       call.Send(Id::Net_updateServerTime, call.world.clock.Now());
     }},
    {"AddOxygen",
     [](Call& call, int amount) {
       call.OnMap().spare_oxygen = std::min(kMostMoney / 2, call.OnMap().spare_oxygen + amount);
       call.SendMapValues();
     }},
};

// A typed command such as "AddCash||100000".
void RunCommand(Call& call) {
  const std::string& text = call.request.Text(1);
  if (!call.world.cheats && !text.starts_with("Recharge|")) throw Refusal("developer commands are off");
  const std::size_t bars = text.find("||");
  if (bars == text.npos) throw Refusal("no command");
  const int amount = ToInt(std::string_view(text).substr(bars + 2));
  // The limit of half a billion keeps sums with a capped total within an int.
  if (amount < 1 || amount > kMostMoney / 2) throw Refusal("amount out of range");
  for (const Command& command : kCommands)
    if (command.name == std::string_view(text).substr(0, bars)) return command.function(call, amount);
  throw Refusal("unknown command");
}

constexpr Answer kAnswers[] = {{Id::Net_command, RunCommand}};

}  // namespace

const Feature kDeveloper{.answers = kAnswers};

}  // namespace server
