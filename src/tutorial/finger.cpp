#include "engine/drawing/camera.h"
#include "engine/input/input.h"
#include "engine/motion/tween.h"
#include "engine/ui.h"
#include "frame/assets/asset_manager.h"
#include "frame/game_configs.h"
#include "player/global_data_manater.h"
#include "tutorial/tutorial_manager.h"
#include "world/camera_controller.h"

namespace {

constexpr float kCameraSize = 15;  // half the height that it sees, in metres
constexpr float kAbove = 1.5f;     // metres over a thing in the scene

}  // namespace

// Stays over its target, wherever that goes.
class Finger final : public Component {
 public:
  static Ref<Finger> shown;

  Ref<Object> target;
  bool in_scene = false;
  bool auto_hide = true;

  void OnCreate() override {
    engine::Tween::MoveLocalY(Child("Image"), -28, 0.45f)
        .Ease(engine::Ease::InOutSine)
        .Loops(-1, engine::Loop::YoYo)
        .Unscaled();
  }
  void OnLateFrame() override {
    if (!target || (auto_hide && engine::Input::PointerUp())) return Destroy(object());
    Child("Image")->SetActive(target->ActiveInScene() && !Covered());
    const Ref<engine::Rect> area = object()->Parent()->Get<engine::Rect>();
    const Vec2 screen = in_scene ? Vec2(engine::Camera::Main()->WorldToScreen(target->Position() + Vec3(0, kAbove, 0)))
                                 : engine::Canvas::LocalToScreen(Center(), target->Get<engine::Rect>());
    const Vec2 place = engine::Canvas::ScreenToLocal(screen, area);
    object()->SetLocalPosition({place, 0});
  }

 private:
  // By a page that the target is no part of.
  bool Covered() const {
    const Ref<Object> pages = Find("ServiceUpManage/FunctionInterface");
    if (!pages || pages->ChildCount() == 0) return false;
    for (Ref<Object> outer = target; outer; outer = outer->Parent())
      if (outer == pages) return false;
    return true;
  }
  Vec2 Center() const { return target->Get<engine::Rect>()->Area().Center(); }
};
ENGINE_COMPONENT(Finger);

Ref<Finger> Finger::shown;

namespace {

Ref<Finger> Show(const Ref<Object>& target) {
  TutorialManager::HideFinger();
  const Ref<Object> layer = Find("Canvas");
  if (!target || !layer || !GlobalDataManater::Instance().IsFirstMap()) return nullptr;
  const Ref<Object> made = Pellmora::Asset::AssetManager::Instance().CreateObj(GameConfigs::GetUIPath("Finger"));
  if (!made) return nullptr;
  made->SetParent(layer, Keep::Local);
  Finger::shown = made->Get<Finger>();
  Finger::shown->target = target;
  return Finger::shown;
}

}  // namespace

void TutorialManager::ShowFinger(Ref<Object> uiItem, bool autoHide) {
  if (const Ref<Finger> finger = Show(uiItem)) finger->auto_hide = autoHide;
}

void TutorialManager::ShowFingerOnModel(Ref<Object> model) {
  const Ref<Finger> finger = Show(model);
  if (!finger) return;
  finger->in_scene = true;
  finger->auto_hide = false;
  if (CameraController::Instance)
    CameraController::Instance->SetTargetPos(model->Position(), kCameraSize, nullptr, false);
}

void TutorialManager::HideFinger() {
  if (Finger::shown) Destroy(Finger::shown->object());
}

bool TutorialManager::IsShowingFinger() { return static_cast<bool>(Finger::shown); }
