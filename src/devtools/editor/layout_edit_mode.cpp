/*
 * Turns the pointer and the keys into edits of the editor's draft. CheckOperate runs each frame
 * and takes one branch: a carried new object follows the pointer, a press chooses, a held press
 * drags, a release lets go; after that come the tips and the keys. Edits go to the draft by
 * number, between a Begin that opens the step for undo and a Changed that tells the editor. Chosen
 * numbers can vanish with an undo or a deletion, so FollowDraft has to drop them before they are
 * looked up again.
 */
#include "devtools/editor/layout_edit_mode.h"

#include <algorithm>
#include <cmath>

#include "devtools/editor/controlll_manager.h"
#include "engine/drawing/mesh_renderer.h"
#include "engine/input/input.h"
#include "engine/ui.h"
#include "frame/copy.h"
#include "frame/tables/row.h"
#include "world/models/model_manager.h"

ENGINE_COMPONENT(LayoutEditMode);

using engine::Input;
using engine::Key;
using engine::Pointer;
namespace {

constexpr float kDragFrom = 6;   // pixels; less is a click
constexpr float kRaster = 0.5f;  // metres; things keep their lines while they are dragged
constexpr float kNudge = 0.05f;  // metres
constexpr float kTurn = 45;      // degrees
constexpr float kUsualYaw = 45;  // of the view
// Metres. Drag takes two floors for one up to this difference in height.
constexpr float kSameFloor = 0.6f;
constexpr float kTipAbove = 1;
constexpr const char* kMark = "LayoutMark";

// To the nearest line of the raster: 1.3 / 0.5 = 2.6, rounded 3, gives 1.5.
float Snap(float metres) { return std::round(metres / kRaster) * kRaster; }

// A frame on the floor, as large as the thing.
void Mark(const Ref<Object>& thing, bool marked) {
  const Ref<Object> old = thing->Find(kMark);
  if (!marked) return Destroy(old);
  const auto renderer = thing->GetInChildren<engine::MeshRenderer>();
  if (old || !renderer) return;
  const Ref<Object> mark = Copy(kMark, thing);
  // The lookup above goes by this name, so a thing that is marked again gets no second frame.
  mark->SetName(kMark);
  const engine::Bounds bounds = renderer->LocalBounds();
  // 0.3 m wider on each side. The bounds are local and the frame is a child, so it turns with the
  // thing.
  const Vec3 size = bounds.Size() + Vec3(0.6f, 0, 0.6f);
  mark->SetLocalPosition({bounds.Center().x, 0.16f, bounds.Center().z});
  mark->SetLocalScale({size.x, 1, size.z});
}

}  // namespace

ControlllManager& LayoutEditMode::Editor() const { return *ControlllManager::Instance; }

bool LayoutEditMode::Typing() {
  const Ref<Object> selected = Pointer::SelectedObject();
  return selected && selected->Get<engine::InputField>();
}

void LayoutEditMode::CheckOperate() {
  const bool on_map = !Pointer::OverInterface();
  // Comes first, so that a click while something is carried puts it down and doesn't choose what
  // lies below.
  if (carried_.object) {
    FollowPointer();
    if (Input::PointerUp() && on_map) PutDown();
  } else if (Input::PointerDown() && on_map) {
    Press();
  } else if (pressed_ && Input::PointerHeld()) {
    // Doesn't ask for on_map: a drag that began on the map goes on over the interface, and ends
    // there too.
    Drag();
  } else if (pressed_) {
    LetGo();
  }
  ShowTips(!Typing() && !Input::Ctrl() && Input::KeyHeld(Key::X));
  if (!Typing()) Keys();
}

// --- choosing

void LayoutEditMode::Choose(std::vector<int> things) {
  chosen_ = std::move(things);
  FollowDraft();
}

void LayoutEditMode::FollowDraft() {
  // Before anything else, because Turn, Drag and the others use the result of Find without asking
  // whether it is null.
  std::erase_if(chosen_, [&](int id) { return !Editor().draft.Find(id); });
  // Company is marked but not added to chosen_; whoever edits asks for it again.
  const std::vector<int> marked = Editor().draft.WithCompany(chosen_);
  for (const LayoutDraft::Thing& thing : Editor().draft.Things())
    if (const Ref<Object> object = Editor().scene.ObjectOf(thing.id))
      Mark(object, std::ranges::count(marked, thing.id) > 0);
}

void LayoutEditMode::Press() {
  const int thing = Editor().scene.ThingAt(Input::PointerPosition());
  const bool chosen = std::ranges::count(chosen_, thing) > 0;
  if (Input::Ctrl()) {
    std::vector<int> things = chosen_;
    if (chosen)
      std::erase(things, thing);
    else if (thing)
      things.push_back(thing);
    // With Ctrl a press only adds or takes away. pressed_ stays false, so no drag can follow.
    return Choose(std::move(things));
  }
  // A press on something chosen keeps the whole choice, so that several things can be dragged
  // together. A press on nothing clears it.
  if (!chosen) Choose(thing ? std::vector{thing} : std::vector<int>());
  pressed_ = thing != 0;
  pressed_on_ = thing;
  pressed_at_ = Input::PointerPosition();
}

