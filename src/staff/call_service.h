#pragma once

#include "engine/names.h"
#include "frame/buses/employ_event.h"
#include "world/scene_tap.h"

// A bubble over a character. A tap on it tells the director what the character wants.
//   bubble->Add<CallService>()->Init(this, EmployEvent::call_service);
class CallService : public Component {
 public:
  void Init(Ref<Component> provider, EmployEvent wish);
  void ClickCallServiceTran();  // as a tap does

  void OnFrame() override;
  void OnDisable() override { provider_ = nullptr; }

 private:
  bool UnderPointer() const;

  Ref<Component> provider_;
  EmployEvent wish_ = EmployEvent::call_service;
  SceneTap tap_;
  bool pressed_ = false;  // it, by the last press
};
