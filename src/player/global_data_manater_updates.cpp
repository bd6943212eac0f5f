// The replies that change single things of the player between two logins.

#include <algorithm>

#include "engine/assets/settings.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "frame/buses/delegete_manager.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/coroutine_manager.h"
#include "frame/first_time.h"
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
#include "player/global_data_manater.h"
#include "player/item_data.h"
#include "player/kinds/employee_type.h"
#include "player/map_data.h"
#include "player/region_data.h"
#include "player/requests.h"
#include "player/socket_manager.h"
#include "rules/day_income.h"
#include "rules/protocol.h"

using engine::Settings;
using JsonText::Parse;
using JsonText::Text;

namespace {

bool TooShort(const Reply& reply, int fields, const char* complaint) {
  // The limit is a number of fields, not an index: 5 means that fields 0 to 4 can be read. True
  // tells the caller to stop.
  if (reply.Count() >= fields) return false;
  LogUtil_zelb::LogSocket(complaint);
  return true;
}

// What is shown and what is held back make up the server's total. Gains that answer a reward request are held back, so
// that the page that asked can show them arrive.
template <class Number>
void TakeTotal(Number total, Number& shown, Number& held, const std::string& request) {
  const auto minus = [](Number a, Number b) {
    if constexpr (std::is_integral_v<Number>)
      return Minus(a, b);
    else
      return a - b;
  };
  const Ref<SocketManager> link = SocketManager::instance;
  const bool special = link && link->IsSpecialSaveDataMsg;
  // With 100 shown, a reward answer with total 130 holds back 30 and leaves 100 on show. A
  // following ordinary answer with total 120 keeps the 30 held and shows 90; with total 20 it
  // holds 20 and shows 0.
  if (total > shown && (special || SocketMessage::IsSaveTempMsg(request))) {
    // The mark serves for one held-back gain and is then used up; an answer that takes the other
    // branch leaves it set.
    if (link) link->IsSpecialSaveDataMsg = false;
    held = minus(total, shown);
  } else {
    held = std::min(held, std::max(total, Number(0)));  // some of it may be spent before it was shown
    shown = minus(total, held);
  }
}

std::string AreaName(const std::string& regionId) { return Row("SceneArea", regionId).Text("area_id"); }

// The map that has the region: an answer may come after the player has left it.
std::shared_ptr<MapData> MapOf(const std::string& regionId) {
  const GlobalDataManater& player = Player();
  const auto map = player.GetMapData(Row("SceneArea", regionId).Text("scene_id"));
  // GetMapData gives a record even for a map the player lacks, so IsUnLock decides here, not a
  // null test.
  return map->IsUnLock ? map : player.GetCurMapData();
}

std::vector<int> ReadIds(const std::string& list) {
  std::vector<int> ids;
  for (const std::string& id : ToStrArray(list, ',')) ids.push_back(ToInt(id));
  return ids;
}

}  // namespace

// Map ids become parts of file names, and a map that nobody made would load for ever.
bool GlobalDataManater::IsMapId(std::string_view id) {
  // A text without characters passes the digit test, so the row in "Scene" has to settle it.
  return std::ranges::all_of(id, [](char c) { return c >= '0' && c <= '9'; }) && Row("Scene", id);
}

void GlobalDataManater::ChangeMap(const std::string& mapId) {
  if (!IsMapId(mapId)) return engine::LogError("'{}' is no map id", mapId);
  // Must come before the switch, as GetCurMapData follows m_mapId and would stamp the new map
  // instead.
  GetCurMapData()->LeftTime = GetCurServerTimeStamp();
  // m_mapId refers to GameConfigs::MapId, so the change shows there at once.
  PrevMapId = std::exchange(m_mapId, mapId);
  // Regions may have been finished while another map was open, and shifts have changed.
  GetCurMapData()->RecountCapacity();
  for (const auto& region : GetCurMapData()->RegionDatas) region->CalCurWordType();
  // Fired last, so that listeners find capacity and shifts already worked out for the new map.
  Fire("Msg_changeScene", {m_mapId});
}

MapData& GlobalDataManater::HoldMap(const MapData& map) {
  // Gives either the listed record or a placeholder, which becomes the real one by the assignment
  // below.
  const std::shared_ptr<MapData> held = GetMapData(map.MapId);
  *held = map;  // who has the record sees the new state
  // Erasing succeeds only for a map that was unknown until now, so none is listed twice. The local
  // pointer keeps the record alive between the two containers.
  if (unknown_maps_.erase(map.MapId)) m_mapDataDic.push_back(held);
  return *held;
}

