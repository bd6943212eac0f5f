/*
 * Lets the user paint areas on the map and shows them as flat coloured strips. OnFrame follows the
 * pointer: Press starts a rectangle or chooses an area, Fill redoes the rectangle for each new
 * cell, and the release may add waypoints. The cells live in the shared LayoutDraft; edits made
 * here change it between Begin and the manager's Changed. SelectMeshsRender throws the shown
 * meshes away and builds them from the draft. SaveRegion and TakeOver carry the areas to and from
 * SaveMeshData.
 */
#include "devtools/regions/draw_mesh_main.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>

#include "devtools/editor/controlll_manager.h"
#include "devtools/editor/read_resources.h"
#include "devtools/editor/stage_files.h"
#include "engine/drawing/mesh_renderer.h"
#include "engine/input/input.h"
#include "engine/ui/pointer.h"
#include "frame/tables/extension_string.h"
#include "frame/tables/localization_manager.h"
#include "player/global_data_manater.h"
#include "world/models/model_manager.h"

ENGINE_COMPONENT(DrawMeshMain);

using engine::Input;
using engine::Shape;

namespace {

constexpr float kAboveFloor = 0.12f;  // metres, over all that is painted on it
constexpr float kCell = 0.92f;        // of a metre; a little of the floor shows between them
constexpr float kClear = 0.6f;
constexpr int kFirstKinds = 6;  // of NPCPointType

LayoutDraft& Draft() { return ControlllManager::Instance->draft; }

// Cells side by side are one strip, but for the area that is painted.
std::vector<Shape> Strips(const std::vector<AreaMeshData>& cells, Color color, bool single) {
  std::map<int, std::vector<int>> rows;
  for (const AreaMeshData& cell : cells) rows[cell.z].push_back(cell.x);
  // Needs at least one cell, so SelectMeshsRender skips empty areas. The floor under the first
  // cell sets the height of all strips; where none is found, the cell's own y does.
  const Vec3 first_cell(cells[0].x, cells[0].y, cells[0].z);
  const float floor = ControlllManager::Instance->scene.FloorUnder(first_cell).value_or(first_cell.y);
  std::vector<Shape> strips;
  for (auto& [row, columns] : rows) {
    std::ranges::sort(columns);
    // Columns 3, 4, 5, 8 give two strips: 3 to 5, with centre 4 and width 2.92, and 8 alone. A
    // difference of 0 joins as well, so a doubled cell adds no strip.
    for (size_t from = 0, to = 1; from < columns.size(); from = to, ++to) {
      while (!single && to < columns.size() && columns[to] - columns[to - 1] <= 1) ++to;
      const auto first = static_cast<float>(columns[from]), last = static_cast<float>(columns[to - 1]);
      Shape& strip = strips.emplace_back();
      strip.at = {(first + last) / 2, floor + kAboveFloor, row};
      strip.size = {last - first + kCell, 0.02f, kCell};
      strip.color = color;
      strip.alpha = kClear;
      strip.glow = 0.4f;
    }
  }
  return strips;
}

}  // namespace

Color DrawMeshMain::CreateColor(int index) {
  // Keeps the lowest eight bits, so sums below 0 or above 255 wrap round instead of being cut off.
  // Index 2 has red 100 - 172 = -72, which becomes 184.
  const auto part = [](int number) { return static_cast<float>(number & 255) / 255; };
  if (index < 4) return {part(100 - 86 * index), part(100 + 45 * index), part(100 + 20 * index), 1};
  if (index < 8) return {part(10), part(24 + 50 * index), part(33 * index - 1), 1};
  return {part(60 * index), part(115 * index - 36), part(35 * index - 36), 1};
}

