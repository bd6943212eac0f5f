/*
 * Keeps one map's money, capacity, staff and achievement state in step with what the server
 * reports. The constructor parses a whole map, and later changes come through the Add and Update
 * methods, which pass them to a RegionData or the achievement group and recompute totals where
 * needed. Capacity must be current before income is, because a region's income reads the guest
 * numbers of the player's current map. Achievement progress lives in AchieveDataDic, from which
 * the current group is built and refreshed.
 */
#include "player/map_data.h"

#include <algorithm>

#include "engine/log.h"
#include "frame/buses/msg_dispatcher.h"
#include "frame/log_util_zelb.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/row.h"
#include "net/json_text.h"
#include "net/whole.h"
#include "player/achieve_group_data.h"
#include "player/activity_data.h"
#include "player/card_collection.h"
#include "player/global_data_manater.h"
#include "player/region_data.h"
#include "rules/area_group.h"
#include "rules/day_income.h"
#include "rules/pack_income.h"

using JsonText::Int;
using JsonText::Real;
using JsonText::Text;

namespace {

// A missing or non-object V gives an empty map, so no progress rather than an error.
AchieveGroupData::Values AchieveValues(const engine::Json& data) {
  AchieveGroupData::Values values;
  const auto found = data.find("V");
  if (found == data.end() || !found->is_object()) return values;
  for (const auto& [target, value] : found->items()) values[target] = Int(value);
  return values;
}

}  // namespace

MapData::MapData() = default;
MapData::~MapData() = default;

// Leaves the income totals at 0: RegionData::TotalIncome reads guest numbers from the player's
// current map, which need not be this one yet. A later ReadTables or UpdateIncomeAndPay fills
// them.
MapData::MapData(const Json& data) : IsUnLock(true) {
  if (!data.is_object()) throw std::invalid_argument("a map must be a JSON object");
  // Key a marks an activity map. The flag must be set before the regions are read, as it decides
  // the form of their items, and it skips the prosperity and star keys.
  if (data.contains("a")) {
    Player().Activity->ReadMap(data);
    IsActivityScene = true;
    ActivityID = Int(data["a"]);
  }
  MapId = Text(data.at("i"));
  CashNum = Real(data.at("g"));
  OxygenNum = Int(data.at("o"));
  MaxOxygenNum = Int(data.at("mo"));
  if (!IsActivityScene) {
    ProsperityNum = ProsperityAddNum = Real(data.at("p"));
    StarNum = Int(data.at("s"));
    UpdateStarRewards(data.at("sr"));
  }
  ChestGoldNum = Int(data.at("gb"));
  LeftTime = Int(data.at("t"));
  if (const Json& buffs = data.at("B"); buffs.is_object() && buffs.contains("1"))
    ADDoubleBuffData = BuffData("1", Int(buffs["1"]));
  if (const Json& finished = data.at("tf"); finished.is_array()) FinishTasks = JsonText::Texts(finished);

  const Json& regions = data.at("A");
  // Regions of the wrong type leave the map empty of them, whereas a missing key A throws.
  if (!regions.is_object()) {
    LogUtil_zelb::LogSocket("parse login regions data error!!!");
    return;
  }
  for (const Json& region : regions) {
    RegionDatas.push_back(std::make_shared<RegionData>(region, IsActivityScene));
    UpdateCapacity(*RegionDatas.back(), false);
  }
}

// Regions go first, since the recount checks their names for private rooms, and income then needs
// the recounted guests and rooms.
void MapData::ReadTables() {
  for (const auto& region : RegionDatas) region->ReadTables();
  RecountCapacity();
  UpdateIncomeAndPay();
  UpdateAchieveGroups(Player().FinishAchieveGroups);
}

void MapData::TakeOfflineReport(const MapData& other) {
  IsShowOffline = other.IsShowOffline;
  OfflineCashNum = other.OfflineCashNum;
  OfflinePay = other.OfflinePay;
  LeftTime = other.LeftTime;
  OfflineTimeHour = other.OfflineTimeHour;
  OfflineTimeMinute = other.OfflineTimeMinute;
  OfflineTimeSecond = other.OfflineTimeSecond;
  OfflinePaidSeconds = other.OfflinePaidSeconds;
  OfflineUnemployDatas = other.OfflineUnemployDatas;
}

