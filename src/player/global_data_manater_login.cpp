// What the login line and the replies of the same form tell about the player.

#include <algorithm>
#include <iterator>

#include "engine/assets/settings.h"
#include "engine/log.h"
#include "frame/buses/delegete_manager.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/lessons.h"
#include "frame/log_util_zelb.h"
#include "frame/reports.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/row.h"
#include "net/guarded.h"
#include "net/json_text.h"
#include "net/reply.h"
#include "net/whole.h"
#include "player/activity_data.h"
#include "player/card_collection.h"
#include "player/day_data.h"
#include "player/global_data_manater.h"
#include "player/horn_data.h"
#include "player/kinds/employee_type.h"
#include "player/kinds/work_type.h"
#include "player/mail_box.h"
#include "player/map_data.h"
#include "player/t_task_manager.h"
#include "rules/manager_type.h"
#include "rules/player_value.h"

using engine::Settings;
using JsonText::Int;
using JsonText::Ints;
using JsonText::Parse;
using JsonText::Text;

namespace {

// An enumerator's number is the index of its field in the login line, so the order in LoginMsgType
// must follow the message.
constexpr int Field(GlobalDataManater::LoginMsgType field) { return static_cast<int>(field); }

constexpr int kSecondsOfDay = 24 * 3600;

// Once, on the day after the first login.
void TrackSecondDay(int server_time) {
  constexpr const char* kKey = "SecondDayLogin";
  constexpr int kReported = -1;
  // The first login only leaves its time here, for later logins to be measured against.
  if (!Settings::Has(kKey)) return Settings::SetInt(kKey, server_time);
  const int first = Settings::Int(kKey);
  if (first == kReported) return;
  const auto today = GlobalDataManater::GetSpecServerTime(server_time);
  // Calendar days are compared, not elapsed hours: after a first login at 23:00 on the 3rd, one at
  // 01:00 on the 4th already counts.
  const auto second = GlobalDataManater::GetSpecServerTime(Plus(first, kSecondsOfDay));
  if (today.month != second.month || today.day != second.day) return;
  Settings::SetInt(kKey, kReported);
  TrackSecondDayEvent();
}

}  // namespace

bool GlobalDataManater::InitValue(const Reply& reply) {
  using enum LoginMsgType;
  const auto text = [&](LoginMsgType field) -> const std::string& { return reply.Text(Field(field)); };
  // The line counts as whole when it reaches at least goldNum. With a shorter one the account and
  // currencies keep their old values.
  const bool whole = reply.Count() > Field(goldNum);
  if (whole) {
    // Has to be set before UpdateServerTime, which works out the game clock from the seconds since
    // this moment.
    m_createUserTime = reply.Int(Field(createUserTime));
    UpdateServerTime(reply.Int(Field(serverTime)));
    Today->ForgetDay();
    TrackSecondDay(m_curServerTime);
    m_userId = text(playerGUID);
    m_userAcount = text(acountName);
    Settings::SetText(UserAcount_Key, m_userAcount);
    m_userName = text(userName);
    m_playerId = text(playerId);
    // An id that fails the test leaves the current map as it was. This comes before InitRecords,
    // which compares each map with m_mapId to choose whose tasks to load.
    if (IsMapId(text(mapId)))
      m_mapId = text(mapId);
    else
      engine::LogError("'{}' is no map id", text(mapId));
    m_diamondNum = reply.Int(Field(diamondNum));
    m_goldNum = reply.Int(Field(goldNum));
    InitRecords(reply);
  } else {
    LogUtil_zelb::LogSocket("login data len error!!!");
  }
  // Comes after the records, because the player data among them sets TutorialIndex. The flag is
  // only ever raised here, which is why BeginAnew clears it beforehand.
  if (Lessons::EnableTutorial && TutorialIndex <= 3 && IsFirstMap()) Lessons::IsTutorial = true;
  return whole;
}

