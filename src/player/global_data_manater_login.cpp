// What the login line and the replies of the same form tell about the player.

#include <algorithm>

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
#include "player/global_data_manater.h"
#include "player/kinds/employee_type.h"
#include "player/kinds/work_type.h"
#include "player/mail_data.h"
#include "player/manager_type.h"
#include "player/map_data.h"
#include "player/t_task_manager.h"
#include "rules/day_counter.h"

using engine::Settings;
using JsonText::Int;
using JsonText::Ints;
using JsonText::Object;
using JsonText::Parse;
using JsonText::Real;
using JsonText::Text;

namespace {

constexpr int kBuildManager = static_cast<int>(ManagerType::buildType);
constexpr int kAdManager = static_cast<int>(ManagerType::adType);
constexpr int kOfflineManager = static_cast<int>(ManagerType::offlineType);

constexpr int Field(GlobalDataManater::LoginMsgType field) { return static_cast<int>(field); }

constexpr int kSecondsOfDay = 24 * 3600;

int FreeAdsADay() { return Row("GeneralManager", "2").Int("value"); }

// Once, on the day after the first login.
void TrackSecondDay(int server_time) {
  constexpr const char* kKey = "SecondDayLogin";
  constexpr int kReported = -1;
  if (!Settings::Has(kKey)) return Settings::SetInt(kKey, server_time);
  const int first = Settings::Int(kKey);
  if (first == kReported) return;
  const auto today = GlobalDataManater::GetSpecServerTime(server_time);
  const auto second = GlobalDataManater::GetSpecServerTime(Plus(first, kSecondsOfDay));
  if (today.month != second.month || today.day != second.day) return;
  Settings::SetInt(kKey, kReported);
  TrackSecondDayEvent();
}

}  // namespace

