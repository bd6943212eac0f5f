/*
 * Holds the ids of the game server's protocol and the traits of each, in one list that is expanded
 * twice. SOCKET_MESSAGES hands its rows to a macro of the caller: SocketMessage makes constants of
 * them first, then the comparisons in Traits, so a new row reaches both. Two further tables, built
 * from those constants, pair ordinary ids with the ones for the activity's map: requests change
 * their fields along with the id, answers the id alone.
 */
#pragma once

#include <string_view>

// Every id of the game server's protocol: name, id, traits.
// Again: changes something; done once, though it is sent again when its answer was lost.
// Silent: sent without the busy overlay. Held: gains that answer it wait until the page that asked shows them.
// Optional: the server may leave it unanswered. Secret: carries what lets anybody into the account or proves a payment.
// clang-format off
#define SOCKET_MESSAGES(ROW) \
  ROW(Net_connect, "0", Local) \
  ROW(Net_error, "error", Local) \
  ROW(Net_heart, "9998", Request | Silent) \
  ROW(Net_heartDone, "a003", Reply) \
  ROW(Net_command, "0000", Request | Again) \
  ROW(Net_login, "7000", Request | Secret) \
  ROW(Net_loginByToken, "7001", Request | Secret) \
  ROW(Net_purchaseOfFour, "700b", Request | Again | Secret) \
  ROW(Net_purchase, "700c", Request | Again | Secret) \
  ROW(Net_share, "7009", Request | Again | Held) \
  ROW(Net_changePlayerHead, "700A", Request | Again | Silent) \
  ROW(Net_unlockMap, "7020", Request | Again) \
  ROW(Net_unlockRegion, "7021", Request | Again) \
  ROW(Net_upgrade, "7022", Request | Again) \
  ROW(Net_employ, "7023", Request | Again) \
  ROW(Net_fixTimeIncome, "7024", Request | Silent) \
  ROW(Net_immediateIncome, "7025", Request | Silent) \
  ROW(Net_gainChestGold, "7026", Request | Again) \
  ROW(Net_exchangeGold, "7027", Request | Again) \
  ROW(Net_employPay, "7028", Request | Silent) \
  ROW(Net_offlineIncome, "7029", Request | Again | Held) \
  ROW(Net_getBuffer, "702a", Request | Again) \
  ROW(Net_sponsorReward, "702b", Request | Again | Held) \
  ROW(Net_activityMakeUpDifference, "7201", Request | Again) \
  ROW(Net_wuNvReward, "7090", Request | Again | Held) \
  ROW(Net_MakeUpDifference, "7092", Request | Again) \
  ROW(Net_taskReward, "702c", Request | Again | Silent | Held) \
  ROW(Net_changeMap, "702d", Request | Again) \
  ROW(Net_BuyManager, "702e", Request | Again) \
  ROW(Net_FreeDiamon, "7039", Request | Again | Held) \
  ROW(Net_Exchange, "7040", Request | Again) \
  ROW(Net_StarAward, "7050", Request | Again | Held) \
  ROW(Net_QuickBuild, "7051", Request | Again) \
  ROW(Net_RandomEvent, "7052", Request | Again | Silent | Optional) \
  ROW(Net_SaveToturial, "7053", Request | Silent | Optional) \
  ROW(Net_AchieveGroupReward, "7054", Request | Again | Held) \
  ROW(Net_SubAchieveReward, "7055", Request | Again | Held) \
  ROW(Net_RouletteTutorialDone, "7035", Request | Again | Silent) \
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
  ROW(Net_buyCardBox, "7036", Request | Again) \
  ROW(Net_updateOpenData, "a03a", Reply) \
  ROW(Net_updateCardTatolData, "a039", Reply) \
  ROW(Net_updateCardValueData, "a03c", Reply) \
  ROW(Net_updateCardData, "a03b", Reply) \
  ROW(Net_updateSingleCardData, "a038", Reply) \
  ROW(Net_CardUpgrade, "7037", Request | Again) \
  ROW(Net_CardStage, "7038", Request | Again) \
  ROW(Net_ReadMail, "7080", Request | Again) \
  ROW(Net_AcceptMail, "7081", Request | Again) \
  ROW(Net_DeleteMail, "7082", Request | Again) \
  ROW(Net_AcceptAllMail, "7083", Request | Again) \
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
  ROW(Net_activityUnlockScene, "7060", Request | Again) \
  ROW(Net_activityUnlockRegion, "7061", Request | Again) \
  ROW(Net_activityUpgradeItem, "7062", Request | Again) \
  ROW(Net_activityEmployee, "7063", Request | Again) \
  ROW(Net_activityFixTimeIncome, "7064", Request | Silent) \
  ROW(Net_activityImmediateIncome, "7065", Request | Silent) \
  ROW(Net_activityExchangeGold, "7066", Request | Again) \
  ROW(Net_activityPay, "7067", Request | Silent) \
  ROW(Net_activityQuickBuild, "7068", Request | Again) \
  ROW(Net_activityAskBuffReward, "7069", Request | Again) \
  ROW(Net_activityAskSponsorReward, "706a", Request | Again | Held) \
  ROW(Net_activityAskTaskReward, "706b", Request | Again | Held) \
  ROW(Net_activityAskOfflineReward, "706c", Request | Again | Held) \
  ROW(Net_activityOpenScene, "706d", Request | Again) \
  ROW(Net_activityGetTaskAward, "706e", Request | Again) \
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
  ROW(Net_C_RotaryTable, "7100", Request | Again | Held) \
  ROW(Net_S_RotaryTable, "a100", Reply) \
  ROW(Net_C_SalesPromotion, "7101", Request | Again | Held) \
  ROW(Net_S_SalesPromotion, "a101", Reply) \
  ROW(Net_AddGuestsByClick, "709b", Request | Again) \
  ROW(Net_HornInfo, "a08b", Reply) \
  ROW(Net_RepairPipesGame, "7093", Request) \
  ROW(Net_RepairPipesHint, "7098", Request | Again) \
  ROW(Net_RepairPipesFinish, "7099", Request | Again | Held) \
  ROW(Net_RepairPipesGameInfo, "a084", Reply) \
  ROW(Net_RepairPipesHintInfo, "a088", Reply)
