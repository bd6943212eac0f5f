#include "devtools/editor/layout_draft.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <set>
#include <stdexcept>

#include "frame/tables/row.h"
#include "world/layout/layout_text.h"
#include "world/map_rules.h"
#include "world/models/facility_rows.h"
#include "world/models/model_type.h"

using engine::Quat;
using engine::Vec3;

namespace {

constexpr const char* kOther = "other";  // lists what lies in no area
constexpr size_t kMostSteps = 100;
constexpr float kTableReach = 4;  // metres; a new chair belongs to the nearest table within
constexpr float kStorey = 1.5f;   // metres between a floor and what stands on it, at most

std::string PlaceText(Vec3 place) {
  const auto centimetres = [](float number) { return std::nearbyint(static_cast<double>(number) * 100) / 100 + 0.0; };
  return fmt::format("{:.15G},{:.15G},{:.15G}", centimetres(place.x), centimetres(place.y), centimetres(place.z));
}

std::string TurnText(Quat turn) {
  return fmt::format("{:.7G},{:.7G},{:.7G},{:.7G}", turn.x + 0.f, turn.y + 0.f, turn.z + 0.f, turn.w + 0.f);
}

std::string KeyOf(const LayoutDraft::Thing& thing) { return layout_text::RelationKey(thing.Place()); }

int KindOf(const LayoutDraft::Thing& thing) {
  return thing.waypoint ? 0 : Row("Model", thing.entry.ModelType).Int("type");
}

// Chairs and waypoints that may belong to a table.
bool Sociable(const LayoutDraft::Thing& thing) {
  if (thing.waypoint) return thing.Kind() == NPCPointType::StaffPoint || thing.Kind() == NPCPointType::WatchPoint;
  return KindOf(thing) == static_cast<int>(ModelType::Chair);
}

std::string_view Family(int model) { return map_rules::Family(Row("Model", model).Text("model")); }

}  // namespace

Vec3 LayoutDraft::Thing::Place() const { return layout_text::ToVector(entry.StartPosition); }
Quat LayoutDraft::Thing::Turned() const { return layout_text::ToRotation(entry.StartRotation); }
NPCPointType LayoutDraft::Thing::Kind() const {
  return static_cast<NPCPointType>(entry.ModelType - map_rules::kWaypoint);
}
bool LayoutDraft::Thing::IsTable() const { return KindOf(*this) == static_cast<int>(ModelType::Table); }

// --- in and out

LayoutDraft::LayoutDraft(MapInfo map) : frame_(std::move(map)) {
  std::set<std::string> names;
  for (RegionSaveInfo& area : frame_.SaveRegionInfo) {
    if (!names.insert(area.RegionName).second)
      throw std::invalid_argument("the area \"" + area.RegionName + "\" is there twice");
    Take(area, area.MapItemData, false);
    Take(area, area.MovePointData, true);
    area.MapItemData.clear();
    area.MovePointData.clear();
  }
  now_.areas = std::exchange(frame_.SaveRegionInfo, {});
  FindTables();
}

void LayoutDraft::Take(const RegionSaveInfo& area, const std::vector<ItemInfo>& entries, bool waypoints) {
  for (const ItemInfo& entry : entries) {
    int first = 0;
    for (size_t from = 0; from <= entry.StartPosition.size();) {
      const size_t end = waypoints ? std::min(entry.StartPosition.find('|', from), entry.StartPosition.size())
                                   : entry.StartPosition.size();
      Thing thing{.waypoint = waypoints, .first = first, .area = area.RegionName, .entry = entry};
      thing.entry.StartPosition = entry.StartPosition.substr(from, end - from);
      thing.Place(), thing.Turned();  // throw when they are none
      const int id = Add(std::move(thing));
      if (first == 0) first = id;
      from = end + 1;
    }
  }
}

void LayoutDraft::FindTables() {
  std::map<std::pair<std::string, std::string>, int> tables;
  for (const Thing& thing : now_.things)
    if (thing.IsTable()) tables.emplace(std::pair(thing.area, KeyOf(thing)), thing.id);
  for (Thing& thing : now_.things) {
    if (thing.entry.RelationID.empty()) continue;
    const auto table = tables.find({thing.area, thing.entry.RelationID});
    if (table != tables.end()) thing.table = table->second;
  }
}

MapInfo LayoutDraft::Record(const std::string& map_id) const {
  MapInfo map = frame_;
  map.SaveRegionInfo = now_.areas;
  if (!Area(kOther)) map.SaveRegionInfo.push_back({.RegionName = kOther, .RegionLevel = 1});
  std::map<std::string, RegionSaveInfo*> areas;
  for (RegionSaveInfo& area : map.SaveRegionInfo) {
    areas[area.RegionName] = &area;
    if (area.RegionName == kOther) continue;
    const Row row = Row::With("SceneArea", {{"scene_id", map_id}, {"area_id", area.RegionName}});
    area.Look = row.Text("open_type") == "1" && area.RegionName != "manager_area";
    area.ShowLevel = row.Int("show_level");
  }
  std::map<int, std::pair<std::string, size_t>> written;  // where each waypoint is
  for (const Thing& thing : now_.things) {
    RegionSaveInfo& area = *areas.at(thing.area);
    std::vector<ItemInfo>& list = thing.waypoint ? area.MovePointData : area.MapItemData;
    const auto first = written.find(thing.first);
    if (first != written.end() && first->second.first == thing.area) {
      list[first->second.second].StartPosition += "|" + thing.entry.StartPosition;
      continue;
    }
    if (thing.waypoint) written[thing.first ? thing.first : thing.id] = {thing.area, list.size()};
    list.push_back(thing.entry);
    if (const Thing* table = Find(thing.table)) list.back().RelationID = KeyOf(*table);
  }
  return map;
}

