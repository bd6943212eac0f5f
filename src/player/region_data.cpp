/*
 * Models one region: its staff, shifts, facilities and what it brings in and costs per game day.
 * Facts from tables are either cached by ReadTables or looked up on each call through AreaRow,
 * while staff numbers and item levels are handed in. CheckBuildTime ties a finished region into
 * the current map: shift, capacity, income, then the messages.
 */
#include "player/region_data.h"

#include <algorithm>

#include "frame/buses/msg_dispatcher.h"
#include "frame/log_util_zelb.h"
#include "frame/tables/row.h"
#include "net/json_text.h"
#include "net/whole.h"
#include "player/global_data_manater.h"
#include "player/map_data.h"
#include "rules/cost.h"
#include "rules/day_income.h"
#include "rules/times_of_day.h"

using JsonText::Int;
using JsonText::Text;

namespace {

Row AreaRow(const RegionData& region) { return Row("SceneArea", region.RegionId); }

Earns HowItEarns(const RegionData& region) { return static_cast<Earns>(AreaRow(region).Int("offlineType")); }

// Covers the whole map, so staff in one region enters the income calculation of the others.
int GuestsAtTables(const MapData& map) {
  int guests = 0;
  for (const auto& region : map.RegionDatas) {
    const Earns how = HowItEarns(*region);
    if (how == Earns::PerPlace || how == Earns::FixedAndService) guests = Plus(guests, region->CurAccepNum());
  }
  return guests;
}

}  // namespace

RegionData::RegionData(const engine::Json& data, bool isActivity) : IsBuilded(true) {
  if (!data.is_object()) throw std::invalid_argument("a region must be a JSON object");
  RegionId = Text(data.at("i"));
  m_employeeType = Int(data.at("s"));
  m_dayEmployeeNum = Int(data.at("dc"));
  m_nightEmployeeNum = Int(data.at("nc"));
  m_buildFinishTime = Int(data.at("bt"));
  CalBuildTime();
  // No items exist yet, so ReadTables only fills the region's own fields; the ItemData
  // constructors look up their rows themselves.
  ReadTables();

  const engine::Json& items = data.at("F");
  if (!items.is_object()) {
    LogUtil_zelb::LogSocket("parse login items data error!!!");
    return;
  }
  // On an activity map the key is the facility id and the value its level; elsewhere the value is
  // an object with both.
  for (const auto& [id, item] : items.items())
    ItemDatas.push_back(isActivity ? ItemData(id, Int(item)) : ItemData(item));
}

void RegionData::ReadTables() {
  const Row row = AreaRow(*this);
  RegionName = row.Text("area_id");
  m_earnType = static_cast<RegionEarnType>(row.Int("earn_type"));
  m_earnTimeList = TimesOfDay(row.Text("earnTime"));
  m_shiftTimeList = TimesOfDay(row.Text("payTime"));
  CalCurWordType();
  // Rebuilding from id and level repeats the lookup of ItemId in the new tables.
  for (ItemData& item : ItemDatas) item = ItemData(item.Id, item.Level);
}

// Finish 1000 at server time 940 leaves 60; a finish of 0 stays 0.
void RegionData::CalBuildTime() {
  SurplusBuildTime = m_buildFinishTime;
  if (m_buildFinishTime > 0) SurplusBuildTime -= Player().ServerTime();
}

// The day shift begins at the first listed minute; before it the night shift of the day before still works.
WorkType RegionData::ShiftAt(int totalMinutes) const {
  // Fewer than two times mean day shift throughout. Otherwise the index of the next change tells
  // the shift: with 480 and 1200, minute 300 gives index 0, night; 480 and 600 give 1, day; 1300
  // reaches the end, night.
  if (m_shiftTimeList.size() < 2) return WorkType::daytime;
  const auto next = std::ranges::upper_bound(m_shiftTimeList, totalMinutes);
  const bool night = next == m_shiftTimeList.end() || (next - m_shiftTimeList.begin()) % 2 == 0;
  return night ? WorkType::night : WorkType::daytime;
}

void RegionData::CalCurWordType() { m_curWorkType = ShiftAt(Player().TotalMinutes()); }

