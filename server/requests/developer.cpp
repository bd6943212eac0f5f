#include <algorithm>

#include "server/requests/card_boxes.h"
#include "server/requests/requests.h"

namespace server {
namespace {

void Own(Call& call, const char* record, const char* type, const Json& thing) {
  Json& owned = call.player.gifts[record];
  if (owned.is_null()) owned = {{"T", type}, {"h", Json::array()}};
  if (std::find(owned["h"].begin(), owned["h"].end(), thing) == owned["h"].end()) owned["h"].push_back(thing);
  call.Send("a014", "0", owned);
}

// A pack of the store, without any payment. What it holds stands in its row.
void Recharge(Call& call, int id) {
  const Row pack = call.world.tables["RechargeGoogle"].Get(id);
  if (!pack) throw Refusal("no such pack");
  Own(call, "packs", "44", pack.Id());
  if (const int manager = pack.Int("manager"); manager > 0) Own(call, "managers", "43", manager);
  AddPieces(call, DrawBox(call.world, pack.Int("box")));
  call.Reward(Money::kDiamonds, pack.Int("num") + pack.Int("zuan"));
}

struct Command {
  std::string_view name;
  void (*function)(Call& call, int amount);
};
constexpr Command kCommands[] = {
    {"Recharge", Recharge},
    {"AddCash", [](Call& call, int amount) { call.Reward(Money::kCash, amount); }},
    {"AddGold", [](Call& call, int amount) { call.Reward(Money::kGold, amount); }},
    {"AddDiamond", [](Call& call, int amount) { call.Reward(Money::kDiamonds, amount); }},
    {"AddOxygen",
     [](Call& call, int amount) {
       call.OnMap().spare_oxygen = std::min(kMostMoney / 2, call.OnMap().spare_oxygen + amount);
       call.SendMapValues();
     }},
};

// A typed command such as "AddCash||100000".
void RunCommand(Call& call) {
  if (!call.world.cheats) throw Refusal("developer commands are off");
  const std::string& text = call.request.Text(1);
  const std::size_t bars = text.find("||");
  if (bars == text.npos) throw Refusal("no command");
  const int amount = ToInt(std::string_view(text).substr(bars + 2));
  if (amount < 1 || amount > kMostMoney / 2) throw Refusal("amount out of range");
  for (const Command& command : kCommands)
    if (command.name == std::string_view(text).substr(0, bars)) return command.function(call, amount);
  throw Refusal("unknown command");
}

constexpr Answer kAnswers[] = {{"0000", RunCommand}};

}  // namespace

const Feature kDeveloper{.answers = kAnswers};

}  // namespace server
