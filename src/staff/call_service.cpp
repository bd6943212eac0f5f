#include "staff/call_service.h"

#include "engine/drawing/camera.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "frame/buses/delegete_manager.h"
#include "frame/tables/cs_extensions.h"

ENGINE_COMPONENT(CallService);

namespace {

constexpr float kSight = 1000;  // metres

}  // namespace

void CallService::Init(Ref<Component> provider, EmployEvent wish) {
  provider_ = provider;
  wish_ = wish;
}

void CallService::OnFrame() {
  if (engine::Input::PointerDown()) pressed_ = UnderPointer();
  if (tap_.Done() && pressed_) ClickCallServiceTran();
}

// Bubbles lie on a layer of the scene that casts of the camera meet only with figures, which stand behind them.
bool CallService::UnderPointer() const {
  const Ref<engine::Camera> camera = engine::Camera::Main();
  if (!camera) return false;
  const engine::Ray ray = camera->ScreenRay(engine::Input::PointerPosition());
  const auto hit = engine::Physics::RayCast(ray.origin, ray.direction, kSight, 1u << object()->Layer());
  return hit && hit->object == object();
}

void CallService::ClickCallServiceTran() {
  if (provider_) DelegeteManager::DispatchEvent(CSExtensions::EnumToString(wish_), provider_);
}
