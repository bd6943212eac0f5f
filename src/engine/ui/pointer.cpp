/*
 * Turns the state of fingers, mouse and keys into calls on the PointerTargets of the widgets in
 * DrawList. DispatchPointer drives it: Follow takes each pointer through Begin, Move and End,
 * while a Press remembers who gets the click and who the drag. The wheel goes to what lies under
 * the pointer, the keys to the selected object. Handlers may change the scene at any point, so
 * targets are tested again right before a call. What a pointer hit is noted in over until the next
 * dispatch, so OverInterface still answers yes after a click has closed the widget.
 */
#include "engine/ui/pointer.h"

#include <algorithm>

#include "engine/input/input.h"
#include "engine/input/input_state.h"
#include "engine/ui/draw_list.h"
#include "engine/ui/pointer_target.h"

namespace engine {

namespace {

constexpr float kDragPixels = 10;

using Handler = void (PointerTarget::*)(const PointerEvent&);
using Wish = bool (PointerTarget::*)() const;

// A finger or the left button from going down to coming up.
struct Press {
  int finger;
  Vec2 start, last;
  Ref<Object> pressed;  // who gets the click
  Ref<Object> dragged;  // who gets the drag
  bool dragging = false, outside = false;
};

struct Over {
  int finger;
  bool interface;
};

std::vector<Press> presses;
std::vector<Over> over;  // as far as known in this frame
Ref<Object> selected;

bool Hits(const DrawItem& item, Vec2 screen) {
  // clip and hole are in pixels like the point itself; only area is in the widget's own units and
  // needs the point turned back through place.
  return item.takes_taps && item.clip.Contains(screen) && !item.hole.Contains(screen) &&
         item.area.Contains(item.place.In(screen));
}

Ref<Object> Foremost(Vec2 screen) {
  const std::vector<DrawItem>& items = DrawList();
  // The list runs from back to front, so the first hit from its end is the one in front.
  const auto hit = std::find_if(items.rbegin(), items.rend(), [&](const DrawItem& item) { return Hits(item, screen); });
  return hit == items.rend() ? nullptr : hit->object;
}

// A handler called just before may have destroyed the target or switched it off.
bool Wants(Ref<PointerTarget> target, Wish wish) { return target && target->ActiveInScene() && (*target.*wish)(); }

// This object or the next one around it that has a target with that wish.
Ref<Object> Nearest(Ref<Object> object, Wish wish) {
  for (; object; object = object->Parent())
    for (Ref<PointerTarget> target : object->GetAll<PointerTarget>())
      if (Wants(target, wish)) return object;
  return nullptr;
}

template <class Call>
void Tell(Ref<Object> object, Wish wish, Call call) {
  if (!object) return;
  // Taken before the calls, as a handler may destroy the object whose path the guard reports.
  const std::string path = object->Path();
  for (Ref<PointerTarget> target : object->GetAll<PointerTarget>())
    if (Wants(target, wish)) Guard([&] { return path + " pointer"; }, [&] { call(*target); });
}

void Tell(Ref<Object> object, Wish wish, Handler handler, const PointerEvent& event) {
  Tell(object, wish, [&](PointerTarget& target) { (target.*handler)(event); });
}

constexpr Wish kPress = &PointerTarget::WantsPress, kDrag = &PointerTarget::WantsDrag;

void Begin(const PointerNow& now, Ref<Object> hit) {
  // A finger that goes down again while its old press is still listed starts over; Follow looks
  // presses up by finger and must find one.
  std::erase_if(presses, [&](const Press& one) { return one.finger == now.finger; });
  Press press{now.finger, now.position, now.position, Nearest(hit, kPress), Nearest(hit, kDrag)};
  presses.push_back(press);
  // A press on nothing selectable passes null and so takes the selection away. The old and new
  // owners hear of it before OnPointerDown.
  Pointer::Select(Nearest(hit, &PointerTarget::Selectable));
  Tell(press.pressed, kPress, &PointerTarget::OnPointerDown, {now.finger, now.position});
}

void Move(Press& press, const PointerNow& now, Ref<Object> hit) {
  const PointerEvent event{now.finger, now.position, now.position - press.last};
  press.last = now.position;
  if (press.pressed) {
    // The exit is told once for each time the pointer leaves; coming back clears outside, so that
    // the next leaving counts again.
    const bool outside = Nearest(hit, kPress) != press.pressed;
    if (outside && !press.outside) Tell(press.pressed, kPress, &PointerTarget::OnPointerExit, event);
    press.outside = outside;
  }
  // The distance is taken from where the press began, so a slow drag adds up: (6, 8) away is
  // exactly 10 and not yet enough, (7, 8) is. If another object takes the drag, such as a list
  // around a button, the pressed one gets its up now and is forgotten, so no click follows. An
  // object that is both keeps its press.
  if (!press.dragging && press.dragged && glm::distance(now.position, press.start) > kDragPixels) {
    press.dragging = true;
    if (press.pressed != press.dragged)
      Tell(std::exchange(press.pressed, nullptr), kPress, &PointerTarget::OnPointerUp, event);
    Tell(press.dragged, kDrag, &PointerTarget::OnDragStart, event);
  }
  if (press.dragging) Tell(press.dragged, kDrag, &PointerTarget::OnDrag, event);
}

void End(const Press& press, const PointerNow& now, Ref<Object> hit) {
  const PointerEvent event{now.finger, now.position};
  // Settled before the handlers below run, since they may switch off or destroy what is compared
  // here.
  const bool click = !now.canceled && press.pressed && Nearest(hit, kPress) == press.pressed;
  Tell(press.pressed, kPress, &PointerTarget::OnPointerUp, event);
  if (press.dragging) Tell(press.dragged, kDrag, &PointerTarget::OnDragEnd, event);
  if (click) Tell(press.pressed, kPress, &PointerTarget::OnPointerClick, event);
}

void Follow(const PointerNow& now) {
  auto press = std::ranges::find(presses, now.finger, &Press::finger);
  const bool moved = press != presses.end() && press->last != now.position;
  // A resting pointer needs no search through the draw list.
  if (!now.down && !now.up && !moved) return;
  const Ref<Object> hit = Foremost(now.position);
  if (now.down || now.up) over.push_back({now.finger, static_cast<bool>(hit)});  // before anything closes
  if (now.down) return Begin(now, hit);
  if (press == presses.end()) return;
  Press current = *press;
  // A release can bring a last move with it; telling that first lets a quick flick still become a
  // drag.
  if (moved) Move(current, now, hit);
  if (now.up) {
    // The press leaves the list before its last handlers run; End works on the copy.
    std::erase_if(presses, [&](const Press& one) { return one.finger == now.finger; });
    End(current, now, hit);
  } else {
    *press = current;
  }
}

// Uses what Follow noted for this finger, or else searches once and keeps the answer for later
// questions.
bool OverInterfaceNow(const PointerNow& pointer) {
  const auto known = std::ranges::find(over, pointer.finger, &Over::finger);
  if (known != over.end()) return known->interface;
  over.push_back({pointer.finger, static_cast<bool>(Foremost(pointer.position))});
  return over.back().interface;
}

}  // namespace

void DispatchPointer() {
  over.clear();
  for (const PointerNow& pointer : PointersNow()) Follow(pointer);
  if (Input::Wheel() != 0) {
    const Wish wish = &PointerTarget::WantsWheel;
    const Vec2 position = Input::PointerPosition();
    Tell(Nearest(Foremost(position), wish), wish, &PointerTarget::OnWheel,
         {PointerNow::kMouse, position, Vec2(0), Input::Wheel()});
  }
  // Comes after the pointers, so a field selected by a press in this same call gets its keys at
  // once.
  Tell(Pointer::SelectedObject(), &PointerTarget::Selectable, [](PointerTarget& target) { target.OnKeys(); });
}

bool Pointer::OverInterface() {
  const auto pointer = PrimaryPointer();
  return pointer && OverInterfaceNow(*pointer);
}

bool Pointer::OverInterface(int finger) {
  for (const PointerNow& pointer : PointersNow())
    if (pointer.finger == finger) return OverInterfaceNow(pointer);
  return false;
}

std::vector<Ref<Object>> Pointer::HitAll(Vec2 screen) {
  std::vector<Ref<Object>> hits;
  const std::vector<DrawItem>& items = DrawList();
  for (auto item = items.rbegin(); item != items.rend(); ++item)
    if (Hits(*item, screen)) hits.emplace_back(item->object);
  return hits;
}

// A selected object that is switched off counts as none, but stays stored and is selected again
// once it is back on.
Ref<Object> Pointer::SelectedObject() { return selected && selected->ActiveInScene() ? selected : nullptr; }

void Pointer::Select(Ref<Object> object) {
  if (selected == object) return;
  // Stored before anyone is told, so handlers that ask for SelectedObject get the new one;
  // Dropdown::OnSelected relies on that.
  const Ref<Object> old = std::exchange(selected, object);
  const Wish wish = &PointerTarget::Selectable;
  Tell(old, wish, [](PointerTarget& target) { target.OnSelected(false); });
  Tell(object, wish, [](PointerTarget& target) { target.OnSelected(true); });
}

}  // namespace engine
