/*
 * Steers a camera that looks down diagonally on a map, by fingers and wheel, by sending it to a
 * facility, region or point, or by following an object. For a drag, OnFrame only notes how far the
 * finger went, and Glide catches up in OnLateFrame. Moves to a place are tweens, mostly begun with
 * StartMoving; while m_movingToTarget is set, input, gliding and following rest. Several of them
 * leave m_cameraOriginPos and m_cameraOriginSize behind, to which ResetPos returns. Sizes are half
 * the visible height, so distances are converted between pixels, picture and ground.
 */
#include "world/camera_controller.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/rendering.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "frame/lessons.h"
#include "player/global_data_manater.h"
#include "world/models/model_manager.h"
#include "world/scene_helper.h"

ENGINE_COMPONENT(CameraController);

using engine::BoxCollider;
using engine::Camera;
using engine::Ease;
using engine::Input;
using engine::Layers;
using engine::Physics;
using engine::Tween;

namespace {

// From the point on the ground that it looks at to the camera.
constexpr Vec3 kFromGround{-118, 100, -118};
// Six metres further back on both axes than kFromGround, as with AbovePage(6): the point appears
// above the middle.
constexpr Vec3 kFromPoint{-124, 100, -124};
constexpr float kHeight = 100;
// Agrees with kFromGround, which is about 194.5 metres long for 100 metres of height.
constexpr float kLookDown = 1.95f;   // metres on the ground for one metre of the picture's height
constexpr float kDiagonal = 1.414f;  // it looks along the diagonal of the map's axes
constexpr float kRayLength = 1000;
constexpr float kNotch = 0.9f;         // of the size that is left by a notch of the wheel
constexpr float kWheelSpeed = 14;      // parts of the way a second
constexpr float kPinch = 0.001f / 60;  // metres for a pixel of the fingers' distance, squared

float ScreenAspect() {
  return static_cast<float>(engine::Screen::Width()) / static_cast<float>(engine::Screen::Height());
}

// Height of a picture that shows so many metres of the ground.
float HeightFor(Vec3 size) { return std::max(size.x, size.z) * kDiagonal / kLookDown / ScreenAspect(); }

// How far the camera moves to shift the picture by so many pixels; `size` is half the height that it sees, in metres.
Vec3 WayFor(Vec2 pixels, float size) {
  // Divided by kDiagonal because the result is spread over x and z. With size 20 on a screen 1000
  // pixels high, a pixel is 0.04 metres; a drag of 100 pixels to the right gives (-2.83, 0, 2.83),
  // which is 4 metres long.
  const float metres = 2 * size / static_cast<float>(engine::Screen::Height()) / kDiagonal;  // a pixel
  const float right = pixels.x * metres, forward = pixels.y * metres * kLookDown;
  return {-(right + forward), 0, right - forward};
}

// Moves what it looks at into the upper half, above a page at the bottom.
Vec3 AbovePage(float metres) { return {-metres, 0, -metres}; }

engine::Bounds BoundsOf(const Object& model) {
  // Starts as a point, so a model without renderers still has a place to look at, with no extent.
  engine::Bounds bounds{model.Position(), model.Position()};
  if (const auto renderer = model.Get<engine::MeshRenderer>()) bounds = renderer->WorldBounds();
  for (const auto& renderer : model.GetAllInChildren<engine::MeshRenderer>()) bounds.Add(renderer->WorldBounds());
  return bounds;
}

}  // namespace

void CameraController::Fields(engine::Fields& f) {
  f("LBCornerPos", LBCornerPos);
  f("RTCornerPos", RTCornerPos);
  f("m_ScaleMax", m_ScaleMax);
  f("m_ScaleMin", m_ScaleMin);
}

void CameraController::OnCreate() {
  Instance = this;
  object()->SetTag("MainCamera");
  camera_ = Get<Camera>();
  m_cameraOriginPos = object()->Position();
  m_cameraOriginSize = camera_->Size();
  UpdateCameraSize(m_cameraOriginSize, false);
  camera_->SetSize(20);
  if (Lessons::IsTutorial && Player().TutorialIndex <= 0) {
    object()->SetPosition({-122, kHeight, -125});
    camera_->SetSize(119);
  }
}

