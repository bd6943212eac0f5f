#include "net/reply_router.h"

#include <algorithm>

#include "engine/assets/settings.h"
#include "engine/log.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/log_util_zelb.h"
#include "frame/tables/excel_data_helper.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/localization_manager.h"
#include "minigames/roulette_controller.h"
#include "net/json_text.h"
#include "net/reply.h"
#include "net/socket_manager.h"
#include "net/socket_message.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "player/t_task_manager.h"
#include "store/ad_manager.h"
#include "tutorial/tutorial_manager.h"

namespace {

using Id = SocketMessage;

// Hands the whole line to an operation of the player state.
template <void (GlobalDataManater::*update)(const Reply&)>
void Tell(const Reply& reply) {
  (Player().*update)(reply);
}

// Why something was refused. The task pages deal with two reasons; of the others those that have a text are shown.
void ShowNotice(const Reply& r) {
  const std::string& notice = r.Text(1);
  if (notice == "TASK_NOT_FINISH" || notice == "TASK_HAVE_OVER") return Fire("Msg_TaskRewardError");
  if (const std::string text = UIText(notice); !text.empty()) Fire("Msg_Tips", {text});
}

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
  if (ids.is_array()) finished = JsonText::Texts(ids);
  // The player may have left their map since the claim.
  const std::string first = finished && !finished->empty() ? finished->front() : "";
  const std::string map = ExcelDataHelper::Instance().GetValue("TaskData", first, "map_id");
  if (!map.empty() && map != Player().m_mapId) {
    Player().GetMapData(map)->FinishTasks = finished;
    return;
  }
  Player().GetCurMapData()->FinishTasks = finished;
  TTaskManager::Instance().UpdateTaskList(finished);
  if (!TutorialManager::IsTutorial) AdManager::TrackEvent("Firsttask", "");
}

void TakeStars(const Reply& r) {
  const std::string& map = Player().StarRewardMap;
  Player().GetMapData(map.empty() ? Player().m_mapId : map)->UpdateStarRewards(r.Text(2));
}

void ShowVipReward(const Reply& r) {
  engine::LogInfo("111111111111111111111:vip返回！次数：{}  美钞或钻石:{}  加成数值：{}", r.Int(2), r.Int(3), r.Int(4));
  Fire("Msg_sponsorIncomeSuccess", {r.Int(3), r.Int(2), r.Int(4)});
}

void SettleRoulette(const Reply& r) {
  Fire("Msg_incomeOrPaySuccess", {"-1", r.Real(2), r.Real(2) >= 0 ? 1 : 0});
  engine::Settings::SetInt("LeaveResult", 1);
  engine::Settings::SetText("myAllBets", "0");
}

void OpenCardBox(const Reply& r) {
  Fire("Msg_UpdateCard", {r.Text(1), r.Text(2)});
  const bool bought = r.Text(1) == Id::Net_buyCardBox;  // others are gifts
  if (bought && ToInt(ExcelDataHelper::Instance().GetValue("CardBox", Player().boxid, "zuan")) > 0)
    AdManager::TrackGemBuy("gemLegendaryChest", "GemLegendaryChest_Buy_Finish");
}

void PaidWithDiamonds(const Reply& r) {
  Fire("Msg_AdDoneCallback", {0, 1});
  static constexpr const char* kEvents[] = {"GemSponsorGet_Buy_Finish",
                                            "GemVIPGuestGet_Buy_Finish",
                                            "GemTouristBus_Buy_Finish",
                                            "GemDismissTourist_Buy_Finish",
                                            nullptr,
                                            "GemOfflineIncome3x_Buy_Finish"};
  const int item = r.Int(2);
  if (item >= 0 && item < static_cast<int>(std::size(kEvents)) && kEvents[item])
    AdManager::TrackGemBuy(kEvents[item], kEvents[item]);
}

void OfferSmallGame(const Reply& r) {
  engine::LogError("接水管游戏:随机小游戏ID{}小游戏关卡:{}小游戏奖励:{}", r.Int(2), r.Int(3), r.Int(4));
  Fire("Msg_SmallGame", {r.Int(2), r.Int(3), r.Int(4)});
  Player().IsOpenSmallGame = true;
}

void ShowHint(const Reply& r) {
  engine::LogError("接水管游戏:消息码{}次数或者奖励:{}", r.Int(1), r.Int(2));
  Fire("Msg_SmallGame_RepairPipesGame_Hint", {r.Int(1), r.Int(2)});
}

