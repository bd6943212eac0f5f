#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "engine/task.h"
#include "frame/game_configs.h"
#include "frame/singleton.h"
#include "frame/tables/enum_names.h"
#include "rules/game_clock.h"
#include "rules/manager_type.h"

class MapData;
class RegionData;
class Reply;
class Row;
struct ActivityData;
struct CardCollection;
struct DayData;
struct HornData;
struct MailBox;

// The player as the game server keeps him. Replies fill and change it; pages read it, and write the fields that a
// comment gives to them. Every server time is a number of whole seconds since 2010-01-01 00:00:00.
class GlobalDataManater : public Singleton<GlobalDataManater> {
 public:
  using Json = nlohmann::ordered_json;

  // Fields of the login line.
  GAME_ENUM_IN_CLASS(LoginMsgType, msgType, serverTime, createServerTime, createUserTime, playerGUID, acountName,
                     userName, playerId, mapId, diamondNum, goldNum, playerData, mapData, dayData, achieveData,
                     exchangeData, giftData, cardData, cardLvData, activityData, cardEffectData, mailData)

  static constexpr float MinuteInterval = 1.0f / kMinutesASecond;
  static constexpr int MinutesOneHour = 60;
  static constexpr int HoursOneDay = 24;
  static constexpr int OriginHour = kFirstMinute / 60, OriginMinute = kFirstMinute % 60;
  static constexpr const char* UserAcount_Key = "UserAcount_Key";

  GlobalDataManater();
  ~GlobalDataManater();

  // --- account
  std::string m_userId, m_userAcount, m_userName, m_playerId;
  std::string m_playerHeadId;
  int m_createUserTime = 0;
  int TutorialIndex = 0;  // the step reached; also written by the tutorial

  std::string PlayrHeadId() const;  // "0" when the player has chosen none

  // --- currencies; a held-back gain is not yet in the shown amount
  int m_goldNum = 0;
  int m_diamondNum = 0;
  int TempDiamond = 0;

  void ClearTempDiamond();  // shows the held-back diamonds

  // --- maps
  inline static std::string& m_mapId = GameConfigs::MapId;
  std::string PrevMapId;
  std::vector<std::shared_ptr<MapData>> m_mapDataDic;  // one a map id, in the order in which the player got them
  int ParkNum = 0, CurCarNum = 0;                      // parking places and parked cars of the current map

  bool IsFirstMap() const { return m_mapId == "2"; }  // where the guided tutorial runs
  // An empty record when the player has no such map. No record ends before the player state does: what it is asked for
  // may be held by reference, and shows what replies change.
  std::shared_ptr<MapData> GetMapData(std::string_view mapId) const;
  std::shared_ptr<MapData> GetCurMapData() const { return GetMapData(m_mapId); }
  std::string LastestMapId() const;
  int CurMapNum() const;                                                     // without activity maps
  std::shared_ptr<RegionData> GetRegion(std::string_view regionName) const;  // of the current map; may be empty
  bool IsVipEnd() const;                                                     // no double income by ad

  // --- what belongs to one feature, each in a header of its own
  const std::unique_ptr<MailBox> Mail;
  const std::unique_ptr<CardCollection> Cards;
  const std::unique_ptr<ActivityData> Activity;
  const std::unique_ptr<HornData> Horn;
  const std::unique_ptr<DayData> Today;

  // --- managers and achievements
  std::map<ManagerType, bool> m_dicManagerData;
  std::vector<int> FinishAchieveGroups, FinishSubAchieves;
  bool HaveManagerOf(ManagerType manager) const;
  Row HiredManager(ManagerType manager) const;  // of table "GeneralManager"; empty when he isn't

  // --- what pages leave for each other
  float LastUpgradeTime = 0;     // seconds since the last build or upgrade request
  std::string StarRewardMap;     // of the last star claimed; written by the page of stars
  bool IsOpenSmallGame = false;  // a mini-game offer is pending
  bool HasShowedUI = false;      // the mail window has been shown
  bool SetServiceTutorialDelay = false, SetCardTutorialDelay = false;  // wait for the shop or card page to close