bool RegionData::AddItem(const std::string& id, const std::string& itemId, int level) {
  auto item = std::ranges::find(ItemDatas, id, &ItemData::Id);
  const bool is_new = item == ItemDatas.end();
  if (is_new) item = ItemDatas.emplace(item);
  item->Id = id;
  item->ItemId = itemId;
  item->Level = level;
  return is_new;
}

void RegionData::UpdateEmloy(int dayNum, int nightNum) {
  m_dayEmployeeNum = dayNum;
  m_nightEmployeeNum = nightNum;
}

void RegionData::UpdateEmployNum(int addDay, int addNight) {
  UpdateEmloy(Plus(m_dayEmployeeNum, addDay), Plus(m_nightEmployeeNum, addNight));
}

int RegionData::CurEmployNum(WorkType workType) const {
  return workType == WorkType::night ? m_nightEmployeeNum : m_dayEmployeeNum;
}

int RegionData::CurAccepNum() const { return Times(m_dayEmployeeNum, AreaRow(*this).Int("customer_num")); }

// The minute must match a listed one exactly, so a minute that the caller skips earns nothing.
bool RegionData::CalEarn(int totalMinutes) const {
  const bool fixed_times = m_earnType == RegionEarnType::FixTime || m_earnType == RegionEarnType::Mixed;
  return fixed_times && std::ranges::count(m_earnTimeList, totalMinutes) > 0;
}

// workType is set even when the result is false. An unfinished region keeps its stored shift,
// which CheckBuildTime brings up to date once it is built.
bool RegionData::CalShift(int totalMinutes, WorkType& workType) {
  workType = ShiftAt(totalMinutes);
  return Built() && std::exchange(m_curWorkType, workType) != workType;
}

float RegionData::TotalIncome() const {
  if (!Built()) return 0;
  Profit profit;
  for (const ItemData& item : ItemDatas) profit.Add(Row("SceneAreaFacilityLevel", item.ItemId));
  const GlobalDataManater& player = Player();
  const std::shared_ptr<MapData> map = player.GetCurMapData();
  const Guests guests{.rooms = map->CurrentRoomNum,
                      .free = map->GuestPlaces(),
                      .at_tables = GuestsAtTables(*map),
                      .stay = Row("Scene", player.m_mapId).Float("time_limit"),
                      .per_place = Cost(cost::kVisitsPerPlace),
                      .per_free = Cost(cost::kVisitsPerFree),
                      .per_service = Cost(cost::kVisitsPerService)};
  return DayIncome(HowItEarns(*this), profit, CurAccepNum(), guests);
}

float RegionData::TotalPay() const {
  if (!Built()) return 0;
  const float wage = Row("SceneAreaStaffSpecies", m_employeeType).Float("settlement_price");
  return DayPay(AreaRow(*this).Int("staff_expense_cd"), wage, Plus(m_dayEmployeeNum, m_nightEmployeeNum));
}

int RegionData::TotalCapacity() const { return Built() ? AreaRow(*this).Int("gambler_num") : 0; }

// Call it once per finished build, since each posting adds the capacity again. While unfinished it
// only reports the time left, and only if unlock is set.
void RegionData::CheckBuildTime(bool unlock) {
  GlobalDataManater& player = Player();
  if (!Built()) {
    if (unlock) Fire("Msg_unlockRegionSuccess", {RegionName, SurplusBuildTime});
    return;
  }
  CalCurWordType();
  MapData& map = *player.GetCurMapData();
  // Capacity first: the income below reads the guest numbers that this changes.
  map.UpdateCapacity(*this, true);
  map.UpdateIncomeAndPay();
  Fire("Msg_unlockRegionSuccess", {RegionName, SurplusBuildTime});
  Fire("Msg_UpdateAIPoint", {RegionName});
  for (size_t i = 0; i < ItemDatas.size(); ++i) {
    const ItemData item = ItemDatas[i];  // receivers may change the list
    Fire("Msg_UpdateTaskProgress", {item.ItemId, item.Level});
  }
  Fire("Msg_UpdateTaskProgress", {RegionId, 1});
  player.CheckServerTutorial(RegionName);
}
