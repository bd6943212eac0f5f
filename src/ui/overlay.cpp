#include "ui/overlay.h"

#include "engine/drawing/camera.h"
#include "engine/ui.h"
#include "ui/page.h"

Ref<Object> TutorialOverlay() {
  static Ref<Object> made;  // goes with its scene
  if (!made) made = Page::Put("tutorialmanager", Find("Canvas"));
  return made;
}

bool InSight(Ref<Object> target) {
  if (!target || !target->ActiveInScene()) return false;
  const Ref<Object> pages = Find("ServiceUpManage/FunctionInterface");
  if (!pages || pages->ChildCount() == 0) return true;
  while (target && target != pages) target = target->Parent();
  return static_cast<bool>(target);
}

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
