#include "engine/drawing/mesh_renderer.h"
#include "engine/names.h"
#include "frame/buses/msg_listener.h"
#include "player/kinds/work_type.h"

// The sea is darker at night. It begins so; the clock tells when the day breaks.
class WaterColor final : public Component, public MsgListener {
 public:
  void OnStart() override {
    On("Msg_DayNightChange", [this](const Values& args) { SetLight(args.at(0).As<WorkType>()); });
    SetLight(WorkType::night);
  }

 private:
  // The material is shared: all water changes at once.
  void SetLight(WorkType shift) const {
    const auto renderer = Get<engine::MeshRenderer>();
    if (!renderer) return;
    for (const auto& material : renderer->Materials())
      material->SetFloat("_LightIntense", shift == WorkType::night ? 0.25f : 1);
  }
};
ENGINE_COMPONENT(WaterColor);