void SoundHorn(const Reply& r) {
  Fire("Msg_AddGuestsByClick", {r.Text(2)});
  (r.Int(2) < 20 ? Player().HornClickCount : Player().HornADTime) = r.Int(2);
}

void PassOn(const Reply& r) {
  engine::Values fields;
  for (int i = 0; i < r.Count(); ++i) fields.emplace_back(r.Text(i));
  Fire("Msg_ServerData", fields);
}

struct Row {
  std::string_view id, twin;  // the twin serves maps of the limited-time activity
  int fields;                 // a shorter line is dropped
  void (*handle)(const Reply&);
  const char* complaint = nullptr;  // about a shorter line
};

constexpr Row kRows[] = {
    // The connection
    {Id::Net_connect, "", 2, [](const Reply& r) { SocketManager::instance->ConnectDone(r.Int(1) != 0); }},
    {Id::Net_error, "", 0, [](const Reply&) { SocketManager::instance->Disconnect(); }},
    {Id::Net_LoginSdkDone, "", 0, [](const Reply&) { SocketManager::instance->Connect(); }},
    {Id::Net_loginDone, "", 0, [](const Reply& r) { SocketManager::instance->LoginDone(r); }},
    {Id::Net_heartDone, "", 0, [](const Reply&) { SocketManager::instance->HeartDone(); }},
    {Id::Net_updateTempIncome, "", 0, [](const Reply&) {}},
    {Id::Net_tips, "", 2, ShowNotice},

    // The player
    {Id::Net_updateGameValue, "", 0, Tell<&GlobalDataManater::UpdateGameValue>},
    {Id::Net_updatePlayerData, "", 5, [](const Reply& r) { Player().UpdatePlayerValue(r.Text(3), r.Text(4)); }},
    {Id::Net_updateGiftData, "", 4, [](const Reply& r) { Player().UpdateGiftValue(JsonText::Parse(r.Text(3))); }},
    {Id::Net_updateDayData, "", 4, [](const Reply& r) { Player().UpdateDayData(r.Text(3)); }},
    {Id::Net_updateServerTime, "", 3, [](const Reply& r) { Player().UpdateServerTime(r.Int(2)); },
     "Net_updateServerTime data len error!!!"},
    {Id::Net_updateAchieveGroups, "", 0, Tell<&GlobalDataManater::UpdateFinishAchieveGroups>},
    {Id::Net_updateAchieves, "", 0, Tell<&GlobalDataManater::UpdateFinishSubAchieve>},
    {Id::Net_updateAchieveData, "", 0, Tell<&GlobalDataManater::UpdateAchieveData>},
    {Id::Net_UpdateMail, "", 3, [](const Reply& r) { Player().UpdateMailData(JsonText::Parse(r.Text(2))); }},
    {Id::Net_NewMail, "", 2, [](const Reply& r) { Player().UpdateMailData(JsonText::Parse(r.Text(1))); }},

    // Maps
    {Id::Net_updateMapValue, Id::Net_activityUpdateMapValue, 0, Tell<&GlobalDataManater::UpdateMapValue>},
    {Id::Net_updateMap, Id::Net_activitySceneData, 0, Tell<&GlobalDataManater::UpdateMap>},
    {Id::Net_updateRegion, Id::Net_activityRegionData, 0, Tell<&GlobalDataManater::UpdateRegion>},
    {Id::Net_updateItem, Id::Net_activityItemData, 0, Tell<&GlobalDataManater::UpdateItem>},
    {Id::Net_updateEmploy, Id::Net_activityEmployerData, 0, Tell<&GlobalDataManater::UpdateEmploy>},
    {Id::Net_updateOfflineCash, Id::Net_activityOfflineRewarded, 0, Tell<&GlobalDataManater::UpdateOfflineCash>},
    {Id::Net_updateBuffData, Id::Net_activityBuffData, 0, Tell<&GlobalDataManater::UpdateBuffer>},
    {Id::Net_updateIncome, Id::Net_activityUpdateIncome, 6, ShowIncome, "Net_updateIncome data len error!!!"},
    {Id::Net_updateGoldIncome, Id::Net_activityBuildReward, 4,
     [](const Reply& r) {
       Fire("Msg_upgradeGoldIncome", {r.Int(2), r.Int(3)});
     }},
    {Id::Net_updateTaskList, Id::Net_activityTaskRewarded, 3, FinishTasks, "Net_updateTaskList data len error!!!"},
    {Id::Net_updateStarReward, "", 3, TakeStars},

    // Events
    {Id::Net_updateSponsorReward, Id::Net_activitySponsorRewarded, 3,
     [](const Reply& r) { Fire("Msg_sponsorIncomeSuccess", {r.Int(2)}); }},
    {Id::Net_updateWunvReward, "", 5, ShowVipReward},
    {Id::Net__updateMakeUpDifference, Id::Net__activityUpdateMakeUpDifference, 4,
     [](const Reply& r) {
       Fire("Msg_sponsorIncomeSuccess", {r.Int(3), r.Int(2)});
     }},
    {Id::Net_randomEventDone, "", 3, PaidWithDiamonds},
    {Id::Net_HornInfo, "", 3, SoundHorn},
    {Id::Net_S_RotaryTable, "", 3,
     [](const Reply& r) {
       engine::LogInfo("幸运轮盘奖励{}", r.Text(2));
       Fire("Msg_RotaryTable", {r.Text(2)});
     }},
    {Id::Net_S_SalesPromotion, "", 4,
     [](const Reply& r) {
       engine::LogInfo("促销活动{},,{}", r.Text(2), r.Text(3));
       Fire("Msg_SalesPromotion", {r.Text(2), r.Text(3)});
     }},
    {Id::Net_activityGetReward, "", 3, [](const Reply& r) { Player().ResetActivityFinishedChests(r.Text(2)); }},
    {Id::Net_activityRspRankData, "", 4,
     [](const Reply& r) {
       Player().GetActivityMyRankData(r.Text(2));
       Player().GetActivityRankData(r.Text(3));
     }},

    // Cards
    {Id::Net_updateSingleCardData, "", 4,
     [](const Reply& r) {
       Player().CardData[r.Text(2)] = r.Int(3);
       Fire("Msg_updateSingleCardData", {r.Text(1), r.Text(2), r.Text(3)});
     }},
    {Id::Net_updateCardTatolData, "", 3,
     [](const Reply& r) {
       Player().TakeNewCards(JsonText::Object(r.Text(2)));
       Fire("Msg_updateCardTatolData", {r.Text(2)});
     }},
    {Id::Net_updateOpenData, "", 3, OpenCardBox},
    {Id::Net_updateCardData, "", 3, [](const Reply& r) { Fire("Msg_UpdateCardData", {r.Text(2)}); }},
    {Id::Net_updateCardValueData, "", 0, Tell<&GlobalDataManater::UpdateCardValue>},

    // Mini-games
    {Id::Net_rouletteInfo, "", 3, [](const Reply& r) { RouletteController::Instance->SetRouletteInfo(r.Text(2)); }},
    {Id::Net_roulettePlayerBets, "", 3,
     [](const Reply& r) { RouletteController::Instance->RoulettePlayerBets(r.Text(2)); }},
    {Id::Net_rouletteAllBets, "", 4,
     [](const Reply& r) { RouletteController::Instance->FLyChip(r.Int(2), r.Long(3)); }},
    {Id::Net_rouletteFinish, "", 4,
     [](const Reply& r) { RouletteController::Instance->RouletteFinish(r.Text(2), r.Text(3)); }},
    {Id::Net_rouletteRankInfo, "", 3,
     [](const Reply& r) { RouletteController::Instance->RouletteRankInfo(r.Text(2), RankInfoType::Previous); }},
    {Id::Net_rouletteWorldRankInfo, "", 5,
     [](const Reply& r) { RouletteController::Instance->RouletteRankInfo(r.Text(4), RankInfoType::World); }},
    {Id::Net_rouletteDailyRankInfo, "", 5,
     [](const Reply& r) { RouletteController::Instance->RouletteRankInfo(r.Text(4), RankInfoType::Daily); }},
    {Id::Net_rouletteRecord, "", 4,
     [](const Reply& r) { RouletteController::Instance->RouletteRecord(r.Text(2), r.Text(3)); }},
    {Id::Net_rouletteLeaveResult, "", 3, SettleRoulette},
    {Id::Net_RepairPipesGameInfo, "", 5, OfferSmallGame},
    {Id::Net_RepairPipesHintInfo, "", 3, ShowHint},
};

}  // namespace

void ReplyRouter::Route(const Reply& reply) {
  std::string id = reply.Text(0);
  std::ranges::transform(id, id.begin(), [](unsigned char c) { return std::tolower(c); });
  const auto row = std::ranges::find_if(
      kRows, [&](const Row& row) { return row.id == id || (!row.twin.empty() && row.twin == id); });
  if (row == std::end(kRows)) return PassOn(reply);
  if (reply.Count() >= row->fields) return row->handle(reply);
  if (row->complaint) LogUtil_zelb::LogSocket(row->complaint);
}
