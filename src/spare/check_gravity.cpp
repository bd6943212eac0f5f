#include "spare/check_gravity.h"

#include "engine/physics/body.h"

ENGINE_COMPONENT(CheckGravity);

void CheckGravity::OnCreate() {
  body_ = object()->GetOrAdd<engine::Body>();
  body_->SetKinematic(true);
  body_->SetMass(500);
  time_ = 0;
}

void CheckGravity::OnFrame() {
  if (body_->Kinematic()) return;
  time_ += Time::Delta();
  const float nowY = object()->LocalPosition().y;
  object()->SetLocalPosition({lastPos.x, nowY, lastPos.z});
  if (nowY != last_y_) {
    last_y_ = nowY;
  } else if (time_ > 1) {
    time_ = 0;
    body_->SetKinematic(true);
  }
}
