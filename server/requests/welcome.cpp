/*
 * Makes new players and puts together all that a client gets at login. Welcome first brings the
 * record in line with the present tables and pays what is due, then writes the whole state and
 * adds the report of the earnings behind it.
 */
#include "rules/player_value.h"
#include "server/requests/card_boxes.h"
#include "server/requests/requests.h"

namespace server {
namespace {

using namespace player_value;

constexpr int kDiamonds = 100, kGold = 100;

}  // namespace

Player NewPlayer(World& world, int lesson) {
  Player player;
  player.asked = false;
  player.created_at = player.day_at = world.clock.Now();
  player.map_id = FirstMap(world.tables);
  // The map has to be there under map_id, as the current map is looked up by it.
  player.maps.emplace(player.map_id, world.rules.NewMap(player.map_id, player.created_at));
  player.diamonds = kDiamonds;
  player.gold = kGold;
  player.values = {{kAvatar, "0"}, {kLesson, std::to_string(lesson)}, {kHornUsed, "0"}, {kHornBoost, "0"}};
  // Without a "welcome" row in the table a new player simply gets no mail.
  if (const Row mail = world.tables["Mail"].Get("welcome")) SendMail(player, player.created_at, mail);
  return player;
}

std::string Welcome(World& world, Player& player, const Request& login) {
  Call call(world, player, login);
  call.Today("");
  if (!world.roulette.betting.contains(player.account)) GiveBackStakes(player);  // taken before the server's last start
  // Levels are fitted to the tables before ReturnTo reckons the earnings from them.
  for (auto& [id, map] : player.maps) world.rules.KeepToLevels(map);
  RenewCardEffects(world.tables, player);
  // May move the player to another map, so it comes before CurrentMap is used for the earnings.
  LeaveClosedMap(world, player);
  PayClosedReserves(call);
  const Away away = ReturnTo(call, player.CurrentMap());
  // Taken out now and sent after the state: the client needs the maps before it can apply a report
  // about one of them.
  const std::string report = call.TakeAnswer();

  Json maps = Json::array(), activity = Json::array();
  for (auto& [id, map] : player.maps) {
    // Stars, oxygen and prosperity are derived values, renewed here so that the maps sent agree
    // with the tables. Maps of activities go into a list of their own.
    world.rules.Recount(map, call.now);
    (map.activity != 0 ? activity : maps).push_back(ToJson(map));
  }
  call.SendPlain(Id::Net_loginDone, {Field(call.now),
                                     "0",
                                     Field(player.created_at),
                                     Field(player.guid),
                                     Field(player.account),
                                     Field(player.name),
                                     Field(player.id),
                                     Field(player.map_id),
                                     Field(player.diamonds),
                                     Field(player.gold),
                                     Field(player.values),
                                     Field(maps),
                                     Field(Json{{"t", call.now}, {"V", player.day}}),
                                     Field(player.achievements),
                                     "0",
                                     Field(player.gifts),
                                     Field(player.fragments),
                                     Field(player.cards),
                                     Field(activity),
                                     Field(player.card_effects),
                                     Field(player.mails)});
  // After the maps were written above: they still show the guests whom the report takes off.
  LetGo(player.CurrentMap(), away);
  world.accounts.Changed(player);
  const std::string state = call.TakeAnswer();
  // A client that comes back after a lost connection reads no more of the state than this.
  call.SendDiamonds();
  // Repeats what the login line said already, for the client that skips it.
  call.SendGold();
  call.SendMapValues();
  SendUnreadMails(call);
  return state + report + call.TakeAnswer();
}

}  // namespace server