  // --- time
  int m_curHour = 0, m_curMinute = 0;  // the game clock
  int m_curServerTime = 0;             // as last received
  double m_loginLocalTime = 0;         // LocalClock when that was

  int TotalMinutes() const { return m_curHour * MinutesOneHour + m_curMinute; }

  double ServerTime() const;  // now, to the fraction
  int GetCurServerTimeStamp() const;
  int GetSecondsToFinishTime(int finishTime) const;
  struct DateTime {
    int year, month, day, hour, minute, second;
  };
  DateTime GetCurrServerTime() const;
  static DateTime GetSpecServerTime(int time);
  static int64_t GetTimeStamp(const DateTime& time);  // seconds since 1970

  void SetServerTime(int serverTime);     // the game clock follows it by and by
  void UpdateServerTime(int serverTime);  // and the game clock with it
  void InitTime();
  void UpdateTime();          // one game minute on
  int MinutesBehind() const;  // of the game clock, which stands still when the game does; below 0 when it is ahead
  void CheckRegionTime();
  void ResetTime();  // after a pause of the application

  int prevOnlineRecordDay = 0;  // day of the month to which OnlineTime belongs
  int OnlineTime = 0;           // seconds played on that day
  double OnlineTimeStart = 0;   // LocalClock
  void InitOnlineTime();
  void UpdateOnlineTime(bool pause);
  static void TrackOnlineTime(int time);

  // --- replies
  bool InitValue(const Reply& reply);  // the login line; false when it is too short to be one
  void BeginAnew(const Reply& reply);  // the same when nothing known before counts any more
  void InitPlayerData(const Json& playerData);
  void UpdatePlayerValue(const std::string& key, const std::string& value);
  void InitGiftData(const std::string& json);
  void UpdateGiftValue(const Json& record);
  void UpdateGameValue(const Reply& reply);
  void UpdateMapValue(const Reply& reply);
  void UpdateMap(const Reply& reply);
  void UpdateRegion(const Reply& reply);
  void UpdateItem(const Reply& reply);
  void UpdateEmploy(const Reply& reply);
  void UpdateOfflineCash(const Reply& reply);
  void UpdateBuffer(const Reply& reply);
  void UpdateFinishAchieveGroups(const Reply& reply);
  void UpdateFinishSubAchieve(const Reply& reply);
  void UpdateAchieveData(const Reply& reply);

  void CheckServerTutorial(const std::string& areaName);  // a region of that name was finished

  // For CoroutineManager.
  static engine::Task SendUpgradeMsgDelay(std::string itemId, int level, std::string regionName);

 private:
  std::shared_ptr<MapData> FindMap(std::string_view mapId) const;  // empty when the player has no such map
  static bool IsMapId(std::string_view id);
  void ChangeMap(const std::string& mapId);
  static bool LevelTimePassed(double since, double seconds);  // `since` 0: never yet
  MapData& HoldMap(const MapData& map);                       // the record kept for it
  void StartOnlineDay(int today);

  void InitRecords(const Reply& reply);
  void InitMaps(const Json& maps);
  void InitAchievements(const Json& data);
  void InitActivity(const Json& maps);
  void OwnManager(ManagerType manager);
  int MinuteOfServer() const;  // what the game clock should say
  void CheckBuildings(bool tellTime);
  void GiveHints(const MapData& map);
  struct Staff {
    int day, night;
  };
  void Dismiss(const std::string& regionId, const std::string& regionName, Staff before, Staff now);

  mutable std::map<std::string, std::shared_ptr<MapData>>
      unknown_maps_;                                  // asked for, though the player hasn't got them
  double shift_time_check_ = 0;                       // level time of the last shift change; 0 = none yet
  std::map<std::string, double> dismiss_time_check_;  // and of the last dismissal, by region
};

inline GlobalDataManater& Player() { return GlobalDataManater::Instance(); }
