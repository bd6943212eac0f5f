#pragma once

#include <string>

#include "world/camera_controller.h"

// Another camera for a map: it is pulled to a place and swings on when let go, and it looks at a kind of model instead
// of a facility.
class SwingingCamera final : public CameraController {
 public:
  void OnLateFrame() override { UpdateCamera(); }
  void UpdateCamera();

  using CameraController::LookModel;
  // `modelId`: row of table "Model"; `center`: where it looks when there is no such model.
  void LookModel(const std::string& modelId, Vec3 center, bool enter, Callback callback);

  bool m_bMove = false;     // pulled, or still swinging
  Vec3 m_dragTargetPos{0};  // where the finger pulls it
  Vec3 m_dragDir{0};        // where it swings on
  float speed = 0;          // metres a second, less by `accel` every second
  float accel = 0;

 private:
  Task LookAtKind(int kind, Vec3 center, bool enter, Callback callback);
};