void GlobalDataManater::BeginAnew(const Reply& reply) {
  // The list is emptied first, so that InitMaps finds no map held and takes each one from the new
  // line.
  for (const std::shared_ptr<MapData>& map : std::exchange(m_mapDataDic, {})) {
    // Blanked records wait among the unknown maps under their old id, which must be read before
    // the blanking. Whoever holds such a record keeps a valid one, and HoldMap fills and lists the
    // same object again.
    unknown_maps_[map->MapId] = map;
    *map = MapData();
  }
  *Cards = CardCollection();
  *Activity = ActivityData();
  // The login line gives only the full amount, so diamonds still held back would be counted twice
  // when shown.
  TempDiamond = 0;
  IsOpenSmallGame = SetServiceTutorialDelay = SetCardTutorialDelay = false;
  Lessons::IsTutorial = false;
  // Saved before InitValue, which may switch to another map.
  PrevMapId = m_mapId;
  InitValue(reply);
}

void GlobalDataManater::InitRecords(const Reply& reply) {
  using enum LoginMsgType;
  const auto record = [&](LoginMsgType field) { return Parse(reply.Text(Field(field))); };
  constexpr const char* kComplaint = "parse login data Exception:";

  // Managers are only ever added while records are read, so earlier ones have to go first.
  m_dicManagerData.clear();
  Activity->ShopBuyList.reset();
  Cards->CardGiftList.reset();
  // Gifts are read before the maps, because some packs raise the income that is worked out as a
  // map is taken in. They have a guard of their own, apart from the other records.
  Guarded(kComplaint, [&] { InitGiftData(reply.Text(Field(giftData))); });
  Cards->Init(JsonText::Object(reply.Text(Field(cardData))), record(cardLvData),
              JsonText::Object(reply.Text(Field(cardEffectData))));

  Guarded(kComplaint, [&] {
    InitPlayerData(record(playerData));
    // Maps must precede achievements, since InitAchievements hands the progress to the maps
    // already in the list.
    InitMaps(record(mapData));
    Today->UpdateDayData(reply.Text(Field(dayData)));
    InitAchievements(record(achieveData));
    InitActivity(record(activityData));
    Mail->InitMailData(record(mailData));
  });
}

void GlobalDataManater::InitMaps(const Json& maps) {
  if (!maps.is_array()) {
    LogUtil_zelb::LogSocket("parse login maps data error!!!");
    return;
  }
  for (const Json& data : maps) {
    const MapData sent(data);
    // A map already held keeps its present state, and of two entries with one id the first wins.
    // Ids without a row in "Scene" are dropped.
    if (FindMap(sent.MapId) || !Row("Scene", sent.MapId)) continue;
    // From here on the work is done on the kept record, not on the local copy.
    MapData& map = HoldMap(sent);
    map.UpdateIncomeAndPay();
    if (map.MapId == m_mapId) TTaskManager::Instance().Init(map.FinishTasks);
  }
}

void GlobalDataManater::InitAchievements(const Json& data) {
  if (!data.is_object()) return;
  // A missing "G", "R" or "A" throws, and the guard in InitRecords surrounds this call.
  FinishAchieveGroups = Ints(data.at("G"));
  FinishSubAchieves = Ints(data.at("R"));
  const Json& progress = data.at("A");
  for (const std::shared_ptr<MapData>& map : m_mapDataDic) {
    // The current map is set up even without progress, then with an empty value; other maps
    // without progress are passed over.
    const bool known = progress.is_object() && progress.contains(map->MapId);
    if (known || map->MapId == m_mapId)
      map->InitAchieveGroup(known ? progress[map->MapId] : Json(), FinishAchieveGroups, FinishSubAchieves);
  }
}