void MapData::ClearTempCash() {
  CashNum += TempCash;
  TempCash = 0;
}

void MapData::UpdateStarRewards(const Json& list) {
  if (!list.is_array()) throw std::invalid_argument("star rewards must be a list");
  FinishedStarRewards = JsonText::Ints(list);
  for (int reward : FinishedStarRewards) engine::LogInfo("starRewards:{}", reward);
}

// The brackets are cut off before splitting: [1,2] becomes 1,2 and then the numbers 1 and 2.
// Shorter than two characters means no rewards.
void MapData::UpdateStarRewards(const std::string& text) {
  FinishedStarRewards.clear();
  if (text.size() < 2) return;
  for (const std::string& reward : ToStrArray2(text.substr(1, text.size() - 2), ',')) {
    FinishedStarRewards.push_back(ToInt(reward));
    engine::LogInfo("starRewards:{}", FinishedStarRewards.back());
  }
}

int MapData::OfflineSeconds() const { return Minus(Player().GetCurServerTimeStamp(), LeftTime); }

std::shared_ptr<RegionData> MapData::Region(std::string_view regionId) const {
  const auto found = std::ranges::find(RegionDatas, regionId, &RegionData::RegionId);
  return found == RegionDatas.end() ? nullptr : *found;
}

// A known id is swapped in place and nothing is recomputed. Capacity is left alone in both cases;
// RegionData::CheckBuildTime adds it when the region is built.
void MapData::AddRegion(const std::shared_ptr<RegionData>& region) {
  const auto held = std::ranges::find(RegionDatas, region->RegionId, &RegionData::RegionId);
  if (held != RegionDatas.end()) {
    *held = region;
    return;
  }
  RegionDatas.push_back(region);
  UpdateIncomeAndPay();
  if (Player().IsFirstMap() && RegionDatas.size() == 7) Fire("Msg_TutorialBuildTwice");
}

void MapData::AddItem(std::string_view regionId, const ItemData& item) {
  const std::shared_ptr<RegionData> region = Region(regionId);
  if (!region) return;
  region->AddItem(item.Id, item.ItemId, item.Level);
  UpdateIncomeAndPay();
}

// Adds the region on top of the totals, so calling it twice for one region counts it twice;
// RecountCapacity starts from 0 instead. With post false, IsNewUnlock stays set for the next
// posting call.
void MapData::UpdateCapacity(const RegionData& region, bool post) {
  if (!region.Built()) return;
  const std::string& name = region.RegionName;
  CurrentCapacity = Plus(CurrentCapacity, region.TotalCapacity());
  if (IsOf(AreaGroup::PrivateRoom, name)) ++CurrentRoomNum;
  if (!post) return;
  engine::LogInfo("isNewMap；{}", IsNewUnlock ? "True" : "False");
  Fire("Msg_UpdateCurrentCapacity", {GuestPlaces(), IsNewUnlock});
  Fire("Msg_UpdateTotalRoomNum", {CurrentRoomNum});
  IsNewUnlock = false;
}

int MapData::GuestPlaces() const { return Minus(CurrentCapacity, Times(kSeatsOfARoom, CurrentRoomNum)); }
int MapData::FreeOxygen() const { return Minus(MaxOxygenNum, OxygenNum); }

// A region left out through without can be added afterwards by UpdateCapacity and is then counted
// once.
void MapData::RecountCapacity(const RegionData* without) {
  CurrentCapacity = CurrentRoomNum = 0;
  for (const auto& region : RegionDatas)
    if (region.get() != without) UpdateCapacity(*region, false);
}

float MapData::IncomeOf(const RegionData& region) const {
  // Packs multiply income in activity maps only; elsewhere the factor 1 changes nothing.
  const float packs = IsActivityScene ? PackIncome(Player().Activity->ShopBuyList.value_or(std::vector<int>()),
                                                   [](int pack) { return Row("RechargeGoogle", pack); })
                                      : 1;
  return packs * Player().Cards->GetCardValue(region.RegionId, region.TotalIncome(), MapId,
                                              {CardEffect::Income, CardEffect::AreaIncome});
}