// --- questions

const LayoutDraft::Thing* LayoutDraft::Find(int id) const {
  const auto found = std::ranges::lower_bound(now_.things, id, {}, &Thing::id);
  return found != now_.things.end() && found->id == id ? &*found : nullptr;
}

const RegionSaveInfo* LayoutDraft::Area(const std::string& name) const {
  const auto found = std::ranges::find(now_.areas, name, &RegionSaveInfo::RegionName);
  return found == now_.areas.end() ? nullptr : &*found;
}

std::string LayoutDraft::AreaAt(Vec3 place) const {
  const int x = static_cast<int>(std::lround(place.x)), z = static_cast<int>(std::lround(place.z));
  for (const RegionSaveInfo& area : now_.areas)
    for (const AreaMeshData& cell : area.AreaMeshData)
      if (cell.x == x && cell.z == z && std::abs(static_cast<float>(cell.y) - place.y) < kStorey)
        return area.RegionName;
  return "";
}

std::vector<int> LayoutDraft::WithCompany(std::vector<int> things) const {
  const std::set<int> chosen(things.begin(), things.end());
  for (const Thing& thing : now_.things)
    if (chosen.contains(thing.table) && !chosen.contains(thing.id)) things.push_back(thing.id);
  return things;
}

std::vector<int> LayoutDraft::Entangled() const {
  std::set<int> with_company;
  for (const Thing& thing : now_.things) with_company.insert(thing.table);
  std::map<std::pair<std::string, std::string>, int> keys;
  std::vector<int> entangled;
  for (const Thing& thing : now_.things)
    if (with_company.contains(thing.id) && !keys.emplace(std::pair(thing.area, KeyOf(thing)), thing.id).second)
      entangled.push_back(thing.id);
  return entangled;
}

int LayoutDraft::NearestTable(Vec3 place) const {
  int nearest = 0;
  float best = kTableReach;
  for (const Thing& thing : now_.things) {
    if (!thing.IsTable()) continue;
    const float distance = glm::distance(thing.Place(), place);
    if (distance >= best) continue;
    best = distance;
    nearest = thing.id;
  }
  return nearest;
}

// --- steps

void LayoutDraft::Begin() {
  before_.push_back(now_);
  if (before_.size() > kMostSteps) before_.erase(before_.begin());
  after_.clear();
  now_.step = ++last_step_;
}

void LayoutDraft::Replace(MapInfo map) {
  LayoutDraft other(std::move(map));
  Begin();
  now_.areas = std::move(other.now_.areas);
  now_.things = std::move(other.now_.things);
  next_id_ = std::max(next_id_, other.next_id_);
}

bool LayoutDraft::Undo() {
  if (before_.empty()) return false;
  after_.push_back(std::exchange(now_, std::move(before_.back())));
  before_.pop_back();
  return true;
}

bool LayoutDraft::Redo() {
  if (after_.empty()) return false;
  before_.push_back(std::exchange(now_, std::move(after_.back())));
  after_.pop_back();
  return true;
}

// --- things

int LayoutDraft::Add(Thing thing) {
  thing.id = next_id_++;
  now_.things.push_back(std::move(thing));
  return now_.things.back().id;
}

void LayoutDraft::Move(int id, Vec3 place) {
  Thing* thing = At(id);
  if (!thing) return;
  thing->entry.StartPosition = PlaceText(place);
  const std::string area = thing->table ? At(thing->table)->area : AreaAt(place);
  if (area.empty() || area == thing->area) return;
  for (int one : WithCompany({id})) At(one)->area = At(one)->entry.RegionName = area;
}

void LayoutDraft::Turn(const std::vector<int>& things, float degrees) {
  const Quat turn = engine::FromEuler({0, degrees, 0});
  std::map<int, Vec3> pivots;
  for (int id : things) {
    const Thing* thing = Find(id);
    const bool with_table = thing->table && std::ranges::count(things, thing->table) > 0;
    pivots[id] = with_table ? Find(thing->table)->Place() : thing->Place();
  }
  for (const auto& [id, pivot] : pivots) {
    Thing& thing = *At(id);
    thing.entry.StartRotation = TurnText(turn * thing.Turned());
    if (thing.Place() != pivot) thing.entry.StartPosition = PlaceText(pivot + turn * (thing.Place() - pivot));
  }
}

