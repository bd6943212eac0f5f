#include "tutorial/spotlight.h"

#include <algorithm>

#include "engine/ui.h"
#include "tutorial/finger.h"
#include "tutorial/overlay.h"
#include "ui/find_widget.h"

ENGINE_COMPONENT(Spotlight);

namespace {

constexpr double kPatience = 4;  // seconds

bool Greyed(const Ref<Object>& widget) {
  const Ref<engine::Button> button = widget->Get<engine::Button>();
  return button && !button->Interactable();
}

}  // namespace

void Spotlight::On(std::vector<std::string> widgets, float darkness) {
  const Ref<Spotlight> light = InOverlay<Spotlight>();
  if (!light) return;
  light->widgets_ = std::move(widgets);
  light->useful_ = Time::Real();
  light->object()->SetActive(true);
  light->Child("Dark")->Get<engine::Image>()->SetAlpha(darkness);
  light->OnLateFrame();
}

void Spotlight::Off() {
  const Ref<Spotlight> light = InOverlay<Spotlight>();
  if (!light || !light->object()->Active()) return;
  light->object()->SetActive(false);
  if (const Ref<Finger> finger = Finger::Shown()) finger->Leave();
}

bool Spotlight::Useless() {
  const Ref<Spotlight> light = InOverlay<Spotlight>();
  return !light || Time::Real() > light->useful_ + kPatience;
}

void Spotlight::OnLateFrame() {
  const Ref<Object> target = Target();
  if (!target) {
    if (const Ref<Finger> finger = Finger::Shown()) finger->Leave();
    return Cut({});
  }
  if (!Greyed(target)) useful_ = Time::Real();
  const Ref<Finger> finger = InOverlay<Finger>();
  if (Finger::Shown() != finger || finger->Target() != target) finger->PointAt(target);
  Cut(AreaInOverlay(target));
}

Ref<Object> Spotlight::Target() const {
  for (const std::string& name : widgets_) {
    const Ref<Object> widget = FindWidget(name);
    if (InSight(widget) && widget->Get<engine::Rect>()) return widget;
  }
  return nullptr;
}

void Spotlight::Cut(const engine::Area& hole) {
  const Ref<Object> cut = Child("UnMask");
  cut->SetLocalPosition({hole.Center(), 0});
  cut->Get<engine::Rect>()->SetSize(hole.Size());
}