// Pay counts for each region, but income of a showType other than 1, 2 or 3 lands in the local
// other and stays out of TotalIncome: park 100, gamble 200 and other 50 give 300.
void MapData::UpdateIncomeAndPay() {
  float other = GambleIncome = ServiceIncome = ParkIncome = EmployeePay = 0;
  for (const auto& region : RegionDatas) {
    EmployeePay += region->TotalPay();
    const int kind = Row("SceneArea", region->RegionId).Int("showType");
    (kind == 1 ? ParkIncome : kind == 2 ? GambleIncome : kind == 3 ? ServiceIncome : other) += IncomeOf(*region);
  }
  TotalIncome = GambleIncome + ServiceIncome + ParkIncome;
}

// Sets the staff numbers, while UpdateEmployNum adds to them. Both recompute the whole map,
// because guests at one region's tables enter the income calculation of other regions.
void MapData::UpdateEmploy(std::string_view regionId, int dayNum, int nightNum) {
  const std::shared_ptr<RegionData> region = Region(regionId);
  if (!region) return;
  region->UpdateEmloy(dayNum, nightNum);
  UpdateIncomeAndPay();
}

void MapData::UpdateEmployNum(std::string_view regionId, int addDay, int addNight) {
  const std::shared_ptr<RegionData> region = Region(regionId);
  if (!region) return;
  region->UpdateEmployNum(addDay, addNight);
  UpdateIncomeAndPay();
}

int MapData::CurEmployNum(std::string_view areaName, WorkType workType) const {
  const auto found = std::ranges::find(RegionDatas, areaName, &RegionData::RegionName);
  return found == RegionDatas.end() ? 0 : (*found)->CurEmployNum(workType);
}

int MapData::TotalEmployNum() const {
  int total = 0;
  for (const auto& region : RegionDatas)
    total = Plus(total, Plus(region->m_dayEmployeeNum, region->m_nightEmployeeNum));
  return total;
}

namespace {

// The first group of the map that is not finished; when all are, the last one, marked as such.
std::shared_ptr<AchieveGroupData> NextGroup(const MapData& map, const std::vector<int>& finishedGroups,
                                            const std::vector<int>& finishedSub) {
  // Stays 1 when the map has no groups in the table.
  int last = 1;
  for (const Row& row : Rows("AchievementGroup", "scene_id", map.MapId)) {
    last = ToInt(row.Id());
    if (!std::ranges::count(finishedGroups, last))
      return std::make_shared<AchieveGroupData>(map.AchieveDataDic, last, finishedSub);
  }
  auto group = std::make_shared<AchieveGroupData>(map.AchieveDataDic, last, finishedSub);
  group->IsFinished = true;
  return group;
}

}  // namespace

// Makes a group without progress if none has been set. The reference holds only until
// InitAchieveGroup or UpdateAchieveGroups replaces the group.
AchieveGroupData& MapData::CurAchieveGroup() {
  if (!cur_achieve_group_) {
    const Row first = Row::With("AchievementGroup", {{"scene_id", MapId}});
    cur_achieve_group_ = std::make_shared<AchieveGroupData>(AchieveGroupData::Values(), first ? ToInt(first.Id()) : 1,
                                                            std::vector<int>());
  }
  return *cur_achieve_group_;
}

void MapData::InitAchieveGroup(const Json& data, const std::vector<int>& finishedGroups,
                               const std::vector<int>& finishedSub) {
  // Must come before NextGroup, which builds the group from this progress.
  AchieveDataDic = data.is_null() ? AchieveGroupData::Values() : AchieveValues(data);
  cur_achieve_group_ = NextGroup(*this, finishedGroups, finishedSub);
}

void MapData::UpdateAchieveGroups(const std::vector<int>& finishedGroups) {
  cur_achieve_group_ = NextGroup(*this, finishedGroups, Player().FinishSubAchieves);
  engine::LogInfo("{}", cur_achieve_group_->IsFinished ? "CurAchieveGroup2" : "CurAchieveGroup0");
  Fire("Msg_FinishAchieveGroup");
}

void MapData::UpdateFinishSubAchieve(const std::vector<int>& finishedSub) { CurAchieveGroup().Update(finishedSub); }

// The new values replace the old ones altogether, and the group has them before receivers of the
// message look.
void MapData::UpdateAchieveData(const Json& data) {
  AchieveDataDic = AchieveValues(data);
  CurAchieveGroup().Update(AchieveDataDic);
  Fire("Msg_UpdateAchieveData");
}
