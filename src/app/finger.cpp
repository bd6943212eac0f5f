/*
 * Turns a widget's name into a press and a release at the centre of its rectangle, once a hit test
 * shows that the touch would reach it.
 */
#include "app/finger.h"

#include <fmt/format.h>

#include "app/session.h"
#include "engine/input/input.h"
#include "engine/ui.h"
#include "ui/find_widget.h"

namespace app {

namespace {

bool Within(Ref<Object> object, Ref<Object> outer) {
  while (object && object != outer) object = object->Parent();
  return static_cast<bool>(object);
}

}  // namespace

std::string Tap(Session& session, const std::string& widget) {
  const Ref<Object> object = FindWidget(widget);
  const Ref<engine::Rect> rect = object && object->ActiveInScene() ? object->Get<engine::Rect>() : nullptr;
  if (!rect) return widget + " is not in sight";
  const Vec2 at = engine::Canvas::LocalToScreen(rect->Area().Center(), rect);
  const auto hit = engine::Pointer::HitAll(at);
  if (hit.empty()) return widget + " takes no taps";
  // The first hit may lie inside the widget, as a label does on a button, or around it; anything
  // else covers it.
  if (!Within(hit[0], object) && !Within(object, hit[0]))
    return fmt::format("{} lies behind {}", widget, hit[0]->Path());
  for (const bool down : {true, false}) {
    engine::Input::FeedPointer(0, down, at);
    session.QuickFrame();
  }
  return "";
}

}  // namespace app
