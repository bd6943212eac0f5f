/*
 * Keeps the protocol in one list, SOCKET_MESSAGES, which is expanded with a different ROW macro
 * wherever something is needed of every id. Here it yields one string constant per message; in
 * Traits it yields the table that is searched at run time. PendingAnswers asks the traits to leave
 * Optional requests out of its waiting, and ReplyRouter compares incoming ids with those that the
 * features registered. A new message therefore needs just one new row. Every row except the last
 * must end in a backslash, with nothing after it, or the macro stops there.
 */
#pragma once

#include <string_view>

// Every id of the game server's protocol: name, id, traits.
// Silent: sent without the busy overlay. Held: gains that answer it wait until the page that asked shows them.
// Optional: the server may leave it unanswered.
// clang-format off
#define SOCKET_MESSAGES(ROW) \
  ROW(Net_connect, "0", Local) \
  ROW(Net_error, "error", Local) \
  ROW(Net_heart, "9998", Request | Silent) \
  ROW(Net_heartDone, "a003", Reply) \
  ROW(Net_login, "7000", Request) \
  ROW(Net_share, "7009", Request | Held) \
  ROW(Net_changePlayerHead, "700A", Request | Silent) \
  ROW(Net_unlockMap, "7020", Request) \
  ROW(Net_unlockRegion, "7021", Request) \
  ROW(Net_upgrade, "7022", Request) \
  ROW(Net_employ, "7023", Request) \
  ROW(Net_fixTimeIncome, "7024", Request | Silent) \
  ROW(Net_immediateIncome, "7025", Request | Silent) \
  ROW(Net_gainChestGold, "7026", Request) \
  ROW(Net_exchangeGold, "7027", Request) \
  ROW(Net_employPay, "7028", Request | Silent) \
  ROW(Net_offlineIncome, "7029", Request | Held) \
  ROW(Net_getBuffer, "702a", Request) \
  ROW(Net_sponsorReward, "702b", Request | Held) \
  ROW(Net_activityMakeUpDifference, "7201", Request) \
  ROW(Net_wuNvReward, "7090", Request | Held) \
  ROW(Net_MakeUpDifference, "7092", Request) \
  ROW(Net_taskReward, "702c", Request | Silent | Held) \
  ROW(Net_changeMap, "702d", Request) \
  ROW(Net_BuyManager, "702e", Request) \
  ROW(Net_FreeDiamon, "7039", Request | Held) \
  ROW(Net_Exchange, "7040", Request) \
  ROW(Net_StarAward, "7050", Request | Held) \
  ROW(Net_QuickBuild, "7051", Request) \
  ROW(Net_RandomEvent, "7052", Request | Silent | Optional) \
  ROW(Net_SaveToturial, "7053", Request | Silent | Optional) \
  ROW(Net_AchieveGroupReward, "7054", Request | Held) \
  ROW(Net_SubAchieveReward, "7055", Request | Held) \
  ROW(Net_RouletteTutorialDone, "7035", Request | Silent | Optional) \
  ROW(Net_tips, "a000", Reply) \
  ROW(Net_LoginSdkDone, "sdklogin", Local) \
  ROW(Net_loginDone, "a002", Reply) \
  ROW(Net_updateGameValue, "a010", Reply) \
  ROW(Net_updatePlayerData, "a011", Reply) \
  ROW(Net_updateGiftData, "a014", Reply) \
  ROW(Net_updateDayData, "a019", Reply) \
  ROW(Net_updateMapValue, "a020", Reply) \
  ROW(Net_updateMap, "a021", Reply) \
  ROW(Net_updateRegion, "a022", Reply) \
  ROW(Net_updateItem, "a023", Reply) \
  ROW(Net_updateEmploy, "a024", Reply) \
  ROW(Net_updateIncome, "a025", Reply) \
  ROW(Net_updateGoldIncome, "a026", Reply) \
  ROW(Net_updateTempIncome, "aaaa", Reply) \
  ROW(Net_updateTaskList, "a027", Reply) \
  ROW(Net_updateOfflineCash, "a028", Reply) \
  ROW(Net_updateBuffData, "a029", Reply) \
  ROW(Net_updateServerTime, "a02a", Reply) \
  ROW(Net_updateSponsorReward, "a02b", Reply) \
  ROW(Net__updateMakeUpDifference, "a083", Reply) \
  ROW(Net_updateWunvReward, "a02f", Reply) \
  ROW(Net__activityUpdateMakeUpDifference, "a160", Reply) \
  ROW(Net_updateStarReward, "a050", Reply) \
  ROW(Net_randomEventDone, "a052", Reply) \
  ROW(Net_updateAchieveGroups, "a054", Reply) \
  ROW(Net_updateAchieves, "a055", Reply) \
  ROW(Net_updateAchieveData, "a056", Reply) \
  ROW(Net_buyCardBox, "7036", Request) \
  ROW(Net_updateOpenData, "a03a", Reply) \
  ROW(Net_updateCardTatolData, "a039", Reply) \
  ROW(Net_updateCardValueData, "a03c", Reply) \
  ROW(Net_updateCardData, "a03b", Reply) \
  ROW(Net_updateSingleCardData, "a038", Reply) \
  ROW(Net_CardUpgrade, "7037", Request) \
  ROW(Net_CardStage, "7038", Request) \
  ROW(Net_ReadMail, "7080", Request) \
  ROW(Net_AcceptMail, "7081", Request) \
  ROW(Net_DeleteMail, "7082", Request) \
  ROW(Net_AcceptAllMail, "7083", Request) \
  ROW(Net_DeleteAllMail, "7084", Request | Silent | Optional) \
  ROW(Net_UpdateMail, "a080", Reply) \
  ROW(Net_NewMail, "a082", Reply) \
  ROW(Net_rouletteEnterOrLeave, "7030", Request | Silent | Optional) \
  ROW(Net_rouletteBets, "7031", Request | Silent | Optional) \
  ROW(Net_rouletteReBets, "7032", Request) \
  ROW(Net_rouletteGetRankInfo, "7033", Request) \
  ROW(Net_rouletteGetRecord, "7034", Request) \
  ROW(Net_rouletteInfo, "a030", Reply) \
  ROW(Net_roulettePlayerBets, "a031", Reply) \
  ROW(Net_rouletteAllBets, "a032", Reply) \
  ROW(Net_rouletteFinish, "a033", Reply) \
  ROW(Net_rouletteRankInfo, "a034", Reply) \
  ROW(Net_rouletteRecord, "a035", Reply) \
  ROW(Net_rouletteLeaveResult, "a036", Reply) \
  ROW(Net_rouletteWorldRankInfo, "a070", Reply) \
  ROW(Net_rouletteDailyRankInfo, "a071", Reply) \
  ROW(Net_activityUnlockScene, "7060", Request) \
  ROW(Net_activityUnlockRegion, "7061", Request) \
  ROW(Net_activityUpgradeItem, "7062", Request) \
  ROW(Net_activityEmployee, "7063", Request) \
  ROW(Net_activityFixTimeIncome, "7064", Request | Silent) \
  ROW(Net_activityImmediateIncome, "7065", Request | Silent) \
  ROW(Net_activityExchangeGold, "7066", Request) \
  ROW(Net_activityPay, "7067", Request | Silent) \
  ROW(Net_activityQuickBuild, "7068", Request) \
  ROW(Net_activityAskBuffReward, "7069", Request) \
  ROW(Net_activityAskSponsorReward, "706a", Request | Held) \
  ROW(Net_activityAskTaskReward, "706b", Request | Held) \
  ROW(Net_activityAskOfflineReward, "706c", Request | Held) \
  ROW(Net_activityOpenScene, "706d", Request) \
  ROW(Net_activityGetTaskAward, "706e", Request) \
  ROW(Net_activityReqRankData, "706f", Request) \
  ROW(Net_activitySceneData, "a060", Reply) \
  ROW(Net_activityUpdateMapValue, "a061", Reply) \
  ROW(Net_activityRegionData, "a062", Reply) \
  ROW(Net_activityItemData, "a063", Reply) \
  ROW(Net_activityEmployerData, "a064", Reply) \
  ROW(Net_activityUpdateIncome, "a065", Reply) \
  ROW(Net_activityBuildReward, "a066", Reply) \
  ROW(Net_activityBuffData, "a067", Reply) \
  ROW(Net_activitySponsorRewarded, "a068", Reply) \
  ROW(Net_activityTaskRewarded, "a069", Reply) \
  ROW(Net_activityOfflineRewarded, "a06a", Reply) \
  ROW(Net_activityGetReward, "a06b", Reply) \
  ROW(Net_activityRspRankData, "a06c", Reply) \
  ROW(Net_C_RotaryTable, "7100", Request | Held) \
  ROW(Net_S_RotaryTable, "a100", Reply) \
  ROW(Net_C_SalesPromotion, "7101", Request | Held) \
  ROW(Net_S_SalesPromotion, "a101", Reply) \
  ROW(Net_AddGuestsByClick, "709b", Request) \
  ROW(Net_HornInfo, "a08b", Reply) \
  ROW(Net_RepairPipesGame, "7093", Request) \
  ROW(Net_RepairPipesHint, "7098", Request) \
  ROW(Net_RepairPipesFinish, "7099", Request | Held) \
  ROW(Net_RepairPipesGameInfo, "a084", Reply) \
  ROW(Net_RepairPipesHintInfo, "a088", Reply)