void GlobalDataManater::UpdateGameValue(const Reply& reply) {
  if (TooShort(reply, 5, "UpdateGameValue data len error!!!")) return;
  const std::string& kind = reply.Text(3);
  if (kind == "scene") {
    ChangeMap(reply.Text(4));
  } else if (kind == "gold") {
    m_goldNum = reply.Int(4);
    Fire("Msg_updateMapValue", {reply.Text(1)});
  } else if (kind == "zuan") {
    // Kept because TakeTotal changes the shown amount, and the test for spending below needs the
    // old one.
    const int before = m_diamondNum, total = reply.Int(4);
    TakeTotal(total, m_diamondNum, TempDiamond, reply.Text(1));
    Fire("Msg_updateMapValue", {reply.Text(1)});
    // FirstTime is asked only after a drop, so a gain never reaches it.
    if (total < before && FirstTime("FirstUseDiamond")) AskForRating();
  }
}

void GlobalDataManater::UpdateMapValue(const Reply& reply) {
  constexpr const char* kComplaint = "UpdateValue data len error!!!";
  if (TooShort(reply, 8, kComplaint)) return;
  if (const std::shared_ptr<MapData> map = FindMap(reply.Text(2))) {
    // Ordinary maps use one field more, up to index 8. Leaving here changes nothing on the map and
    // fires no event.
    if (!map->IsActivityScene && TooShort(reply, 9, kComplaint)) return;
    map->OxygenNum = reply.Int(4);
    if (map->IsActivityScene) {
      // The two kinds of map order their fields differently: the oxygen limit is field 5 here but
      // field 7 for ordinary maps.
      map->MaxOxygenNum = reply.Int(5);
      map->ChestGoldNum = reply.Int(6);
      Activity->ActivityTotalIncome = reply.Long(7);
    } else {
      map->StarNum = reply.Int(6);
      map->MaxOxygenNum = reply.Int(7);
      map->ChestGoldNum = reply.Int(8);
      // The gain has to be taken before the old value is overwritten: from 50 to 65 it is 15.
      map->ProsperityAddNum = reply.Real(5) - map->ProsperityNum;
      map->ProsperityNum = reply.Real(5);
      GiveHints(*map);
    }
    TakeTotal(reply.Real(3), map->CashNum, map->TempCash, reply.Text(1));
  }
  // Also fired when the map isn't known, so a page waiting for its request still hears of the
  // answer.
  Fire("Msg_updateMapValue", {reply.Text(1)});
}

void GlobalDataManater::GiveHints(const MapData& map) {
  if (map.MapId == "1" && map.StarNum == 5 && FirstTime("LikeFullStar")) AskForRating();
  const bool short_of_oxygen = map.FreeOxygen() <= 2;
  // Meant for a player with a single ordinary map, outside the tutorial, who has no
  // "UpgradeOxygen" mark yet.
  if (short_of_oxygen && CurMapNum() == 1 && !Lessons::IsTutorial && !Settings::Has("UpgradeOxygen"))
    Fire("Msg_TutorialStartOxygen");
}

void GlobalDataManater::UpdateMap(const Reply& reply) {
  if (TooShort(reply, 2, "UpdateMap data len error!!!")) return;
  Guarded("parse UpdateMap data Exception:", [&] {
    MapData map(Parse(reply.Last()));
    if (!Row("Scene", map.MapId)) return;
    const std::shared_ptr<MapData> before = FindMap(map.MapId);
    // Set on the local copy, since HoldMap copies the whole record over the kept one.
    if (!before) map.IsNewUnlock = true;
    // Must run before HoldMap: `before` points to the very record that is overwritten there, and
    // its offline report would be gone.
    if (before && map.IsActivityScene) map.TakeOfflineReport(*before);
    HoldMap(map);
    // An activity map is opened at once; for an ordinary one the change is requested from the
    // server.
    if (map.IsActivityScene)
      ChangeMap(map.MapId);
    else
      Send({SocketMessage::Net_changeMap, map.MapId});
  });
}

void GlobalDataManater::UpdateRegion(const Reply& reply) {
  if (TooShort(reply, 2, "UpdateRegion data len error!!!")) return;
  Guarded("parse UpdateRegion data Exception:", [&] {
    const Json data = JsonText::Object(reply.Last());
    const std::shared_ptr<MapData> map = MapOf(Text(data.at("i")));
    const auto region = std::make_shared<RegionData>(data, map->IsActivityScene);
    map->AddRegion(region);
    // The region is stored even if its map isn't open; ChangeMap recounts the capacity when the
    // player goes there.
    if (map != GetCurMapData()) return;
    map->RecountCapacity(region.get());  // what follows counts it, also when it was finished before
    region->CheckBuildTime(true);
  });
}

