/*
 * Makes the list of what to draw and what can be tapped, anew at each call. From each outermost
 * canvas it walks down the tree, parents before children, and hands on what the surroundings
 * impose: clipping, fading, order and whether taps count. Enter() changes these for an object and
 * those below it, and Add() keeps only what can be seen or tapped. At last the items are sorted by
 * order, with the tree's order kept among equals.
 */
#include "engine/ui/draw_list.h"

#include <algorithm>

#include "engine/drawing/rendering.h"
#include "engine/ui/canvas.h"
#include "engine/ui/fade_group.h"
#include "engine/ui/graphic.h"
#include "engine/ui/mask.h"

namespace engine {

namespace {

// What a widget takes over from everything around it.
struct Around {
  Placing screen;  // of the canvas
  // Both in pixels of the screen, like the items' placing.
  Area clip, hole;
  float alpha;
  int order;
  bool takes_taps;
};

// Treats a part that is missing and one that is not active alike, as null.
template <class T>
T* Live(T* component) {
  return component && component->ActiveInScene() ? component : nullptr;
}

Placing PlacingOf(const Object& object, const Placing& screen) {
  const Vec3 position = object.Position(), scale = object.Scale();
  const Quat turn = object.Rotation();
  // One scaled side of the object, turned, flattened and brought to pixels. At 3 pixels a unit and
  // a scale of 2, the right side becomes 6,0, or 0,6 after a quarter turn to the left.
  const auto axis = [&](Vec3 unit) {
    const Vec2 way(turn == kNoTurn ? unit : turn * unit);
    return screen.right * way.x + screen.up * way.y;
  };
  return {screen.Out(Vec2(position)), axis({scale.x, 0, 0}), axis({0, scale.y, 0})};
}

// The upright rectangle around it on the screen.
Area AreaOnScreen(const Area& area, const Placing& place) {
  // All four corners, since after a turn any of them can be the outermost.
  const Vec2 corners[] = {place.Out(area.min), place.Out(area.max), place.Out({area.min.x, area.max.y}),
                          place.Out({area.max.x, area.min.y})};
  Area all{corners[0], corners[0]};
  for (Vec2 corner : corners) all = {glm::min(all.min, corner), glm::max(all.max, corner)};
  return all;
}

class Collector {
 public:
  void Collect(std::vector<DrawItem>& items) {
    items.clear();
    items_ = &items;
    for (const Canvas* canvas : Canvas::Live()) {
      // Inner canvases are met on the way down from the outermost; starting at them too would add
      // their widgets twice.
      if (&canvas->Outermost() != canvas) continue;
      const Area screen{{0, 0}, canvas->Size() * canvas->Scale()};
      Visit(*canvas->object(), {canvas->PlacingOnScreen(), screen, {}, 1, canvas->Order(), true});
    }
  }

 private:
  // Takes `around` by value, so what one object changes reaches its children but not its siblings.
  void Visit(Object& object, Around around) {
    if (!object.ActiveInScene()) return;
    const Rect* rect = Rect::Of(&object);
    // A graphic in the rectangle rules out particles on the same object, even while it is not
    // active.
    if (!rect || !rect->On().graphic) AddParticles(object, around);
    if (rect) Enter(object, *rect, around);
    for (int i = 0; i < object.ChildCount(); ++i) Visit(*object.Child(i), around);
  }

  // Adds the object's own widget and changes `around` to what holds for those below.
  void Enter(Object& object, const Rect& rect, Around& around) {
    const Rect::Parts& on = rect.On();
    if (const Canvas* canvas = Live(on.canvas)) {
      // Once taps are off, nothing further down can turn them on again.
      around.takes_taps &= canvas->TakesTaps();
      if (canvas->OverrideSorting()) around.order = canvas->Order();
    }
    if (const FadeGroup* fade = Live(on.fade)) {
      // Nested groups multiply: 0.5 within 0.5 leaves 0.25.
      around.alpha *= fade->Alpha();
      around.takes_taps &= fade->TakesTaps();
    }
    const Graphic* graphic = Live(on.graphic);
    const Mask* mask = Live(on.mask);
    // Pointer targets without a graphic get an item that draws nothing but can take taps. A
    // graphic that is merely inactive does not count as bare.
    const bool bare = !on.graphic && on.targets > 0;
    if (!graphic && !bare && !mask) return;

    const Placing place = PlacingOf(object, around.screen);
    const Area area = rect.Area();
    // Before the clip is narrowed, so the mask's own graphic is cut only by the masks around it.
    if (graphic || bare) Add(object, graphic, mask, place, area, around);
    if (mask) {
      // Nested masks can only shrink the clip: 0 to 100 with a mask from 60 to 160 leaves 60 to
      // 100. A turned mask clips by the upright rectangle around it.
      around.clip = around.clip.Common(AreaOnScreen(area, place));
      around.hole = HoleIn(*mask, around);
    }
  }