// Only here are m_cameraViewHeight and aspect_ renewed; a size set directly on the camera or by a
// tween doesn't change them.
void CameraController::UpdateCameraSize(float size, bool checkFrame) {
  camera_->SetSize(size);
  m_cameraViewHeight = 2 * size;
  aspect_ = ScreenAspect();
  if (checkFrame) CheckFrame();
}

Vec3 CameraController::Inside(Vec3 place, float size) const {
  // Half the width and half the depth of the visible ground, projected on one axis. With size 20
  // and aspect 0.5 that is 20 * 2.45 / 1.414, about 34.6 metres.
  const float margin = size * (ScreenAspect() + kLookDown) / kDiagonal;
  const Vec3 low = LBCornerPos + kFromGround + margin, high = RTCornerPos + kFromGround - margin;
  // On a map smaller than the view, low exceeds high, which std::clamp doesn't allow. This nesting
  // then settles on high.x and low.z.
  return {std::min(std::max(place.x, low.x), high.x), place.y, std::max(std::min(place.z, high.z), low.z)};
}

void CameraController::CheckFrame() {
  const Vec3 asked = object()->Position(), place = Inside(asked, camera_->Size());
  if (place == asked) return;
  object()->SetPosition(place);
  // Ends a glide that has run into the border. A finger that still drags sets it again in the next
  // OnFrame.
  isMoving = false;
}

void CameraController::OnFrame() {
  if (Lessons::IsTutorial || m_movingToTarget) return;
  if (aspect_ != ScreenAspect()) UpdateCameraSize(camera_->Size(), true);
  // Returns before the press and drag code, so two fingers zoom without panning.
  if (Input::TouchCount() == 2) return Pinch();
  pinching_ = false;
  if (Input::TouchCount() > 2) return;
  if (Input::PointerDown()) Press();
  if (m_touchDown && Input::PointerHeld()) {
    isMoving = true;
    movement = Input::PointerPosition() - touchBegin;
  }
  if (Input::PointerUp()) m_touchDown = false;
  FollowWheel();
}

void CameraController::Press() {
  // A press stops the glide even when it lands on the UI, but only one beside the UI begins a
  // drag.
  isMoving = false;
  movement = Vec2(0);
  startPos = object()->Position();
  if (SceneHelper::IsPointerOnUI()) return;
  touchBegin = Input::PointerPosition();
  m_touchDown = true;
}

void CameraController::Pinch() {
  const Vec2 between = Input::GetTouch(0).position - Input::GetTouch(1).position;
  const float apart = glm::dot(between, between);
  // The first frame with two fingers only stores their distance, as there is nothing yet to
  // compare it with. Squared pixels make the same spread count for more when the fingers are far
  // apart: from 300 to 310 pixels the size shrinks by 6100 * kPinch, about 0.1, at normal time
  // scale.
  if (pinching_ && apart != fingers_apart_) Zoom(camera_->Size() + (fingers_apart_ - apart) * kPinch * Time::Scale());
  pinching_ = true;
  fingers_apart_ = apart;
}

void CameraController::Zoom(float size) { UpdateCameraSize(std::clamp(size, m_ScaleMin, m_ScaleMax), true); }

// Glides to the new size. What lies under the pointer stays there, and a drag goes on from it.
void CameraController::FollowWheel() {
  const float size = camera_->Size();
  if (Input::Wheel() != 0 && !SceneHelper::IsPointerOnUI()) {
    // Further notches build on the size already asked for, not on the one reached so far: from 20,
    // two notches ask for 18 and then 16.2.
    const float wanted = (wheel_size_ > 0 ? wheel_size_ : size) * std::pow(kNotch, Input::Wheel());
    wheel_size_ = std::clamp(wanted, m_ScaleMin, m_ScaleMax);
  }
  if (wheel_size_ <= 0) return;
  const bool there = std::abs(wheel_size_ - size) < 0.01f;
  // The exponential makes the glide equally fast at any frame rate; at 60 frames a second it
  // covers about 21% of the rest each frame.
  const float next = there ? wheel_size_ : glm::mix(wheel_size_, size, std::exp(-kWheelSpeed * Time::UnscaledDelta()));
  if (there) wheel_size_ = 0;
  const Vec2 middle = Vec2(engine::Screen::Width(), engine::Screen::Height()) * 0.5f;
  // Shifts by the change of size, negative when zooming in, which moves the camera towards the
  // pointer. It comes before Zoom, whose CheckFrame then corrects the new place for the new size.
  object()->SetPosition(object()->Position() + WayFor(Input::PointerPosition() - middle, next - size));
  Zoom(next);
  startPos = object()->Position();
  touchBegin = Input::PointerPosition();
  movement = Vec2(0);
}