void DrawMeshMain::SelectMeshsRender() {
  // The list is emptied before the objects go, so it never holds destroyed ones.
  for (Ref<Object> area : std::exchange(shown_, {})) Destroy(area);
  // Press and CreatMovePoint use the chosen area without a null check, so a name that the draft no
  // longer knows must not stay chosen.
  if (!Draft().Area(saveName)) {  // it was taken back
    saveName.clear();
    painting_ = false;
  }
  // Nothing is built while hidden; OnEnable calls again.
  if (!ActiveInScene()) return;
  int index = 0;
  for (const RegionSaveInfo& area : Draft().Areas()) {
    const bool chosen = area.RegionName == saveName;
    // Empty areas use up a number too, so the colours agree with the list in UIDrawMesh, which
    // counts all areas.
    Color color = CreateColor(index++);
    if (chosen) color = {0.95f, 0.25f, 0.2f, 1};
    if (area.AreaMeshData.empty()) continue;
    const Ref<Object> shown = shown_.emplace_back(engine::NewObject(area.RegionName, object()));
    // Cells are in map coordinates, so the shift of the map is taken off. The chosen area lies
    // 0.03 higher, above any neighbour at the same height.
    shown->SetPosition(-ModelManager::GetMapShiftPos() + Vec3(0, chosen ? 0.03f : 0, 0));
    shown->Add<engine::MeshRenderer>()->SetMesh(
        std::make_shared<engine::Mesh>(area.RegionName, Strips(area.AreaMeshData, color, chosen)));
  }
}

// --- painting

bool DrawMeshMain::CellAt(Vec2 screen, Cell& cell) const {
  const auto floor = ControlllManager::Instance->scene.FloorAt(screen);
  if (!floor) return false;
  // x and z go to the nearest whole metre: 2.4 to 2, -1.6 to -2. The height is cut down to whole
  // metres, but rounded to hundredths first, so 2.999 becomes 3 while 2.97 becomes 2.
  cell = {static_cast<int>(std::lround(floor->x)), static_cast<int>(std::lround(floor->z)),
          static_cast<int>(std::round(floor->y * 100) / 100)};
  return true;
}

void DrawMeshMain::OnFrame() {
  if (Input::PointerDown() && !engine::Pointer::OverInterface()) Press();
  // The release is handled before the fill, so the frame in which the button goes up adds no cell.
  // The interface is only checked at the press; a drag may pass over it.
  if (painting_ && !Input::PointerHeld()) {
    painting_ = false;
    CreatMovePoint();
  }
  Cell cell{};
  if (painting_ && CellAt(Input::PointerPosition(), cell) && (cell.x != last_.x || cell.z != last_.z)) Fill(cell);
}

// Without a chosen area a press chooses the one that lies there.
void DrawMeshMain::Press() {
  Cell cell{};
  if (!CellAt(Input::PointerPosition(), cell)) return;
  if (saveName.empty()) {
    return Choose(Draft().AreaAt(Vec3(cell.x, cell.height, cell.z)));
  }
  painting_ = true;
  clears_ = Input::Ctrl();
  from_ = cell;
  // Called here and not in Fill, which runs many times in one drag. The cells are copied before
  // the first Fill, as the base for all of them.
  Draft().Begin();
  before_ = Draft().Area(saveName)->AreaMeshData;
  Fill(cell);
}

void DrawMeshMain::Fill(const Cell& to) {
  last_ = to;
  const int height = before_.empty() ? from_.height : before_[0].y;
  // Each step starts again from the cells before the press, so a shrinking rectangle gives back
  // what it covered. Dragging from x 2 to 5 and back to 4 leaves column 5 as it was. The height is
  // that of the area's first cell, or of the pressed one if the area was empty.
  Draft().SetCells(saveName, before_);
  Draft().Paint(saveName, {from_.x, from_.z, to.x, to.z}, height, clears_);
  ControlllManager::Instance->Changed();
}

