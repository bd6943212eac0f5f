#include "engine/names.h"
#include "spare/shader_values.h"

// Turns a wind zone with the flow of the water, which whoever draws the water tells.
class WindZoneRot final : public Component {
 public:
  void OnLateFrame() override {
    auto& told = ShaderValues::numbers;
    const Vec3 flow(told["_WaterLocalUvNX"], 0, told["_WaterLocalUvNZ"]);
    const engine::Quat along = flow == Vec3(0) ? engine::kNoTurn : engine::LookRotation(flow);
    object()->SetRotation(glm::angleAxis(glm::radians(-40.f), engine::kUp) * along);
  }
};
ENGINE_COMPONENT(WindZoneRot);