void GlobalDataManater::InitActivity(const Json& maps) {
  if (!maps.is_array() || maps.empty()) return;
  // Takes only the first entry and, unlike InitMaps, overwrites a record that is already held.
  MapData& map = HoldMap(MapData(maps.front()));
  map.UpdateIncomeAndPay();
  if (map.MapId == m_mapId) TTaskManager::Instance().Init(map.FinishTasks);
}

void GlobalDataManater::InitPlayerData(const Json& playerData) {
  if (!playerData.is_object()) return;
  // Values become text first, so that the login object and a single changed value go through the
  // same table.
  for (const auto& [key, value] : playerData.items()) UpdatePlayerValue(key, Text(value));
}

void GlobalDataManater::UpdatePlayerValue(const std::string& key, const std::string& value) {
  using Player = GlobalDataManater;
  // Keys that aren't listed are ignored. For the three managers the key alone counts as owning
  // one, whatever its value.
  static const std::map<std::string, void (*)(Player&, const std::string&)> kValues = {
      {player_value::kAvatar,
       [](Player& player, const std::string& head) {
         player.m_playerHeadId = head;
         Fire("Msg_UpdatePlayerHead");
       }},
      {player_value::kLesson, [](Player& player, const std::string& step) { player.TutorialIndex = ToInt(step); }},
      {player_value::kAwayManager,
       [](Player& player, const std::string&) { player.m_dicManagerData[ManagerType::offlineType] = true; }},
      {player_value::kAdManager,
       [](Player& player, const std::string&) {
         player.m_dicManagerData[ManagerType::adType] = true;
         player.Today->CountFilms(0);
         engine::LogInfo("ad count:{}", player.Today->RemainFreeAdCount);
       }},
      {player_value::kBuildManager,
       [](Player& player, const std::string&) { player.m_dicManagerData[ManagerType::buildType] = true; }},
      {player_value::kHornUsed,
       [](Player& player, const std::string& clicks) { player.Horn->HornClickCount = ToInt(clicks); }},
      {player_value::kHornBoost,
       [](Player& player, const std::string& time) { player.Horn->HornADTime = ToInt(time); }},
  };
  if (const auto known = kValues.find(key); known != kValues.end()) known->second(*this, value);
}

void GlobalDataManater::InitGiftData(const std::string& json) {
  const Json records = JsonText::Object(json);
  for (const Json& record : records) UpdateGiftValue(record);
}

void GlobalDataManater::UpdateGiftValue(const Json& record) {
  if (!record.is_object() || !record.contains("T")) return;
  const std::string type = Text(record["T"]);
  const Json list = record.value("h", Json());
  if (type == gift_type::kCardBoxes) {
    Cards->CardGiftList = std::make_shared<Json>(record);
    const Json free = record.value("c", Json());  // opened on whatever device
    // This mark also keeps CheckServerTutorial from asking for the card lesson.
    if (free.is_object() && Int(free.value("1", Json())) > 0) Settings::SetInt("FreeCardBox", 1);
  } else if (type == gift_type::kManagers) {
    for (int manager : Ints(list)) OwnManager(static_cast<ManagerType>(manager));
  } else if (type == gift_type::kPacks) {
    // A record without a list doesn't wipe purchases already known, but the first record sets the
    // list in either case.
    if (!Activity->ShopBuyList || list.is_array()) Activity->ShopBuyList = Ints(list);
    for (const std::shared_ptr<MapData>& map : m_mapDataDic)
      if (map->IsActivityScene) map->UpdateIncomeAndPay();  // some packs raise it
    Fire("Msg_GetActivityShopData");
  }
}

void GlobalDataManater::OwnManager(ManagerType manager) {
  // A new key starts as false, so only the first grant goes on to the event; repeating it changes
  // nothing.
  if (std::exchange(m_dicManagerData[manager], true)) return;
  if (std::ranges::count(kAllManagers, manager) > 0)
    DelegeteManager::DispatchEvent("on_employ", EmployeeType::lobbyManager, WorkType::daytime, "manager_area");
}