// --- dragging

void LayoutEditMode::RememberPlaces() {
  places_.clear();
  raised_.clear();
  for (int id : Editor().draft.WithCompany(chosen_)) {
    const Vec3 place = Editor().draft.Find(id)->Place();
    places_[id] = place;
    // Without a floor below, the place counts as its own floor and this is 0.
    raised_[id] = place.y - Editor().scene.FloorUnder(place).value_or(place.y);
  }
}

// What has no floor there stays where it is.
void LayoutEditMode::MoveBy(Vec3 way) {
  // All goals are found before the first move, so one goal without a floor stops the whole group
  // and it keeps its shape. Goals start from places_, not from where things are now, so repeated
  // calls during a drag don't add up.
  std::map<int, Vec3> goals;
  for (const auto& [id, place] : places_) {
    Vec3 goal = place + way;
    const auto floor = Editor().scene.FloorUnder(goal);
    if (!floor) return;
    // The height of way only decides which floor is found. Something 0.4 above its old floor ends
    // at 2.4 on a floor at 2.
    goal.y = *floor + raised_[id];
    goals[id] = goal;
  }
  for (const auto& [id, goal] : goals) Editor().draft.Move(id, goal);
  Editor().Changed();
}

void LayoutEditMode::Drag() {
  const LayoutScene& scene = Editor().scene;
  const Vec2 pointer = Input::PointerPosition();
  if (!dragging_) {
    if (glm::distance(pointer, pressed_at_) < kDragFrom) return;
    dragging_ = true;
    // Once for each drag, when it passes the threshold: all later moves belong to this step, and a
    // mere click leaves none.
    Editor().draft.Begin();
    if (Input::KeyHeld(Key::LeftShift) || Input::KeyHeld(Key::RightShift)) {  // leaves copies behind
      const std::vector<int> company = Editor().draft.WithCompany(chosen_);
      const std::vector<int> copies = Editor().draft.Copy(company);
      std::vector<int> chosen;
      // The copies are dragged and the originals stay. Choice and pressed thing are translated by
      // position, so Copy must answer in the order it was asked, and company must contain every
      // chosen number.
      for (int id : chosen_) chosen.push_back(copies[std::ranges::find(company, id) - company.begin()]);
      pressed_on_ = copies[std::ranges::find(company, pressed_on_) - company.begin()];
      Editor().Changed();
      Choose(chosen);
    }
    RememberPlaces();
    // Taken where the press began, not where the pointer is now, so the pixels before the
    // threshold count as well. The plane is at the height of the pressed thing.
    grabbed_ = scene.OnHeight(pressed_at_, places_[pressed_on_].y);
  }
  // On the same floor as long as there is one below the pointer, else on the one that it points at.
  Vec3 now = scene.OnHeight(pointer, grabbed_.y);
  const auto floor = scene.FloorUnder(now);
  // grabbed_.y less raised_ is the floor at the start. If that was 2.0, a floor at 2.3 is still
  // the same one, while 2.7 sends the thing to whatever floor the pointer hits.
  if (!floor || std::abs(*floor - (grabbed_.y - raised_[pressed_on_])) > kSameFloor) {
    const auto other = scene.FloorAt(pointer);
    if (!other) return;
    now = *other;
  }
  const Vec3 way = now - grabbed_;
  // The way is rounded, not the place: from x = 1.2 a way of 0.7 becomes 0.5 and ends at 1.7.
  // Distances within the group and to the old raster stay as they were.
  MoveBy({Snap(way.x), way.y, Snap(way.z)});
}

// --- new things

void LayoutEditMode::Carry(Carried carried) {
  // Destroys what was carried until now, which would otherwise stay in the scene without an owner.
  PutAway();
  Choose({});
  carried_ = carried;
  FollowPointer();
}

void LayoutEditMode::CarryItem(int item) {
  const int model = Row("SceneAreaFacilityLevel", item).Int("model_id");
  // NewItem can return null. Then nothing counts as carried and CheckOperate goes on with
  // choosing.
  Carry({.item = item, .object = LayoutScene::NewItem(model, Editor().scene.Things())});
}

void LayoutEditMode::CarryWaypoint(NPCPointType kind) {
  Carry({.kind = kind, .object = LayoutScene::NewWaypoint(kind, Editor().scene.Things())});
}

void LayoutEditMode::PutAway() { Destroy(std::exchange(carried_, {}).object); }

void LayoutEditMode::FollowPointer() {
  if (!carried_.object) return;
  const auto floor = Editor().scene.FloorAt(Input::PointerPosition());
  // PutDown reads this flag: what is hidden can't be put down.
  carried_.object->SetActive(floor && !Pointer::OverInterface());
  if (!floor) return;
  const Vec3 place(Snap(floor->x), floor->y, Snap(floor->z));
  carried_.object->SetLocalPosition(place - ModelManager::GetMapShiftPos());
}