  static DrawItem ItemOf(Object& object, const Placing& place, const Around& around) {
    DrawItem item;
    item.object = &object;
    item.place = place;
    item.tint.a = around.alpha;
    item.clip = around.clip;
    item.hole = around.hole;
    item.order = around.order;
    return item;
  }

  void Add(Object& object, const Graphic* graphic, const Mask* mask, const Placing& place, const Area& area,
           const Around& around) {
    const Rect::Parts& on = Rect::Of(&object)->On();
    DrawItem item = ItemOf(object, place, around);
    item.graphic = graphic;
    item.outline = Live(on.outline);
    item.area = area;
    // Replaces the tint from ItemOf(), so the fading is multiplied in once more here, not twice.
    item.tint = {on.tint.r, on.tint.g, on.tint.b, on.tint.a * around.alpha};
    item.draws = graphic && item.tint.a > 0 && graphic->Color().a > 0 && !(mask && !mask->ShowGraphic());
    item.takes_taps = around.takes_taps && (!graphic || graphic->TakesTaps());
    // Masks that do not overlap leave a clip whose min lies beyond its max.
    const bool in_sight = around.clip.min.x < around.clip.max.x && around.clip.min.y < around.clip.max.y;
    // A fully transparent widget stays in the list as long as it takes taps.
    if (in_sight && (item.draws || item.takes_taps)) items_->push_back(item);
  }

  void AddParticles(Object& object, const Around& around) {
    const ParticleSystem* particles = Live(object.Get<ParticleSystem>().Get());
    if (!particles || around.alpha <= 0) return;
    DrawItem item = ItemOf(object, PlacingOf(object, around.screen), around);
    item.particles = particles;
    item.draws = true;
    items_->push_back(item);
  }

  static Area HoleIn(const Mask& mask, const Around& around) {
    // The first live cut-out that belongs to this mask counts; without one the hole from further
    // out stays.
    for (const CutOut* cut : CutOut::Live()) {
      const Rect* rect = Rect::Of(cut->object());
      const Ref<Object> parent = cut->object()->Parent();
      if (rect && parent && parent->GetInParents<Mask>().Get() == &mask)
        return AreaOnScreen(rect->Area(), PlacingOf(*cut->object(), around.screen));
    }
    return around.hole;
  }

  std::vector<DrawItem>* items_ = nullptr;
};

// Lower orders first; the tree's order stays within each.
void SortByOrder(std::vector<DrawItem>& items, std::vector<DrawItem>& sorted) {
  const auto lower = [](const DrawItem& a, const DrawItem& b) { return a.order < b.order; };
  if (std::is_sorted(items.begin(), items.end(), lower)) return;
  sorted.clear();
  // One pass for each order that occurs: orders 0, 2, 0, 1 give both 0s in their old sequence,
  // then 1, then 2. The list is not empty here, as an empty one counts as sorted.
  int order = std::min_element(items.begin(), items.end(), lower)->order;
  while (sorted.size() < items.size()) {
    int next = std::numeric_limits<int>::max();
    for (const DrawItem& item : items) {
      if (item.order == order) sorted.push_back(item);
      if (item.order > order) next = std::min(next, item.order);
    }
    order = next;
  }
  // Swapping keeps both buffers' storage for the next call.
  items.swap(sorted);
}

}  // namespace

const std::vector<DrawItem>& DrawList() {
  // The returned list is overwritten by the next call.
  static std::vector<DrawItem> items, sorted;
  // First, so that the canvases have been told of a new screen size before their widgets are
  // measured.
  Canvas::FollowScreen();
  Collector().Collect(items);
  SortByOrder(items, sorted);
  return items;
}

}  // namespace engine