void GlobalDataManater::UpdateItem(const Reply& reply) {
  if (TooShort(reply, 3, "UpdateItem data len error!!!")) return;
  Guarded("parse UpdateItem data Exception:", [&] {
    const std::string& regionId = reply.Text(2);
    const std::shared_ptr<MapData> map = MapOf(regionId);
    // Activity maps send id and level as plain fields, other maps a JSON record in the last field.
    const ItemData item = map->IsActivityScene ? ItemData(reply.Text(3), reply.Int(4)) : ItemData(Parse(reply.Last()));
    map->AddItem(regionId, item);
    if (map != GetCurMapData()) return;
    const std::string regionName = AreaName(regionId);
    Fire("Msg_upgradeSuccess", {regionName, std::make_shared<ItemData>(item)});
    CoroutineManager::Instance().StartTask(SendUpgradeMsgDelay(item.ItemId, item.Level, regionName));
    TrackEvent("facilityUpgrade");
    if (regionName == "oxygen_room" && !Lessons::IsTutorial) TrackEvent("Firstoxygen");
  });
}

// The texts are taken by value, so the task owns them and can still read the region name after the
// wait, when the reply may be gone.
engine::Task GlobalDataManater::SendUpgradeMsgDelay(std::string itemId, int level, std::string regionName) {
  Fire("Msg_UpdateTaskProgress", {itemId, level});
  co_await engine::Seconds(1.4f);
  if (regionName == "parking_area" || regionName == "ship_area" || level <= 1) Fire("Msg_UpdateAIPoint", {regionName});
}

void GlobalDataManater::UpdateEmploy(const Reply& reply) {
  if (TooShort(reply, 7, "UpdateItem data len error!!!")) return;
  Guarded("parse UpdateItem data Exception:", [&] {
    const std::string& regionId = reply.Text(3);
    const std::string regionName = AreaName(regionId);
    const std::shared_ptr<MapData> map = MapOf(regionId);
    // Read before UpdateEmploy replaces the numbers, as Dismiss needs the difference.
    const Staff before = {map->CurEmployNum(regionName, WorkType::daytime),
                          map->CurEmployNum(regionName, WorkType::night)};
    const Staff now = {reply.Int(5), reply.Int(6)};
    map->UpdateEmploy(regionId, now.day, now.night);
    if (map != GetCurMapData()) return;
    // A 1 in field 2 marks a dismissal; any other value is treated as hiring.
    if (reply.Int(2) == 1) return Dismiss(regionId, regionName, before, now);
    Fire("Msg_employSuccess", {regionName, now.day, now.night});
    if (now.day > before.day && !Lessons::IsTutorial) TrackEvent("Firthire");
  });
}

void GlobalDataManater::Dismiss(const std::string& regionId, const std::string& regionName, Staff before, Staff now) {
  Fire("Msg_employSuccess", {regionName, now.day, now.night});
  // A region without an entry gets 0 here, which LevelTimePassed takes as never yet.
  double& last = dismiss_time_check_[regionId];
  // Within 60 seconds of the last dismissal in this region the new numbers are still told, but no
  // leaving events follow.
  if (!LevelTimePassed(last, 60)) return;
  last = engine::Time::Level();
  const auto kind = ExtensionString::StringToEnum<EmployeeType>(Row("SceneArea", regionId).Text("staff_type"));
  engine::LogInfo("dismiss oldDay:{},day:{},oldNight:{},night:{}", before.day, now.day, before.night, now.night);
  const auto leave = [&](int number, WorkType shift, const char* log) {
    constexpr int kMost = 1000;  // more than any region can hold
    // From 5 to 3 by day makes two events; when staff grew, the number is negative and the loop
    // doesn't run.
    for (int i = 0; i < std::min(number, kMost); ++i) {
      engine::LogInfo("{}", log);
      DelegeteManager::DispatchEvent("on_dismissal", kind, shift, regionName);
    }
    // The full number goes back, so the limit on events doesn't lower the reported total.
    return number;
  };
  const int gone = Plus(leave(Minus(before.day, now.day), WorkType::daytime, "dismiss day"),
                        leave(Minus(before.night, now.night), WorkType::night, "dismiss night"));
  engine::LogInfo("dismiss num:{}", gone);
  Fire("Msg_autoDismissal", {Json{{regionId, gone}}});
}

