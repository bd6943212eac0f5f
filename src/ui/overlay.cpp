/*
 * Answers two questions for the layer above the pages: where something lies in that layer's units,
 * and whether another page covers it. Both go through the screen. A widget's or scene object's
 * place is first turned into a screen point, which is then either tested against what the pointer
 * would hit there or converted into the overlay's rectangle. The overlay itself is created by the
 * first call that needs it.
 */
#include "ui/overlay.h"

#include <algorithm>

#include "engine/drawing/camera.h"
#include "engine/ui.h"
#include "ui/page.h"

Ref<Object> TutorialOverlay() {
  static Ref<Object> made;  // goes with its scene
  // With no Canvas in the scene Put returns empty, made stays empty, and the next call tries
  // again.
  if (!made) made = Page::Put("tutorialmanager", Find("Canvas"));
  return made;
}

namespace {

Vec2 OnScreen(const Ref<Object>& target) {
  const Ref<engine::Rect> rect = target->Get<engine::Rect>();
  return rect ? engine::Canvas::LocalToScreen(rect->Area().Center(), rect)
              : Vec2(engine::Camera::Main()->WorldToScreen(target->Position()));
}

// Climbs to the direct child of pages that contains the widget. Comes back empty for a widget
// outside pages, so in PageOver each active page then counts as another one.
Ref<Object> PageOf(Ref<Object> widget, Ref<Object> pages) {
  while (widget && widget->Parent() != pages) widget = widget->Parent();
  return widget;
}

}  // namespace

Ref<Object> PageOver(Ref<Object> widget) {
  const Ref<Object> pages = Find("ServiceUpManage/FunctionInterface");
  if (!pages) return nullptr;
  const Ref<Object> own = PageOf(widget, pages);
  const auto other = [&](const Ref<Object>& page) { return page != own && page->ActiveInScene(); };
  if (std::ranges::none_of(pages->Children(), other)) return nullptr;  // spares the look at every widget
  // Relies on the hits being listed from front to back. Hits that belong to no page are skipped,
  // and the first one inside a page decides. A label within the widget's own page also ends the
  // search, with nothing in the way.
  for (const Ref<Object>& hit : engine::Pointer::HitAll(OnScreen(widget))) {
    if (hit == widget) return nullptr;
    if (const Ref<Object> page = PageOf(hit, pages)) return page == own ? nullptr : page;
  }
  return nullptr;
}

bool InSight(Ref<Object> target) { return target && target->ActiveInScene() && !PageOver(target); }

engine::Area AreaInOverlay(Ref<Object> widget) {
  const Ref<engine::Rect> rect = widget->Get<engine::Rect>(), overlay = TutorialOverlay()->Get<engine::Rect>();
  const engine::Area area = rect->Area();
  const auto seen = [&](Vec2 corner) {
    return engine::Canvas::ScreenToLocal(engine::Canvas::LocalToScreen(corner, rect), overlay);
  };
  return {seen(area.min), seen(area.max)};
}

Vec2 PointInOverlay(Vec3 in_scene) {
  const Vec2 screen(engine::Camera::Main()->WorldToScreen(in_scene));
  return engine::Canvas::ScreenToLocal(screen, TutorialOverlay()->Get<engine::Rect>());
}
