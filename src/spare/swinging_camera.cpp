/*
 * Decides once a late frame what moves the camera: nothing here while it flies to a target, the
 * base class while it follows, otherwise the pull of a finger or the swing that is left after it.
 * LookModel runs beside this as a task that frames a model of the wanted kind or, failing that,
 * flies to a given place.
 */
#include "spare/swinging_camera.h"

#include <algorithm>

#include "engine/drawing/camera.h"
#include "engine/motion/tween.h"
#include "frame/tables/extension_string.h"
#include "world/models/model.h"
#include "world/models/model_manager.h"

ENGINE_COMPONENT(SwingingCamera);

using engine::Tween;

namespace {

constexpr float kPullSeconds = 0.08f;
constexpr float kPull = 20;     // metres a second for a metre that is missing
constexpr float kNothing = 12;  // half the height that it sees where no such model is
constexpr Vec3 kFromGround{-118, 100, -118};

Ref<Object> FirstOf(int kind) {
  const auto& models = ModelManager::Instance->Models;
  const auto found = std::ranges::find_if(
      models, [kind](const Ref<Object>& model) { return model && model->Get<Model>()->ModelType == kind; });
  return found == models.end() ? nullptr : *found;
}

}  // namespace

void SwingingCamera::UpdateCamera() {
  if (m_movingToTarget) return;
  if (IsFollowing()) return CameraController::OnLateFrame();
  if (!m_bMove) return;
  if (m_touchDown) {
    // The gap to the finger sets the velocity: half a metre missing gives 10 metres a second.
    velotity = (m_dragTargetPos - object()->Position()) * kPull;
    Tween::Move(object(), m_dragTargetPos, kPullSeconds).Ease(engine::Ease::Linear);
  } else {
    // The speed stops at zero and takes m_bMove with it, so later frames return early. From 3 with
    // an accel of 6 the swing lasts half a second.
    speed = std::max(0.f, speed - Time::Delta() * accel);
    m_bMove = speed > 0;
    object()->SetPosition(object()->Position() + m_dragDir * (speed * Time::Delta()));
    CheckFrame();
  }
  UpdateAudioListener();
}

void SwingingCamera::LookModel(const std::string& modelId, Vec3 center, bool enter, Callback callback) {
  StartMoving();
  StartTask(LookAtKind(ToInt(modelId), center, enter, std::move(callback)));
}

Task SwingingCamera::LookAtKind(int kind, Vec3 center, bool enter, Callback callback) {
  co_await NextFrame();
  const auto done = [this, callback = std::move(callback)] {
    m_movingToTarget = false;
    if (callback) callback();
  };
  if (const Ref<Object> model = FirstOf(kind)) {
    LogInfo("MODEL:{}", model->Name());
    Frame(*model, 1.4f * 0.25f, enter, done);
    co_return;
  }
  // Only entering stores the size; a look with `enter` false leaves the one stored before.
  if (enter) m_cameraOriginSize = camera_->Size();
  m_cameraOriginPos = center + kFromGround;
  curTweens.push_back(Tween::MoveLocal(object(), m_cameraOriginPos, 0.5f).Unscaled());
  // Both tweens last half a second, so it is enough that one of them reports the end.
  curTweens.push_back(Tween::Zoom(camera_, kNothing, 0.5f).Unscaled().OnDone(done));
}