void CameraController::OnLateFrame() {
  UpdateAudioListener();
  if (m_movingToTarget) return;
  // Following takes precedence over a glide, and isn't held inside the map's borders.
  if (IsFollowing()) {
    const Vec3 goal = m_cameraTarget->Position() + kFromGround;
    object()->SetPosition(engine::SmoothDamp(object()->Position(), goal, velotity, 0.5f, Time::UnscaledDelta()));
  } else if (isMoving) {
    Glide();
  }
}

void CameraController::Glide() {
  const Vec3 goal = startPos + WayFor(movement, camera_->Size());
  const Vec3 place = object()->Position();
  const float distance = glm::distance(place, goal);
  if (distance * distance < 0.1f) {
    if (!m_touchDown) isMoving = false;
    return;
  }
  // Covers a share of the remaining way: at 10 metres and 60 frames a second a third of it. Below
  // one metre the share stops shrinking, so that the end doesn't drag on.
  const float share = std::min(std::max(distance, 1.f) * Time::Delta() / 0.5f, 1.f);
  object()->SetPosition(engine::Slerp(place, goal, share));
  CheckFrame();
}

void CameraController::UpdateAudioListener() {
  m_updateAudioListenerTime += Time::Delta();
  // Twice a second is enough for a ray cast. Where the middle of the screen hits nothing, the
  // listener stays at its last place.
  if (m_updateAudioListenerTime < 0.5f) return;
  m_updateAudioListenerTime = 0;
  const engine::Ray ray = camera_->ScreenRay(Vec2(engine::Screen::Width(), engine::Screen::Height()) * 0.5f);
  const auto hit = Physics::RayCast(ray.origin, ray.direction, kRayLength, ~Layers({"AirWall", "AirWallInorgeRole"}));
  if (hit) Child("audioListener")->SetPosition(hit->point);
}

void CameraController::StartMoving() {
  engine::KillTweens(object());
  m_cameraMoving = false;
  m_movingToTarget = true;
  // A finger that is still down drags nothing afterwards until it is pressed anew.
  m_touchDown = false;
  wheel_size_ = 0;
}

void CameraController::LookModel(int facilityId, bool enter, Callback callback) {
  StartMoving();
  StartTask(LookAtFacility(facilityId, enter, std::move(callback)));
}

Task CameraController::LookAtFacility(int facilityId, bool enter, Callback callback) {
  co_await NextFrame();
  m_movingToTarget = false;  // fingers may take over from here on
  const Ref<Object> model = ModelManager::Instance->GetModelBySceneAreaFacilityID(facilityId);
  // Without a model the camera stays where it is and the callback isn't run.
  if (model) Frame(*model, 0.25f, enter, std::move(callback));
}

void CameraController::Frame(const Object& model, float up, bool enter, Callback callback) {
  const engine::Bounds bounds = BoundsOf(model);
  // A model 10 metres wide at aspect 0.5 needs 10 * 1.414 / 1.95 / 0.5 = 14.5 metres of height;
  // with the border it gets 34.5, hence a size of 17.25.
  const float height = HeightFor(bounds.Size()) + 20;
  if (enter) m_cameraOriginSize = camera_->Size();
  // Remembered without the shift for the page, so ResetPos leaves the model in the middle.
  m_cameraOriginPos = bounds.Center() + kFromGround;
  curTweens.push_back(Tween::MoveLocal(object(), m_cameraOriginPos + AbovePage(up * height), 0.5f).Unscaled());
  curTweens.push_back(Tween::Zoom(camera_, height * 0.5f, 0.5f).Unscaled().OnDone(std::move(callback)));
}

