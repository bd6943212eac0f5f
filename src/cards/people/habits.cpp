/*
 * Holds the daily round of each card character as a table, and the functions that name the area of
 * a stop. HabitOf hands out an entry, and the character calls a stop's region function whenever it
 * looks for a place, so the answer follows the areas open at that moment. An empty name means that
 * the stop can't be used now.
 */
#include "cards/people/habits.h"

#include <map>

#include "frame/define.h"
#include "guests/data_npc_manager.h"
#include "world/data_area_manager.h"
#include "world/points/point_manager.h"

using namespace Define::CardKey;
using Area = DataAreaManager::RegionId;
using enum NPCPointType;

namespace {

// The area is a template argument because Stop::region is a plain function pointer and can't carry
// a value. Stops with the same area share one function, and by that FindPlace knows them as
// neighbours.
template <const char* const& area>
std::string In() {
  return PointManager::GetCorrectRegionName(area);
}

std::string Landing() {
  return PointManager::GetCorrectRegionName(PointManager::IsOpen(Area::ship_area) ? Area::ship_area
                                                                                  : Area::parking_area);
}
std::string Leisure() { return PointManager::GetCorrectRegionName(DataNPCManager::GetServiceArea()); }
std::string CardTable() { return PointManager::GetCorrectRegionName(DataNPCManager::GetPokerArea()); }
// A butler has nothing to do before there are rooms of both kinds.
std::string PrivateRoom() {
  // While either kind is lacking the name is empty. The only stop of fred's round is then closed,
  // so he is turned away and tried again later.
  const bool both = PointManager::IsOpen(Area::nroom) && PointManager::IsOpen(Area::viproom);
  return both ? PointManager::GetCorrectRegionName(DataNPCManager::GetVipRoomArea()) : "";
}

// Pieces of their models.
constexpr const char* kCane = "KV1_nan_shijianguanlidashi@guibuwu_shouzhang";
constexpr const char* kWatch = "KV1_nan_shijianguanlidashi@kanshoubiao_shouzhang";
constexpr const char* kPipe = "KV1_nan_guanlizhuanyuan@chouyan_daoju";
constexpr const char* kFieldGlasses = "KV1_nan_guanlizhuanyuan@daochukan_daoju";
constexpr const char* kStaff = "KV1_nv_nvjianzhushi@houkongfan_gun";
constexpr const char* kWaterGun = "KV1_nv_nvjianzhushi@shejigun";
constexpr const char* kDrink = "KVX_CT_yinliao";

}  // namespace

const Habit& HabitOf(CardType who) {
  // The table is built at the first call and lasts as long as the program, so callers may keep the
  // reference. Gestures without a time last 5 seconds. For brasko the second stop has a rest of
  // 10: until that is over, FindPlace passes it by and he walks between places of the first, which
  // has no gestures.
  static const std::map<CardType, Habit> kHabits = {
      {CardType::amy,
       {{{In<Area::guest_room>, MovePoint, {{toStation}}},  //
         {In<Area::service_table>, MovePoint, {{toStation}}}}}},
      {CardType::fred, {{{PrivateRoom, MovePoint, {{gongzhubao}}}}}},
      {CardType::emir,
       {{{In<Area::manager_area>, MovePoint, {{dance}, {paiqian}}},
         {In<Area::manager_area>,
          SofaPoint,
          {{toSit, 0.3f}, {drinkwater, 15, kDrink}, {toSit, 0.2f}, {sitToStation, 0.2f}},
          Stop::InTurn}}}},
      {CardType::lunessa,
       {{{In<Area::sponsor_car>, CardPoint, {{pose}, {toStation, 0.2f}, {feiwen}}, Stop::InTurn}}, {{wuqunzi, 2}}, 5}},
      {CardType::watson,
       {{{Landing, CardPoint, {{guibuwu, 5, kCane}}},  //
         {In<Area::chip_room>, CardPoint, {{kanshoubiao, 5, kWatch}}}}}},
      {CardType::holmes,
       {{{CardTable, MovePoint, {{daochukan, 5, kFieldGlasses}, {chouyan, 5, kPipe}}, Stop::OneOf, 10}}}},
      {CardType::jack_quillet,
       {{{In<Area::restaurant>, MovePoint, {{wanyaozhixie}, {zhixie}}},
         {In<Area::bar>, MovePoint, {{wanyaozhixie}, {zhixie}}}}}},
      {CardType::anne_varrel,
       {{{Leisure, MovePoint, {{toStation, 2}}},
         {In<Area::manager_area>, MovePoint, {{sheji, 5, kWaterGun}, {houkongfan, 5, kStaff}}}}}},
      {CardType::brasko,
       {{{CardTable, MovePoint, {}},  //
         {CardTable, WatchPoint, {{duojiao}, {zhizhidiandian}}, Stop::OneOf, 10}}}},
  };
  // A CardType without an entry makes at() throw, so a new card character needs its row above.
  return kHabits.at(who);
}