bool GlobalDataManater::InitValue(const Reply& reply) {
  using enum LoginMsgType;
  const auto text = [&](LoginMsgType field) -> const std::string& { return reply.Text(Field(field)); };
  const bool whole = reply.Count() > Field(goldNum);
  if (whole) {
    m_createUserTime = reply.Int(Field(createUserTime));
    UpdateServerTime(reply.Int(Field(serverTime)));
    day_ = 0;
    TrackSecondDay(m_curServerTime);
    m_userId = text(playerGUID);
    m_userAcount = text(acountName);
    Settings::SetText(UserAcount_Key, m_userAcount);
    m_userName = text(userName);
    m_playerId = text(playerId);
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
  if (Lessons::EnableTutorial && TutorialIndex <= 3 && IsFirstMap()) Lessons::IsTutorial = true;
  return whole;
}

void GlobalDataManater::InitRecords(const Reply& reply) {
  using enum LoginMsgType;
  const auto record = [&](LoginMsgType field) { return Parse(reply.Text(Field(field))); };
  constexpr const char* kComplaint = "parse login data Exception:";

  m_dicManagerData.clear();
  ShopBuyList.reset();
  CardGiftList.reset();
  Guarded(kComplaint, [&] { InitGiftData(reply.Text(Field(giftData))); });
  CardData.clear();
  const Json cards = Object(reply.Text(Field(cardData)));
  for (const auto& [id, number] : cards.items()) CardData[id] = Int(number);
  const Json levels = record(cardLvData);
  CardLvData = levels.is_array() ? levels.get<std::vector<Json>>() : std::vector<Json>();
  CardValueDatas.clear();
  const Json effects = Object(reply.Text(Field(cardEffectData)));
  for (const auto& [effect, value] : effects.items()) CardValueDatas.emplace_back(effect, Real(value));

  Guarded(kComplaint, [&] {
    InitPlayerData(record(playerData));
    InitMaps(record(mapData));
    UpdateDayData(reply.Text(Field(dayData)));
    InitAchievements(record(achieveData));
    InitActivity(record(activityData));
    InitMailData(record(mailData));
  });
}

void GlobalDataManater::InitMaps(const Json& maps) {
  if (!maps.is_array()) {
    LogUtil_zelb::LogSocket("parse login maps data error!!!");
    return;
  }
  for (const Json& data : maps) {
    const MapData sent(data);
    if (FindMap(sent.MapId)) continue;
    MapData& map = HoldMap(sent);
    map.UpdateIncomeAndPay();
    if (map.MapId == m_mapId) TTaskManager::Instance().Init(map.FinishTasks);
  }
}

void GlobalDataManater::InitAchievements(const Json& data) {
  if (!data.is_object()) return;
  FinishAchieveGroups = Ints(data.at("G"));
  FinishSubAchieves = Ints(data.at("R"));
  const Json& progress = data.at("A");
  for (const std::shared_ptr<MapData>& map : m_mapDataDic) {
    const bool known = progress.is_object() && progress.contains(map->MapId);
    if (known || map->MapId == m_mapId)
      map->InitAchieveGroup(known ? progress[map->MapId] : Json(), FinishAchieveGroups, FinishSubAchieves);
  }
}

void GlobalDataManater::InitActivity(const Json& maps) {
  if (!maps.is_array() || maps.empty()) return;
  MapData& map = HoldMap(MapData(maps.front()));
  map.UpdateIncomeAndPay();
  if (map.MapId == m_mapId) TTaskManager::Instance().Init(map.FinishTasks);
}

void GlobalDataManater::InitPlayerData(const Json& playerData) {
  if (!playerData.is_object()) return;
  for (const auto& [key, value] : playerData.items()) UpdatePlayerValue(key, Text(value));
}

void GlobalDataManater::UpdatePlayerValue(const std::string& key, const std::string& value) {
  using Player = GlobalDataManater;
  static const std::map<std::string, void (*)(Player&, const std::string&)> kValues = {
      {"0",
       [](Player& player, const std::string& head) {
         player.m_playerHeadId = head;
         Fire("Msg_UpdatePlayerHead");
       }},
      {"3", [](Player& player, const std::string& step) { player.TutorialIndex = ToInt(step); }},
      {"42", [](Player& player, const std::string&) { player.m_dicManagerData[kOfflineManager] = true; }},
      {"43",
       [](Player& player, const std::string&) {
         player.m_dicManagerData[kAdManager] = true;
         player.RemainFreeAdCount = FreeAdsADay();
         engine::LogInfo("ad count:{}", player.RemainFreeAdCount);
       }},
      {"44", [](Player& player, const std::string&) { player.m_dicManagerData[kBuildManager] = true; }},
      {"57", [](Player& player, const std::string& clicks) { player.HornClickCount = ToInt(clicks); }},
      {"58", [](Player& player, const std::string& time) { player.HornADTime = ToInt(time); }},
  };
  if (const auto known = kValues.find(key); known != kValues.end()) known->second(*this, value);
}

void GlobalDataManater::InitGiftData(const std::string& json) {
  const Json records = Object(json);
  for (const Json& record : records) UpdateGiftValue(record);
}

void GlobalDataManater::UpdateGiftValue(const Json& record) {
  if (!record.is_object() || !record.contains("T")) return;
  const std::string type = Text(record["T"]);
  const Json list = record.value("h", Json());
  if (type == "42") {
    CardGiftList = std::make_shared<Json>(record);
  } else if (type == "43") {
    for (int manager : Ints(list)) OwnManager(manager);
  } else if (type == "44") {
    if (!ShopBuyList || list.is_array()) ShopBuyList = Ints(list);
    for (const std::shared_ptr<MapData>& map : m_mapDataDic)
      if (map->IsActivityScene) map->UpdateIncomeAndPay();  // some packs raise it
    Fire("Msg_GetActivityShopData");
  }
}

void GlobalDataManater::OwnManager(int id) {
  if (std::exchange(m_dicManagerData[id], true)) return;
  if (id >= kBuildManager && id <= kOfflineManager)
    DelegeteManager::DispatchEvent("on_employ", EmployeeType::lobbyManager, WorkType::daytime, "manager_area");
}

void GlobalDataManater::UpdateDayData(const std::string& json) {
  const Json data = Parse(json);
  if (!data.is_object() || !data.contains("t")) return;
  const DateTime today = GetCurrServerTime(), counted = GetSpecServerTime(Int(data["t"]));
  const auto log = [](const char* what, const DateTime& date) {
    engine::LogInfo("{}{}-{:02}-{:02} {:02}:{:02}:{:02}", what, date.year, date.month, date.day, date.hour, date.minute,
                    date.second);
  };
  log("daily date1:", today);
  log("daily date2:", counted);
  const int now = GetCurServerTimeStamp(), time = Int(data["t"]);
  CheckDay(std::max(now, time));
  if (time / kSecondsOfDay < now / kSecondsOfDay) return;
  const Json counters = data.value("V", Json());
  if (counters.is_object())
    for (const auto& [key, value] : counters.items()) UpdateDayCounter(key, Text(value));
}

// Begins a new day when this moment is in one.
void GlobalDataManater::CheckDay(int serverTime) {
  if (serverTime / kSecondsOfDay <= day_) return;
  day_ = serverTime / kSecondsOfDay;
  StartDay();
}

void GlobalDataManater::StartDay() {
  ShareTimes = FreeDiamondTimes = FreeLotteryTimes = PayLotteryTimes = 0;
  PromotionTimes = HornKingTimes = getDancingGirlCount = 0;
  PromotionRemainTime = 0;
  IsGetPromotionDiamond = false;
  RemainFreeAdCount = FreeAdsADay();
  MakeUpDifferenceDic.clear();
  SmallgameTimesDic.clear();
}

void GlobalDataManater::UpdateDayCounter(const std::string& key, const std::string& text) {
  static const std::map<std::string, int GlobalDataManater::*> kCounters = {
      {day_counter::kFreeDiamonds, &GlobalDataManater::FreeDiamondTimes},
      {day_counter::kShares, &GlobalDataManater::ShareTimes},
      {day_counter::kFreeSpins, &GlobalDataManater::FreeLotteryTimes},
      {day_counter::kSpinsReady, &GlobalDataManater::PayLotteryTimes},
      {day_counter::kBoostSteps, &GlobalDataManater::PromotionTimes},
      {day_counter::kVipVisits, &GlobalDataManater::getDancingGirlCount},
      {day_counter::kHorns, &GlobalDataManater::HornKingTimes}};
  const int value = ToInt(text), number = ToInt(key);
  if (const auto counter = kCounters.find(key); counter != kCounters.end()) {
    this->*counter->second = value;
    if (key == day_counter::kFreeSpins) engine::LogInfo("FreeLotteryTimes=================================={}", value);
    if (key == day_counter::kSpinsReady) engine::LogInfo("PayLotteryTimes=================================={}", value);
  } else if (key == day_counter::kFilms) {
    RemainFreeAdCount = Minus(FreeAdsADay(), value);
  } else if (key == day_counter::kBoostStart) {
    PromotionFinishTime = Plus(value, Row("ActivityPromo", "1").Int("Duration"));
  } else if (key == day_counter::kBoostGift) {
    IsGetPromotionDiamond = ExtensionString::ToBool01(text);
  } else if (number / 1000 == day_counter::kPriceGaps / 1000) {
    MakeUpDifferenceDic[std::to_string(number % 1000)] = value;
  } else if (number / 1000 == day_counter::kPlayedToday / 1000) {
    SmallgameTimesDic[std::to_string(number % 1000)] = value;
  }
}

void GlobalDataManater::UpdateDayData(const Reply& reply) {
  const Json data = Parse(reply.Text(3));
  if (!data.is_object() || !data.contains("V") || !data["V"].is_object() || !data["V"].contains(day_counter::kFilms))
    return;
  const int watched = Int(data["V"][day_counter::kFilms]);
  RemainFreeAdCount = Minus(FreeAdsADay(), watched);
  engine::LogInfo("ad count:{},watched:{}", RemainFreeAdCount, watched);
}

void GlobalDataManater::InitMailData(const Json& list) {
  if (!list.is_array()) return;
  MailList.clear();
  for (const Json& data : list) MailList.push_back(std::make_shared<MailData>(data));
  SortMail();
}