void CameraController::LookRegion(std::string regionName, bool showUI, Callback callback, Vec3 off, float size) {
  LogInfo("LookRegion start");
  StartMoving();
  const Ref<Object> region = ModelManager::Instance->GetRegionColliderByName(regionName);
  float height = m_cameraViewHeight;
  // A box replaces the size that was passed in; without one that size is used, and the last known
  // view height serves for the shift.
  if (const auto box = region ? region->Get<BoxCollider>() : nullptr) {
    height = HeightFor(box->Size()) + 18;
    size = height * 0.5f;
  }
  const Vec3 centre = ModelManager::Instance->GetRegionCentreByName(regionName);
  // A zero centre counts as not found: input is given back and the callback isn't run.
  if (centre == Vec3(0)) {
    m_movingToTarget = false;
    return;
  }
  // Only the first region of a series stores the size, so ResetPos returns to the one from before
  // the series.
  if (!isOpen) m_cameraOriginSize = camera_->Size();
  isOpen = true;
  m_cameraOriginPos = centre + off + kFromGround;
  const Vec3 goal = m_cameraOriginPos + AbovePage(showUI ? 1.4f * 0.25f * height : 0);
  curTweens.push_back(Tween::MoveLocal(object(), goal, 1).Ease(Ease::InOutSine).Unscaled());
  const auto done = [this, callback = std::move(callback)] {
    LogInfo("LookRegion end");
    // Cleared before the callback, which may itself start another move and set it again.
    m_movingToTarget = false;
    if (callback) callback();
  };
  curTweens.push_back(Tween::Zoom(camera_, std::max(size, 20.f), 1).Ease(Ease::InOutSine).Unscaled().OnDone(done));
}

// Changes only the place: the size and what is remembered for ResetPos stay as they are.
void CameraController::LookRegionWithoutSize(const std::string& regionName) {
  const Vec3 centre = ModelManager::Instance->GetRegionCentreByName(regionName);
  const auto done = [this] { m_movingToTarget = false; };
  if (centre == Vec3(0)) return done();
  curTweens.push_back(
      Tween::MoveLocal(object(), centre + kFromGround, 1).Ease(Ease::InOutSine).Unscaled().OnDone(done));
}

void CameraController::SetTargetPos(Vec3 targetPoint, float cameraSize, Callback callback, bool resetSize) {
  StartMoving();
  m_cameraOriginPos = object()->Position();
  if (resetSize) m_cameraOriginSize = camera_->Size();
  GoTo(targetPoint + kFromPoint, cameraSize > 0 ? cameraSize : m_cameraOriginSize, std::move(callback));
}

void CameraController::LookAt(Vec3 place, float size) {
  StartMoving();
  // Shortens the offset so that the camera stays at kHeight. For a floor at y = 20 the factor is
  // 0.8, and 80 metres above it is 100 again.
  m_cameraOriginPos = place + kFromGround * ((kHeight - place.y) / kHeight);
  GoTo(m_cameraOriginPos, size, nullptr);
}

// Expects StartMoving to have been called; the end of the zoom gives the camera back to input.
void CameraController::GoTo(Vec3 place, float size, Callback callback) {
  Tween::MoveLocal(object(), place, 1).Ease(Ease::InOutSine).Unscaled();
  Tween::Zoom(camera_, size, 1).Ease(Ease::InOutSine).Unscaled().OnDone([this, callback = std::move(callback)] {
    m_movingToTarget = false;
    if (callback) callback();
  });
}

void CameraController::LookEmployer(Vec3 pos, float cameraSize) {
  if (!Lessons::IsTutorial || Player().TutorialIndex <= 3) SetTargetPos(pos, cameraSize, nullptr, false);
}

void CameraController::ResetPos() {
  LogInfo("ResetPos");
  for (engine::TweenId tween : std::exchange(curTweens, {})) engine::KillTween(tween);
  m_movingToTarget = false;
  const float rise = m_cameraOriginPos.y - kHeight;  // along the line of sight, back to its usual height
  // The border is checked for the size it will have on arrival, not the present one. A remembered
  // height of 103 gives a rise of 3: 3 metres down and 3 further along x and z.
  Tween::Move(object(), Inside(m_cameraOriginPos + Vec3(rise, -rise, rise), m_cameraOriginSize), 0.5f).Unscaled();
  Tween::Zoom(camera_, m_cameraOriginSize, 0.5f).Unscaled();
  isOpen = false;
}

void CameraController::SetFollow(Ref<Object> targetTf, float size) {
  m_cameraTarget = targetTf;
  m_cameraMoving = static_cast<bool>(targetTf);
  if (!m_cameraMoving) return;
  // Speed left from an earlier target would throw SmoothDamp off at the start.
  velotity = Vec3(0);
  if (size > 0) Tween::Zoom(camera_, size, 1).Unscaled();
}
