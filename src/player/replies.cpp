/*
 * Binds the ids of server lines to what they do: the two tables at the end pair an id with a
 * handler, which either hands the fields to the player state or fires an event with them.
 * SocketManager::HandleMsg routes a line here only after CountLine has ruled out a repeat, so a
 * handler need not recognise one. Field 0 is the line's id and field 1 usually the echo of the
 * request, which is why most values start at field 2.
 */
#include "frame/buses/msg_dispatcher.h"
#include "frame/lessons.h"
#include "frame/reports.h"
#include "frame/tables/row.h"
#include "net/json_text.h"
#include "net/reply.h"
#include "net/reply_router.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "player/mail_box.h"
#include "player/map_data.h"
#include "player/t_task_manager.h"
#include "rules/protocol.h"

namespace {

using Id = SocketMessage;

// Hands the whole line to an operation of the player state.
template <void (GlobalDataManater::*update)(const Reply&)>
void Tell(const Reply& reply) {
  (Player().*update)(reply);
}

// The three shapes of the event differ on purpose: kind 1 is split by field 3, and only its case 2
// reads field 6. A kind 1 line with another value in field 3 fires nothing.
void ShowIncome(const Reply& r) {
  const int kind = r.Int(2);
  if (kind != 1) return Fire("Msg_incomeOrPaySuccess", {r.Text(4), r.Real(5), kind});
  switch (r.Int(3)) {
    case 1:
      return Fire("Msg_incomeOrPaySuccess", {r.Text(4), r.Real(5), 1});
    case 2:
      return Fire("Msg_immediaIncomeSuccess", {r.Text(4), r.Real(5), r.Int(6)});
    case 3:
      return Fire("Msg_incomeOrPaySuccess", {r.Text(4), r.Real(5)});
  }
}

void FinishTasks(const Reply& r) {
  const engine::Json ids = JsonText::Parse(r.Last());
  TTaskManager::Ids finished;
  // Stays unset, which is not the same as an empty list, when the last field is no JSON array.
  if (ids.is_array()) finished = JsonText::Texts(ids);
  // The player may have left their map since the claim.
  const std::string first = finished && !finished->empty() ? finished->front() : "";
  const std::string map = Row("TaskData", first).Text("map_id");
  // For another map the list is only stored with that map; the task manager and the tracking are
  // left alone.
  if (!map.empty() && map != Player().m_mapId) {
    Player().GetMapData(map)->FinishTasks = finished;
    return;
  }
  Player().GetCurMapData()->FinishTasks = finished;
  TTaskManager::Instance().UpdateTaskList(finished);
  if (!Lessons::IsTutorial) TrackEvent("Firsttask");
}

void TakeStars(const Reply& r) {
  const std::string& map = Player().StarRewardMap;
  Player().GetMapData(map.empty() ? Player().m_mapId : map)->UpdateStarRewards(r.Text(2));
}

// Net_NewMail answers no request and so has no echo, which puts its mail in field 1 instead of
// field 2.
const ReplyTo kPlayer = {
    {Id::Net_updateGameValue, 0, Tell<&GlobalDataManater::UpdateGameValue>},
    {Id::Net_updatePlayerData, 5, [](const Reply& r) { Player().UpdatePlayerValue(r.Text(3), r.Text(4)); }},
    {Id::Net_updateGiftData, 4, [](const Reply& r) { Player().UpdateGiftValue(JsonText::Parse(r.Text(3))); }},
    {Id::Net_updateDayData, 4, [](const Reply& r) { Player().Today->UpdateDayData(r.Text(3)); }},
    {Id::Net_updateServerTime, 3, [](const Reply& r) { Player().UpdateServerTime(r.Int(2)); },
     "Net_updateServerTime data len error!!!"},
    {Id::Net_updateAchieveGroups, 0, Tell<&GlobalDataManater::UpdateFinishAchieveGroups>},
    {Id::Net_updateAchieves, 0, Tell<&GlobalDataManater::UpdateFinishSubAchieve>},
    {Id::Net_updateAchieveData, 0, Tell<&GlobalDataManater::UpdateAchieveData>},
    {Id::Net_UpdateMail, 3, [](const Reply& r) { Player().Mail->UpdateMailData(JsonText::Parse(r.Text(2))); }},
    {Id::Net_NewMail, 2, [](const Reply& r) { Player().Mail->UpdateMailData(JsonText::Parse(r.Text(1))); }},
};

const ReplyTo kMaps = {
    {Id::Net_updateMapValue, 0, Tell<&GlobalDataManater::UpdateMapValue>},
    {Id::Net_updateMap, 0, Tell<&GlobalDataManater::UpdateMap>},
    {Id::Net_updateRegion, 0, Tell<&GlobalDataManater::UpdateRegion>},
    {Id::Net_updateItem, 0, Tell<&GlobalDataManater::UpdateItem>},
    {Id::Net_updateEmploy, 0, Tell<&GlobalDataManater::UpdateEmploy>},
    {Id::Net_updateOfflineCash, 0, Tell<&GlobalDataManater::UpdateOfflineCash>},
    {Id::Net_updateBuffData, 0, Tell<&GlobalDataManater::UpdateBuffer>},
    {Id::Net_updateIncome, 6, ShowIncome, "Net_updateIncome data len error!!!"},
    {Id::Net_updateGoldIncome, 4,
     [](const Reply& r) {
       Fire("Msg_upgradeGoldIncome", {r.Int(2), r.Int(3)});
     }},
    {Id::Net_updateTaskList, 3, FinishTasks, "Net_updateTaskList data len error!!!"},
    {Id::Net_updateStarReward, 3, TakeStars},
};

}  // namespace
