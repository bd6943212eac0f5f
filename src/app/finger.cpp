#include "app/finger.h"

#include <fmt/format.h>

#include <charconv>

#include "app/session.h"
#include "engine/input/input.h"
#include "engine/ui.h"

namespace app {

namespace {

Ref<Object> ShownChild(Ref<Object> list, int number) {
  for (const Ref<Object>& child : list->Children())
    if (child->ActiveInScene() && --number == 0) return child;
  return nullptr;
}

bool Within(Ref<Object> object, Ref<Object> outer) {
  while (object && object != outer) object = object->Parent();
  return static_cast<bool>(object);
}

}  // namespace

Ref<Object> Widget(const std::string& name) {
  size_t mark = name.find('#');
  Ref<Object> object = engine::Find(name.substr(0, mark));
  while (object && mark != name.npos) {
    int number = 0;
    const char* end = std::from_chars(name.data() + mark + 1, name.data() + name.size(), number).ptr;
    object = ShownChild(object, number);
    const size_t path = static_cast<size_t>(end - name.data()) + 1;  // behind the slash
    mark = name.find('#', path);
    if (object && path < name.size()) object = object->Find(name.substr(path, mark - path));
  }
  return object;
}

std::string Tap(Session& session, const std::string& widget) {
  const Ref<Object> object = Widget(widget);
  const Ref<engine::Rect> rect = object && object->ActiveInScene() ? object->Get<engine::Rect>() : nullptr;
  if (!rect) return widget + " is not in sight";
  const Vec2 at = engine::Canvas::LocalToScreen(rect->Area().Center(), rect);
  const auto hit = engine::Pointer::HitAll(at);
  if (hit.empty()) return widget + " takes no taps";
  if (!Within(hit[0], object) && !Within(object, hit[0]))
    return fmt::format("{} lies behind {}", widget, hit[0]->Path());
  for (const bool down : {true, false}) {
    engine::Input::FeedPointer(0, down, at);
    session.QuickFrame();
  }
  return "";
}

}  // namespace app
