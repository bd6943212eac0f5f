/*
 * Pins x and z to lastPos while the body falls, and makes it kinematic again when y stands still
 * after more than a second.
 */
#include "spare/check_gravity.h"

#include "spare/body.h"

ENGINE_COMPONENT(CheckGravity);

void CheckGravity::OnCreate() {
  body_ = object()->GetOrAdd<Body>();
  body_->SetKinematic(true);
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
