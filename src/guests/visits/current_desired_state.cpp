/*
 * Shows a thought bubble that stays over a guest on the screen. ShowWish copies the bubble into
 * the progress bar layer and calls Show, which sets the icon, places the bubble and starts Think.
 * Think times the appearance and the end, while Follow moves the bubble in each late frame and
 * removes it early when the guest is gone or hidden.
 */
#include <optional>
#include <utility>

#include "engine/drawing/camera.h"
#include "engine/motion/tween.h"
#include "engine/ui.h"
#include "frame/copy.h"
#include "frame/lessons.h"
#include "guests/visits/desired_state.h"
#include "ui/widgets.h"

using engine::Tween;

// A thought over a guest's head: two dots, then what it wants.
class CurrentDesiredState final : public Component {
 public:
  void Show(DesiredState wish, Ref<Object> guest) {
    constexpr const char* kIcons[] = {"icon_tips_bkx", "icon_tips_dy",     "icon_tips_cf",
                                      "icon_tips_dp",  "icon_tips_hcm",    "icon_tips_hj",
                                      "icon_tips_qf",  "icon_tips_myvipf", "icon_tips_lk"};
    guest_ = guest;
    // The value of the wish is the index, so kIcons has to keep the order of DesiredState.
    Widgets(object()).Picture("Icon", kIcons[static_cast<int>(wish)]);
    Follow();
    StartTask(Think(Lessons::IsTutorial && wish == DesiredState::WantToGamble ? 6 : 3));
  }
  void OnLateFrame() override { Follow(); }

 private:
  void Follow() {
    constexpr float kAbove = 2.2f;  // metres over its feet
    const Ref<engine::Camera> camera = engine::Camera::Main();
    if (!guest_ || !guest_->ActiveInScene()) return Destroy(object());
    if (!camera) return;
    const Vec3 screen = camera->WorldToScreen(guest_->Position() + engine::kUp * kAbove);
    // Skips the conversion while the screen point is unchanged; seen_ starts empty, so the first
    // call always places the bubble.
    if (std::exchange(seen_, screen) == screen) return;
    const Ref<engine::Rect> layer = object()->Parent()->Get<engine::Rect>();
    object()->SetLocalPosition(Vec3(engine::Canvas::ScreenToLocal(Vec2(screen), layer), 0));
  }

  Task Think(float seconds) {
    constexpr float kStep = 0.3f;
    const Ref<Object> parts[] = {Child("Dot0"), Child("Dot1"), Child("Bubble")};
    const float sizes[] = {0.2f, 0.4f, 1};
    for (int i = 0; i < 3; ++i) {
      parts[i]->SetActive(true);
      if (i < 2) Tween::Scale(parts[i], sizes[i], kStep);
      // Three steps of 0.3 seconds make 0.9 before the bubble is complete; the 3 or 6 seconds
      // count from then.
      co_await Seconds(kStep);
    }
    for (const Ref<Object>& part : parts) Tween::PunchScale(part, {0.2f, 0.2f, 0}, 1, 6, 1);
    co_await Seconds(seconds);
    Destroy(object());
  }

  Ref<Object> guest_;
  std::optional<Vec3> seen_;  // where it was last put, on the screen
};
ENGINE_COMPONENT(CurrentDesiredState);

void ShowWish(DesiredState wish, Ref<Object> guest) {
  const Ref<Object> layer = Find("progressBarParent");
  if (!layer) return;
  const Ref<Object> bubble = Copy("currentDesiredState", layer);
  if (!bubble) return;
  // First among its siblings, so it is drawn beneath the rest of the layer.
  bubble->SetSiblingIndex(0);
  bubble->Get<CurrentDesiredState>()->Show(wish, guest);
}