// clang-format on

// On the map of the limited-time activity some requests have another id and name the activity in a further field.
struct ActivityTwin {
  // Going by `id` finds one row at most, but going by `twin` may find two, since 7026 and 7027
  // both become 7066. There the field in front decides: "1" is Net_gainChestGold, "2" is
  // Net_exchangeGold. A reader that stopped at the first row with 7066 would take an exchange for
  // a chest.
  std::string_view id, twin;
  // Counted with the request's id as 0. With 1 it comes right after the id: {7021, x} becomes
  // {7061, activity, x}. With 2 one field stays ahead of it, either the ordinary form's own, as
  // for 7023, or the one given by `first`.
  int activity = 1;             // the field with the activity's id
  // {7022, region, facility} becomes {7062, 2, activity, region, facility}: this text takes place
  // 1, so `activity` has to be 2 in such a row.
  std::string_view first = "";  // what stands before it that the ordinary form lacks
};
// Answers have only another id.
struct AnswerTwin {
  std::string_view id, twin;
};

// The order of the members matters: the constants come first, because the tables further down name
// them in their initializers, which see only what is declared above them. The traits are single
// bits, so that a row can join them with |; a new one needs a free bit, 256 being the next.
struct SocketMessage {
// The traits are dropped here, so the names of the enum needn't be declared yet. The constants are
// plain pointers: == between two of them compares addresses, and one side has to be a
// std::string_view for the text to count.
#define SOCKET_MESSAGE_NAME(name, id, traits) static constexpr const char* name = id;
  // A name used twice in the list fails to compile here; an id used twice doesn't.
  SOCKET_MESSAGES(SOCKET_MESSAGE_NAME)
#undef SOCKET_MESSAGE_NAME

  enum Trait { Local = 1, Request = 2, Reply = 4, Silent = 8, Held = 16, Optional = 32, Secret = 64, Again = 128 };

  // 0 for an id that is not listed; upper and lower case differ.
  static constexpr int Traits(std::string_view id) {
// The second parameter mustn't be called `id`: the preprocessor would then replace the function's
// argument, too, and compare the row's text with itself. For "9998" the row returns Request |
// Silent, 2 + 8 = 10.
#define SOCKET_MESSAGE_TRAITS(name, text, traits) \
  if (id == (text)) return traits;
    // The rows are tried from the top and the first match returns, so for an id listed twice the
    // upper row's traits would hold. "700A" is found, "700a" gives 0.
    SOCKET_MESSAGES(SOCKET_MESSAGE_TRAITS)
#undef SOCKET_MESSAGE_TRAITS
    return 0;
  }
  // It matters which id of a pair is asked about: 702c has 2 + 128 + 8 + 16 = 154, which holds the
  // bit 8, while its twin 706b has 146, which doesn't. An id that isn't listed counts as not
  // silent.
  static constexpr bool IsAutoSendMsg(std::string_view id) { return Traits(id) & Silent; }
  // To be asked with the request's id, as the rows of answers don't carry Held: 702b gives true,
  // its answer a02b false.
  static constexpr bool IsSaveTempMsg(std::string_view id) { return Traits(id) & Held; }

  // The client writes these requests by this table, the server reads them by it.
  static constexpr ActivityTwin kActivityTwins[] = {
      {Net_unlockRegion, Net_activityUnlockRegion},
      {Net_upgrade, Net_activityUpgradeItem, 2, "2"},
      {Net_employ, Net_activityEmployee, 2},
      {Net_fixTimeIncome, Net_activityFixTimeIncome},
      {Net_immediateIncome, Net_activityImmediateIncome},
      {Net_gainChestGold, Net_activityExchangeGold, 2, "1"},
      {Net_exchangeGold, Net_activityExchangeGold, 2, "2"},
      {Net_employPay, Net_activityPay},
      {Net_offlineIncome, Net_activityAskOfflineReward},
      {Net_getBuffer, Net_activityAskBuffReward},
      {Net_sponsorReward, Net_activityAskSponsorReward, 2},
      {Net_taskReward, Net_activityAskTaskReward},
      {Net_QuickBuild, Net_activityQuickBuild},
      {Net_MakeUpDifference, Net_activityMakeUpDifference},
  };
  // The pairs can't be worked out from the digits: a020 goes with a061, but a021 with a060. No id
  // stands twice on either side, so the exchange is clear both ways without a look at the fields;
  // a new pair has to keep that.
  static constexpr AnswerTwin kAnswerTwins[] = {
      {Net_updateMapValue, Net_activityUpdateMapValue},
      {Net_updateMap, Net_activitySceneData},
      {Net_updateRegion, Net_activityRegionData},
      {Net_updateItem, Net_activityItemData},
      {Net_updateEmploy, Net_activityEmployerData},
      {Net_updateIncome, Net_activityUpdateIncome},
      {Net_updateGoldIncome, Net_activityBuildReward},
      {Net_updateTaskList, Net_activityTaskRewarded},
      {Net_updateOfflineCash, Net_activityOfflineRewarded},
      {Net_updateBuffData, Net_activityBuffData},
      {Net_updateSponsorReward, Net_activitySponsorRewarded},
      {Net__updateMakeUpDifference, Net__activityUpdateMakeUpDifference},
  };
};
