#include "tutorial/tutorial_manager.h"

#include "player/global_data_manater.h"
#include "tutorial/finger.h"
#include "tutorial/overlay.h"
#include "world/camera_controller.h"

namespace {

constexpr float kCameraSize = 15;  // half the height that it sees, in metres

bool PointAt(const Ref<Object>& target) {
  TutorialManager::HideFinger();
  const Ref<Finger> finger = target && GlobalDataManater::Instance().IsFirstMap() ? InOverlay<Finger>() : nullptr;
  if (finger) finger->PointAt(target);
  return static_cast<bool>(finger);
}

}  // namespace

void TutorialManager::ShowFinger(Ref<Object> uiItem, bool autoHide) {
  if (PointAt(uiItem) && autoHide) Finger::Shown()->HideByTap();
}

void TutorialManager::ShowFingerOnModel(Ref<Object> model) {
  if (PointAt(model) && CameraController::Instance)
    CameraController::Instance->SetTargetPos(model->Position(), kCameraSize, nullptr, true);
}

void TutorialManager::HideFinger() {
  if (const Ref<Finger> finger = Finger::Shown()) finger->Leave();
}

bool TutorialManager::IsShowingFinger() { return static_cast<bool>(Finger::Shown()); }
