#include "rules/cost.h"
#include "rules/day_counter.h"
#include "server/requests/requests.h"

namespace server {
namespace {

using namespace day_counter;

constexpr int kPipes = 1, kHouse = 3;
constexpr int kMostHints = 5;

Row LevelOf(const Call& call, int game, int level) {
  const std::string& group = call.world.tables["Game"].Get(game).Text("level");
  return call.world.tables["GameLevel"].Find({{"group", group}, {"level", std::to_string(level)}});
}

// Of the day, on the map with this id.
std::string CounterOf(int map) { return std::to_string(kPlayedToday + map); }

// The game that is offered now, until it is settled: {"game", "level", "hints", "map"}. It counts on the map where it
// was offered, wherever the player is when it ends.
Json& Offer(Call& call) { return call.player.memory["minigame"]; }

bool IsOffered(Call& call, int game, int level) {
  const Json& offer = Offer(call);
  return offer.is_object() && offer.value("game", 0) == game && offer.value("level", 0) == level;
}

// Those of a map, in the order in which they come.
std::vector<Row> LevelsOf(const Call& call, int game, int map) {
  const std::string& group = call.world.tables["Game"].Get(game).Text("level");
  std::vector<Row> levels = call.world.tables["GameLevel"].Rows();
  std::erase_if(levels, [&](const Row& row) { return row.Text("group") != group || row.Int("scene") != map; });
  return levels;
}

// How many of a game the player has solved on a map: those left to a helper come again.
Json& Solved(Call& call, int game, int map) {
  Json& solved = call.player.memory["solved"][std::to_string(map) + "." + std::to_string(game)];
  if (!solved.is_number_unsigned()) solved = 0u;
  return solved;
}

// What is offered is over, and paid.
void End(Call& call, bool solved) {
  const int game = Offer(call).value("game", 0), map = Offer(call).value("map", ToInt(call.OnMap().id));
  const Row row = LevelOf(call, game, Offer(call).value("level", 0));
  Offer(call) = nullptr;
  if (const auto on = call.player.maps.find(std::to_string(map)); on != call.player.maps.end()) call.ActOn(on->second);
  if (solved) Solved(call, game, map) = Solved(call, game, map).get<std::size_t>() + 1;
  call.SetToday(CounterOf(map), call.Today(CounterOf(map)) + 1);
  if (solved && row.Int("diamonds") > 0) call.Reward(Money::kDiamonds, row.Int("diamonds"));
  call.Reward(Money::kCash, solved ? 2 * row.Int("money") : row.Int("fail"));
}

// The next level comes when one is solved; after the last one they begin anew.
void Start(Call& call) {
  const int game = call.Number(2, 1, 100);
  const int map = ToInt(call.OnMap().id);
  if (call.Today(CounterOf(map)) >= call.world.tables["Scene"].Get(call.OnMap().id).Int("dayNum"))
    throw Refusal("no more games today");
  const std::vector<Row> levels = LevelsOf(call, game, map);
  if (levels.empty()) throw Refusal("no such game");
  if (Offer(call).is_object() && Offer(call).value("bought", false)) {  // and then the game was closed
    End(call, true);
    call.ActOn(call.player.CurrentMap());
  }
  const Row& row = levels[Solved(call, game, map).get<std::size_t>() % levels.size()];
  const int level = row.Int("level");
  Offer(call) = {{"game", game}, {"level", level}, {"hints", 0}, {"map", map}};
  call.Send(Id::Net_RepairPipesGameInfo, game, level, row.Int("money"));
}

void Help(Call& call) {
  const bool hint = call.Number(1, 1, 2) == 1;
  const int game = call.Number(2, 1, 100);
  if (!IsOffered(call, game, call.Number(3, 1, 100))) throw Refusal("no such game");
  const int hints = Offer(call).value("hints", 0);
  if (hint) {
    if (game != kPipes || hints >= kMostHints) throw Refusal("no more hints");
    call.PayCash(static_cast<float>(call.world.rules.Cost(cost::kPipeHint)));
    Offer(call)["hints"] = hints + 1;
    call.SendMapValues();
  } else {
    if (game != kPipes && game != kHouse) throw Refusal("no help in this game");
    call.PayDiamonds(call.world.rules.Cost(cost::kSmallGameSolved));
    Offer(call)["bought"] = true;
    call.SendDiamonds();
  }
  call.Send(Id::Net_RepairPipesHintInfo, hint ? hints + 1 : hints);
}

void Settle(Call& call) {
  const bool solved = call.Number(1, 1, 2) == 2;
  const int game = call.Number(2, 1, 100), level = call.Number(3, 1, 100);
  if (!IsOffered(call, game, level)) throw Refusal("no such game");
  End(call, solved);
}

constexpr Answer kAnswers[] = {
    {Id::Net_RepairPipesGame, Start}, {Id::Net_RepairPipesHint, Help}, {Id::Net_RepairPipesFinish, Settle}};

}  // namespace

const Feature kMinigames{.answers = kAnswers};

}  // namespace server
