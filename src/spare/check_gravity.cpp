#include "spare/check_gravity.h"

#include "engine/physics/body.h"

ENGINE_COMPONENT(CheckGravity);

void CheckGravity::OnCreate() {
  body_ = object()->GetOrAdd<engine::Body>();
  body_->SetKinematic(true);
  body_->SetMass(500);
  time = 0;
}

void CheckGravity::OnFrame() {
  if (body_->Kinematic()) return;
  time += Time::Delta();
  const float nowY = object()->LocalPosition().y;
  object()->SetLocalPosition({lastPos.x, nowY, lastPos.z});
  if (nowY != lastY) {
    lastY = nowY;
  } else if (time > 1) {
    time = 0;
    body_->SetKinematic(true);
  }
}