std::vector<int> LayoutDraft::Copy(const std::vector<int>& things) {
  std::map<int, int> copies;
  std::vector<int> made;
  for (int id : things) {
    Thing copy = *Find(id);
    copy.first = 0;
    made.push_back(copies[id] = Add(std::move(copy)));
  }
  for (int id : made)
    if (const auto table = copies.find(At(id)->table); table != copies.end()) At(id)->table = table->second;
  return made;
}

void LayoutDraft::Remove(const std::vector<int>& things) {
  const std::set<int> gone(things.begin(), things.end());
  std::erase_if(now_.things, [&](const Thing& thing) { return gone.contains(thing.id); });
}

// The browser hands out last levels, to show how large things will be: these begin like a new one. Any other level is
// kept.
std::vector<int> LayoutDraft::AddItem(int item, Vec3 place) {
  const Row row("SceneAreaFacilityLevel", item);
  if (!Row("Model", row.Int("model_id"))) return {};
  const int list = row.Int("list_id"), level = row.Int("lv");
  const bool whole = LevelRow(list, level + 1).Int("model_id") == 0;
  const std::string area = AreaAt(place);
  Thing thing{
      .area = area.empty() ? kOther : area,
      .entry = {
          .ModelKeyID = list, .StartPosition = PlaceText(place), .StartRotation = "0,0,0,1", .StartScale = "1,1,1"}};
  thing.entry.RegionName = thing.area;
  const int id = Add(std::move(thing));
  const bool free = LevelRow(list, 1).Text("price") == "0";  // comes with the area
  SetLevel(id, !whole ? level : free ? 1 : 0);
  if (Sociable(*Find(id))) At(id)->table = NearestTable(place);
  if (At(id)->table) At(id)->area = At(id)->entry.RegionName = At(At(id)->table)->area;
  if (Find(id)->IsTable()) BringCompany(id);
  return WithCompany({id});
}

void LayoutDraft::BringCompany(int table) {
  const std::string_view family = Family(Find(table)->entry.ModelType);
  for (const Thing& other : now_.things) {
    if (other.id == table || !other.IsTable() || Family(other.entry.ModelType) != family) continue;
    std::vector<int> company = WithCompany({other.id});
    if (company.size() < 2) continue;
    company.erase(company.begin());
    const Vec3 from = other.Place(), to = Find(table)->Place();
    const Quat back = glm::inverse(other.Turned());
    for (int id : Copy(company)) {
      Thing& thing = *At(id);
      thing.table = table;
      thing.area = thing.entry.RegionName = Find(table)->area;
      thing.entry.StartRotation = TurnText(back * thing.Turned());
      thing.entry.StartPosition = PlaceText(to + back * (thing.Place() - from));
    }
    return;
  }
}

int LayoutDraft::AddWaypoint(NPCPointType kind, Vec3 place, const std::string& area) {
  const std::string there = area.empty() ? AreaAt(place) : area;
  Thing thing{.waypoint = true,
              .area = there.empty() ? kOther : there,
              .entry = {.ModelType = map_rules::kWaypoint + static_cast<int>(kind),
                        .ModelLevel = static_cast<int>(kind),
                        .StartPosition = PlaceText(place),
                        .StartRotation = "0,0,0,1",
                        .StartScale = "1,1,1"}};
  if (area.empty() && Sociable(thing)) thing.table = NearestTable(place);
  if (thing.table) thing.area = Find(thing.table)->area;
  thing.entry.RegionName = thing.area;
  return Add(std::move(thing));
}

void LayoutDraft::SetLevel(int id, int level) {
  ItemInfo& entry = At(id)->entry;
  const Row row = LevelRow(entry.ModelKeyID, std::max(level, 1));
  if (!row) return;
  entry.ItemID = row.Int("item_id");
  entry.ModelType = row.Int("model_id");
  entry.ModelLevel = level;
}

// --- areas

void LayoutDraft::AddArea(const std::string& name) {
  if (Area(name)) return;
  const auto other = std::ranges::find(now_.areas, kOther, &RegionSaveInfo::RegionName);
  now_.areas.insert(other, {.RegionName = name});
}

void LayoutDraft::SetPriority(const std::string& area, int level) { AreaOf(area)->RegionLevel = level; }

void LayoutDraft::Paint(const std::string& area, Cells where, int height, bool clear) {
  std::vector<AreaMeshData>& cells = AreaOf(area)->AreaMeshData;
  const auto [x0, x1] = std::minmax(where.x0, where.x1);
  const auto [z0, z1] = std::minmax(where.z0, where.z1);
  std::set<std::pair<int, int>> known;
  for (const AreaMeshData& cell : cells) known.emplace(cell.z, cell.x);
  if (clear)
    std::erase_if(
        cells, [&](const AreaMeshData& cell) { return cell.x >= x0 && cell.x <= x1 && cell.z >= z0 && cell.z <= z1; });
  for (int z = z0; z <= z1 && !clear; ++z)
    for (int x = x0; x <= x1; ++x)
      if (!known.contains({z, x})) cells.push_back({x, height, z, area});
}

void LayoutDraft::SetCells(const std::string& area, std::vector<AreaMeshData> cells) {
  AreaOf(area)->AreaMeshData = std::move(cells);
}