void LayoutEditMode::PutDown() {
  // Undoes the shift of FollowPointer, as the draft wants places of the layout.
  const Vec3 place = carried_.object->LocalPosition() + ModelManager::GetMapShiftPos();
  if (!carried_.object->Active()) return;
  LayoutDraft& draft = Editor().draft;
  draft.Begin();
  const std::vector<int> added =
      carried_.item ? draft.AddItem(carried_.item, place) : std::vector{draft.AddWaypoint(carried_.kind, place)};
  Editor().Changed();
  if (Input::KeyHeld(Key::LeftShift) || Input::KeyHeld(Key::RightShift)) return;  // one more
  PutAway();
  // Needs at least one number in added. Only the first is chosen; FollowDraft marks its company.
  Choose({added.front()});
}

// --- keys

void LayoutEditMode::Turn(float degrees) {
  // Before Begin, so that a key without a choice leaves no empty step to undo.
  if (chosen_.empty()) return;
  Editor().draft.Begin();
  Editor().draft.Turn(Editor().draft.WithCompany(chosen_), degrees);
  Editor().Changed();
}

void LayoutEditMode::Delete() {
  if (chosen_.empty()) return;
  Editor().draft.Begin();
  Editor().draft.Remove(Editor().draft.WithCompany(chosen_));
  Editor().Changed();
}

void LayoutEditMode::ChangeLevel(int by) {
  Editor().draft.Begin();
  for (int id : chosen_) {
    const LayoutDraft::Thing& thing = *Editor().draft.Find(id);
    const int most = Row("SceneAreaFacilityLevel", thing.entry.ItemID).Int("lv_max");
    // Stops at both ends: with lv_max 3, one more than 3 stays 3 and one less than 0 stays 0.
    if (!thing.waypoint) Editor().draft.SetLevel(id, std::clamp(thing.entry.ModelLevel + by, 0, most));
  }
  Editor().Changed();
}

void LayoutEditMode::ShowTips(bool shown) {
  // Tips that exist are the state: they are made once when X goes down and removed when it is let
  // go, and don't follow moves in between.
  if (shown == !tips_.empty()) return;
  for (const Ref<Object>& tip : std::exchange(tips_, {})) Destroy(tip);
  if (!shown) return;
  const auto put = [&](int thing, TipsType kind) {
    const Ref<Object> below = Editor().scene.ObjectOf(thing), tip = ModelManager::CreatTipsModel(kind);
    if (!below || !tip) return;
    const auto body = below->GetInChildren<engine::MeshRenderer>();
    const float top = body ? body->WorldBounds().max.y : below->Position().y;
    tip->SetPosition({below->Position().x, top + kTipAbove, below->Position().z});
    tips_.push_back(tip);
  };
  for (int thing : chosen_) put(thing, TipsType::Hire);
  // The first thing listed in this area gets its tip whether it is chosen or not.
  const auto oxygen = std::ranges::find(Editor().draft.Things(), "oxygen_room", &LayoutDraft::Thing::area);
  if (oxygen != Editor().draft.Things().end()) put(oxygen->id, TipsType::Build);
}

void LayoutEditMode::Nudge() {
  struct Way {
    Key key;
    Vec3 way;
  };
  // Diagonals, because that view is turned by 45 degrees. W and D together give (2, 0, 0), which
  // is 0.1 m along x.
  static constexpr Way ways[] = {
      {Key::W, {1, 0, 1}}, {Key::S, {-1, 0, -1}}, {Key::A, {-1, 0, 1}}, {Key::D, {1, 0, -1}}};  // of the usual view
  Vec3 way(0);
  bool first = false;
  for (const Way& one : ways) {
    if (Input::KeyTyped(one.key)) way += one.way * kNudge;
    first = first || Input::KeyDown(one.key);
  }
  if (way == Vec3(0) || chosen_.empty()) return;
  // Only a key that has just gone down opens a step; what is typed while it is held joins that
  // step.
  if (first) Editor().draft.Begin();
  // Afresh each time, since MoveBy starts from places_ and those of the last move are out of date.
  RememberPlaces();
  const float turned = engine::Camera::Main()->object()->Euler().y - kUsualYaw;
  MoveBy(engine::FromEuler({0, turned, 0}) * way);
}

void LayoutEditMode::Keys() {
  // Ctrl belongs to other commands, and a key during a press would mix its own step into the drag.
  if (Input::Ctrl() || pressed_) return;
  // One press for one thing: what is carried goes first, and the choice is cleared only when the
  // hands are empty.
  if (Input::KeyDown(Key::Escape)) carried_.object ? PutAway() : Choose({});
  if (Input::KeyDown(Key::Delete)) Delete();
  if (Input::KeyDown(Key::Left)) Turn(-kTurn);
  if (Input::KeyDown(Key::Right)) Turn(kTurn);
  if (Input::KeyDown(Key::Z) || Input::KeyDown(Key::V)) {
    // Only the view changes, not the draft, so there is no Begin. The new model appears when the
    // scene follows the draft again.
    for (int id : chosen_) Editor().scene.ShowHigher(id, Input::KeyDown(Key::Z) ? 1 : -1);
    Editor().Changed();
  }
  Nudge();
}