// clang-format on

struct SocketMessage {
// Gives each row a constant of its own, so that Net_upgrade becomes the text "7022". The traits
// argument is dropped in this expansion, which is why the enum that defines those words may stand
// further down. The constants are plain character pointers: compare them with a std::string or
// std::string_view, as comparing two pointers would compare addresses and not the text. A name
// that is listed twice does not compile, while an id that is listed twice does.
#define SOCKET_MESSAGE_NAME(name, id, traits) static constexpr const char* name = id;
  // No semicolon follows, because each expanded row brings its own. The macro is undefined right
  // after its use, so that it does not leak into the files that include this header.
  SOCKET_MESSAGES(SOCKET_MESSAGE_NAME)
#undef SOCKET_MESSAGE_NAME

  enum Trait { Local = 1, Request = 2, Reply = 4, Silent = 8, Held = 16, Optional = 32 };

  // The result is a sum of Trait bits, each a power of two, so that one id can have several.
  // "702c" is Request, Silent and Held: 2 + 8 + 16 = 26. Test it with & and never with ==, which
  // would miss such combinations. Mind the letters: "700A" is listed with a capital, so "700a"
  // gives 0. With several rows of one id the first would decide.
  static int Traits(std::string_view id);  // 0 for an id that is not listed; upper and lower case differ
  // True for "7024", whose traits are 2 + 8 = 10, as 10 & 8 is not 0. An id that is not listed has
  // no traits and so counts as not silent.
  static bool IsAutoSendMsg(std::string_view id) { return Traits(id) & Silent; }
  // True for "7029", whose traits are 2 + 16 = 18. It is independent of IsAutoSendMsg: "702c"
  // answers true to both, "7022" to neither.
  static bool IsSaveTempMsg(std::string_view id) { return Traits(id) & Held; }
};
