#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/motion/tween.h"
#include "engine/names.h"

namespace engine {
class Camera;
}

// The camera of a map scene: one finger pans, two fingers or the wheel zoom, and pages have it look at things.
// Callbacks run once when it has got there; they may be empty.
class CameraController : public Component {
 public:
  using Callback = std::function<void()>;

  inline static Ref<CameraController> Instance;  // of the current map

  void OnCreate() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void Fields(engine::Fields& f) override;

  void UpdateCameraSize(float size, bool checkFrame);  // half the height it sees, in metres
  void CheckFrame();                                   // keeps the view inside the map

  void LookModel(int facilityId, bool enter, Callback callback);  // `enter`: ResetPos goes back to the present size
  void LookRegion(std::string regionName, bool showUI, Callback callback, Vec3 off, float size);
  void LookRegionWithoutSize(const std::string& regionName);
  // A size of 0 is the remembered one; `resetSize` remembers the present one.
  void SetTargetPos(Vec3 targetPoint, float cameraSize, Callback callback, bool resetSize);
  void LookAt(Vec3 place, float size);  // in the middle of the picture, however high its floor is
  void LookEmployer(Vec3 pos, float cameraSize);
  void ResetPos();  // back to where it was before it was sent somewhere

  void SetFollow(Ref<Object> targetTf, float size);  // empty: stands still again
  bool IsFollowing() const { return m_cameraMoving && m_cameraTarget; }

  void UpdateAudioListener();

 protected:
  Vec3 Inside(Vec3 place, float size) const;  // the nearest place where it sees only the map at this size
  void StartMoving();
  void GoTo(Vec3 place, float size, Callback callback);  // where it stands, not what it looks at
  Task LookAtFacility(int facilityId, bool enter, Callback callback);
  void Frame(const Object& model, float up, bool enter, Callback callback);  // `up`: its share above the middle
  void Press();
  void Pinch();
  void Zoom(float size);
  void FollowWheel();
  void Glide();

  // Corners of the map on the ground.
  Vec3 LBCornerPos{0}, RTCornerPos{0};
  float m_ScaleMax = 30, m_ScaleMin = 10;

  Ref<engine::Camera> camera_;
  float m_cameraViewHeight = 0;  // metres
  float aspect_ = 0;             // of the screen, for which it knows where it may be
  float wheel_size_ = 0;         // that the wheel asked for; 0: it is there
  Vec3 m_cameraOriginPos{0};     // for ResetPos
  float m_cameraOriginSize = 0;
  bool isOpen = false;            // looks at regions one after the other
  bool m_movingToTarget = false;  // on its way by itself, deaf to fingers
  std::vector<engine::TweenId> curTweens;

  bool m_cameraMoving = false;  // follows its target
  Ref<Object> m_cameraTarget;
  Vec3 velotity{0};

  bool m_touchDown = false;         // a finger drags the map
  bool isMoving = false;            // it glides after the finger
  Vec2 touchBegin{0}, movement{0};  // pixels
  Vec3 startPos{0};
  bool pinching_ = false;
  float fingers_apart_ = 0;  // pixels, squared
  float m_updateAudioListenerTime = 0;
};