// An area without waypoints gets one of each of the first kinds, to be moved to their places.
void DrawMeshMain::CreatMovePoint() {
  const LayoutScene& scene = ControlllManager::Instance->scene;
  const std::vector<AreaMeshData> cells = Draft().Area(saveName)->AreaMeshData;
  // Anything that stands in the area counts, facilities and tables too, so a single one is enough
  // to add no waypoints.
  if (std::ranges::count(Draft().Things(), saveName, &LayoutDraft::Thing::area) > 0) return;
  // Kind 1 goes on the first cell, kind 2 on the second: an area of four cells gets kinds 1 to 4,
  // an empty one none.
  for (int kind = 1; kind <= kFirstKinds && kind <= static_cast<int>(cells.size()); ++kind) {
    const AreaMeshData& cell = cells[kind - 1];
    Vec3 place(cell.x, cell.y, cell.z);
    place.y = scene.FloorUnder(place).value_or(place.y);
    Draft().AddWaypoint(static_cast<NPCPointType>(kind), place, saveName);
  }
  ControlllManager::Instance->Changed();
}

void DrawMeshMain::Choose(const std::string& area) {
  saveName = area;
  SelectMeshsRender();
  std::string things;
  for (const LayoutDraft::Thing& thing : Draft().Things())
    if (!thing.waypoint && !thing.table && thing.area == area)
      things += fmt::format("  {} {}", ReadResources::NameOf(thing), thing.entry.ModelLevel);
  // The list names facilities with their levels; with none, as a rule also for the empty name of
  // CancelSelect, the help text is said.
  ControlllManager::Instance->Say(things.empty() ? UIText("EditorAreasHelp") : ReadResources::Words(area) + things);
}

void DrawMeshMain::Clear() {
  if (saveName.empty()) return;
  Draft().Begin();
  Draft().SetCells(saveName, {});
  ControlllManager::Instance->Changed();
}

void DrawMeshMain::AddRegion() {
  const std::string name(enum_names::Trim(newName));
  if (name.empty()) return;
  // A name that exists is only chosen, without touching the draft. Blanks around it don't count,
  // so " bar " finds "bar".
  if (!Draft().Area(name)) {
    Draft().Begin();
    Draft().AddArea(name);
  }
  saveName = name;
  ControlllManager::Instance->Changed();
}

// --- files

void DrawMeshMain::SaveRegion() {
  SaveMeshData drawn{.mapId = Player().m_mapId, .parentVec = taken_.parentVec};
  for (const RegionSaveInfo& area : Draft().Areas()) {
    if (area.AreaMeshData.empty()) continue;
    // The draft doesn't hold isRule, so it comes from the data last taken over, matched by name.
    // An area that isn't there counts as regular, and the test for end must come first.
    const auto taken = std::ranges::find(taken_.meshDataList, area.RegionName, &MeshData::saveName);
    const bool regular = taken == taken_.meshDataList.end() || taken->isRule;
    drawn.meshDataList.push_back({area.RegionName, std::to_string(area.RegionLevel), regular, area.AreaMeshData});
  }
  // A failed save becomes a line in the editor and goes no further; the draft isn't changed either
  // way.
  try {
    stage_files::Save(drawn.mapId, drawn);
    ControlllManager::Instance->Say(
        fmt::format(fmt::runtime(UIText("EditorAreasSaved")), stage_files::Shown(drawn.mapId)));
  } catch (const std::exception& error) {
    ControlllManager::Instance->Say(fmt::format(fmt::runtime(UIText("EditorAreasNotSaved")), error.what()));
  }
}

void DrawMeshMain::TakeOver(const SaveMeshData& drawn) {
  Draft().Begin();
  // Kept for SaveRegion, which needs parentVec and isRule from it. Areas of the draft that the
  // data doesn't name stay as they are.
  taken_ = drawn;
  for (const MeshData& area : drawn.meshDataList) {
    Draft().AddArea(area.saveName);
    Draft().SetPriority(area.saveName, ToInt(area.levelId));
    Draft().SetCells(area.saveName, area.areaMeshData);
  }
}