void GlobalDataManater::UpdateOfflineCash(const Reply& reply) {
  if (TooShort(reply, 6, "UpdateOfflineCash data len error!!!")) return;
  const std::shared_ptr<MapData> map = FindMap(reply.Text(2));
  if (!map) return;
  const int paid = reply.Int(3);
  // Field 5 tells how many groups of four fields start at 6. Two groups end at 14, so the whole
  // time away is field 14 if the reply reaches that far, otherwise the paid time stands in. The
  // 64-bit sum can't overflow on a huge count, and a negative count yields no groups.
  const int64_t groups_end = 6 + int64_t{4} * reply.Int(5);
  // Not every server tells the whole time.
  const int away = groups_end > 5 && groups_end < reply.Count() ? reply.Int(static_cast<int>(groups_end)) : paid;
  map->LeftTime = GetCurServerTimeStamp();
  // 3725 seconds become 1 hour, 2 minutes and 5 seconds.
  map->OfflineTimeHour = away / 3600;
  map->OfflineTimeMinute = away % 3600 / 60;
  map->OfflineTimeSecond = away % 60;
  map->OfflinePaidSeconds = paid;
  if (!Lessons::IsTutorial) map->IsShowOffline = true;
  map->OfflineCashNum = reply.Real(4);
  // Wages follow the paid seconds, not the whole time away: half of kGameDay costs half of
  // EmployeePay.
  map->OfflinePay = map->EmployeePay * static_cast<float>(paid) / kGameDay;
  map->OfflineUnemployDatas.clear();
  const int end = std::min<int64_t>(reply.Count(), groups_end);
  // Only complete groups are read, so a reply that breaks off inside one loses just that group.
  for (int field = 6; field + 4 <= end; field += 4) {
    const int day = reply.Int(field + 2), night = reply.Int(field + 3);
    map->OfflineUnemployDatas.emplace_back(reply.Text(field), Plus(day, night));
    // The numbers are staff who left, hence the negative changes for day and night.
    map->UpdateEmployNum(reply.Text(field), Minus(0, day), Minus(0, night));
  }
  if (map == GetCurMapData()) Fire("Msg_BackFromAway");
}

void GlobalDataManater::UpdateBuffer(const Reply& reply) {
  if (reply.Count() < 5) return;
  // Field 4 is a duration, stored as the server time at which the buff ends. The event below is
  // fired even if the map isn't known.
  if (const std::shared_ptr<MapData> map = FindMap(reply.Text(2)))
    map->ADDoubleBuffData = BuffData(reply.Text(3), Plus(GetCurServerTimeStamp(), reply.Int(4)));
  Fire("Msg_UpdateBuffer");
}

void GlobalDataManater::UpdateFinishAchieveGroups(const Reply& reply) {
  if (reply.Count() < 3) return;
  // The reply carries the whole list, which replaces the old one; only the current map is told.
  FinishAchieveGroups = ReadIds(reply.Text(2));
  if (FinishAchieveGroups.size() == 3 && FirstTime("LikeAchieveDone")) AskForRating();
  GetCurMapData()->UpdateAchieveGroups(FinishAchieveGroups);
}

void GlobalDataManater::UpdateFinishSubAchieve(const Reply& reply) {
  if (reply.Count() < 3) return;
  FinishSubAchieves = ReadIds(reply.Text(2));
  GetCurMapData()->UpdateFinishSubAchieve(FinishSubAchieves);
}

void GlobalDataManater::UpdateAchieveData(const Reply& reply) {
  if (reply.Count() >= 4) GetCurMapData()->UpdateAchieveData(JsonText::Object(reply.Text(3)));
}

void GlobalDataManater::CheckServerTutorial(const std::string& areaName) {
  if (!IsFirstMap()) return;
  const bool service =
      areaName == "service_table" && !Settings::Has("ServerTutorial") && GetRegion(areaName)->m_dayEmployeeNum == 0;
  // The first map has private rooms in place of guest rooms.
  const bool room = areaName.find("guest_room") != areaName.npos || areaName.find("nroom") != areaName.npos;
  // "FreeCardBox" is set by UpdateGiftValue once a free box was opened, and then the card lesson
  // isn't needed.
  const bool card = !service && room && !Settings::Has("CardTutorial") && !Settings::Has("FreeCardBox");
  // The choice yields the flag itself, so exactly one is raised and neither is cleared.
  if (service || card) (service ? SetServiceTutorialDelay : SetCardTutorialDelay) = true;
}
